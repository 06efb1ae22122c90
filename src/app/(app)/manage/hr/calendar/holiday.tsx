import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchHolidays, HOLIDAY_TYPES, type Holiday, type HolidayInput, saveHoliday } from '@/workspaces/hr/calendar';
import { hrErr } from '@/workspaces/hr/errors';

const toForm = ({ holiday_date, name, holiday_type, recurring, active }: Holiday): HolidayInput => ({
  ...{ holiday_date, name, holiday_type, recurring, active },
});

export default function HolidayScreen() {
  const { id, year } = useParams();
  const thisYear = Number(useToday().slice(0, 4));
  return <HolidayForm key={`${id} ${year}`} id={id} year={Number(year) || thisYear} />;
}

function HolidayForm({ id, year }: { id?: string; year: number }) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/calendar');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const start: HolidayInput = {
    ...{ holiday_date: `${year}-01-01`, name: '', holiday_type: 'PUBLIC', recurring: false, active: true },
  };
  const record = useForm(id ? () => fromList(fetchHolidays(year), id) : null, toForm, start, { errorText: hrErr });
  const { form, set } = record;
  useHeader({ title: record.data?.name ?? t('mobile.hr2.w.new_holiday') });
  const save = () => record.act('save', () => saveHoliday(id, { ...form, name: form.name.trim() }), close);
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!edits || !form.name.trim() || !form.holiday_date}
      onSave={save}
    >
      <FormSection icon="party-popper" title={t('mobile.hr2.w.holidays')} subtitle={t('mobile.hr2.w.holidays_hint')}>
        <DateField
          sheet
          required
          label={t('mobile.hr2.w.date')}
          value={form.holiday_date}
          onChange={(holiday_date) => set({ holiday_date })}
        />
        <Field required label={t('mobile.hr2.w.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <ChoiceChips
          options={HOLIDAY_TYPES}
          selected={form.holiday_type}
          onSelect={(holiday_type) => set({ holiday_type })}
          labelOf={(type) => t(`mobile.hr2.w.holiday_types.${type}`)}
        />
        <ToggleRow
          title={t('mobile.hr2.w.recurring_hint')}
          value={form.recurring}
          onChange={(recurring) => set({ recurring })}
        />
        <ToggleRow title={t('mobile.hr2.w.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
    </FormScreen>
  );
}
