import { useTranslation } from 'react-i18next';
import { fetchActivePlaces } from '@/core/company/places';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { StaffField } from '@/workspaces/hr/kit';
import { PayFields, usePayForm } from '@/workspaces/payroll/payForm';
import { createAdvance } from '@/workspaces/payroll/payments';

/** Money that an employee gets ahead of the salary. */
export default function NewAdvance() {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/advances');
  const places = useFresh(fetchActivePlaces, { focus: false, errorText: hrErr });
  const pay = usePayForm({ place: '' });
  const { record, amount } = pay;
  const { form, set } = record;
  const place = form.place || places.data?.[0]?.id;
  const ready = pay.ready && !!place;
  const save = () =>
    record.act(
      'save',
      () =>
        createAdvance({
          employee_id: form.employee,
          amount,
          advance_date: form.date || businessToday(),
          account: form.account,
          location_id: place ?? '',
          note: form.note.trim() || null,
        }),
      close,
    );
  return (
    <FormScreen record={record} saveLabel={t('mobile.hr2.adv.save')} disabled={!ready} onSave={save}>
      <FormSection
        icon="account-outline"
        title={t('mobile.hr2.adv.sec_who')}
        subtitle={t('mobile.hr2.adv.sec_who_sub')}
      >
        <StaffField
          required
          title={t('mobile.hr2.w.employee')}
          placeholder={t('mobile.ui.select')}
          value={form.employee}
          onChange={(employee) => set({ employee })}
        />
        <DocDateField
          doc="salary_advance"
          label={t('mobile.hr2.w.date')}
          value={form.date}
          onChange={(date) => set({ date })}
        />
      </FormSection>
      <FormSection icon="cash" title={t('mobile.hr2.w.amount')} subtitle={t('mobile.hr2.adv.sec_money_sub')}>
        <PayFields {...pay} />
        <ListField
          captioned
          required
          list={places}
          icon="storefront-outline"
          title={t('mobile.hr2.adv.place')}
          placeholder={t('mobile.ui.select')}
          options={(places.data ?? []).map(({ id, name }) => ({ id, label: name }))}
          selectedId={place}
          onSelect={(id) => set({ place: id ?? '' })}
        />
        <Field label={t('mobile.hr2.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
