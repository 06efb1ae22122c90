import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { businessToday } from '@/ui/days';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { TypedDateField } from '@/ui/typedDateField';
import { useLeave } from '@/ui/useClose';
import { useBusinessToday } from '@/ui/useDay';
import { useForm } from '@/ui/useRecord';
import { createFaCount } from '@/workspaces/assets/counts';
import { faErr } from '@/workspaces/assets/errors';
import { FaField } from '@/workspaces/assets/kit';
import { countPath } from '@/workspaces/assets/texts';

const START = {
  /** Undefined until somebody touches it, and then today's; null while it is no day. */
  date: undefined as string | null | undefined,
  location: '',
  signer: '',
  note: '',
};

/** Starts the count of the assets at one location, or at all. */
export default function NewCountScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const today = useBusinessToday();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const count = useForm(null, () => START, START, { errorText: faErr });
  const { form, set } = count;

  const save = () => {
    const count_date = form.date === undefined ? businessToday() : form.date;
    if (!count_date) return count.refuse(t('mobile.fa.date_bad'));
    const body = {
      count_date,
      location_id: form.location || null,
      responsible_employee_id: form.signer || null,
      note: form.note.trim() || null,
    };
    return count.act(
      'save',
      () => createFaCount(body),
      ({ id }) => leave(() => router.replace(countPath(id))),
    );
  };
  return (
    <FormScreen saveLabel={t('fa.cnt.start')} onSave={save} record={count} disabled={!manages}>
      <FormSection icon="clipboard-check-outline" title={t('fa.cnt.new')} subtitle={t('fa.cnt.hint')}>
        <TypedDateField
          required
          label={t('fa.date')}
          value={form.date === undefined ? today : form.date}
          onChange={(date) => set({ date })}
          invalidText={t('mobile.fa.date_bad')}
        />
        <FaField
          from="locations"
          title={t('fa.location')}
          none={t('fa.cnt.all_locations')}
          value={form.location}
          onChange={(location) => set({ location })}
        />
        <FaField
          from="employees"
          title={t('fa.cnt.signed_by')}
          none={t('mobile.fa.none')}
          value={form.signer}
          onChange={(signer) => set({ signer })}
        />
        <Field multiline label={t('fa.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
