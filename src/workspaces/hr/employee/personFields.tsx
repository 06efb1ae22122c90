import { useTranslation } from 'react-i18next';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { Pair } from '@/ui/pair';
import { TypedDateField } from '@/ui/typedDateField';
import type { EmployeeRecord } from '../employees';
import type { MasterForm } from './master';

export type PartProps = {
  form: MasterForm;
  set: (change: Partial<MasterForm>) => void;
  /** The record as it is; none of a new employee. */
  of: EmployeeRecord | null;
};
const EMAIL = { keyboardType: 'email-address', autoCapitalize: 'none', autoCorrect: false } as const;
const GENDERS = ['MALE', 'FEMALE'] as const;

/** Who somebody is. */
export function PersonFields({ form, set, of }: PartProps) {
  const { t } = useTranslation();
  return (
    <FormSection icon="account-outline" title={t('mobile.mgmt.sec_person')} subtitle={t('mobile.hr2.emp.person_sub')}>
      <Pair none="hide" label={t('mobile.hr2.emp.employee_no')} value={of?.employee_no} />
      <Field
        required
        autoCapitalize="words"
        label={t('mobile.hr2.emp.full_name')}
        helper={t('mobile.hr2.emp.full_name_hint')}
        value={form.name}
        onChangeText={(name) => set({ name })}
      />
      {(['last_name', 'first_name', 'middle_name'] as const).map((name) => (
        <Field
          key={name}
          autoCapitalize="words"
          label={t(`mobile.hr2.emp.${name}`)}
          value={form[name]}
          onChangeText={(text) => set({ [name]: text })}
        />
      ))}
      <ChoiceChips
        label={t('mobile.hr2.emp.gender')}
        options={GENDERS}
        selected={form.gender || null}
        onSelect={(gender) => set({ gender: gender === form.gender ? '' : gender })}
        labelOf={(gender) => t(`mobile.hr2.emp.gender_${gender}`)}
      />
      <TypedDateField
        label={t('mobile.hr2.emp.birth_date')}
        value={form.birth_date}
        onChange={(birth_date) => set({ birth_date })}
        invalidText={t('mobile.pur2.bad_date')}
      />
      <Field
        autoCapitalize="characters"
        autoCorrect={false}
        label={t('mobile.hr2.w.fin')}
        value={form.fin_code}
        onChangeText={(typed) => set({ fin_code: typed.toUpperCase() })}
      />
      <Field
        keyboardType="number-pad"
        label={t('mobile.hr2.w.tin')}
        value={form.tax_id}
        onChangeText={(tax_id) => set({ tax_id })}
      />
      <Field autoCorrect={false} label={t('mobile.hr2.w.ssn')} value={form.ssn} onChangeText={(ssn) => set({ ssn })} />
      <Field
        keyboardType="phone-pad"
        autoCorrect={false}
        label={t('mobile.users_form.phone')}
        value={form.phone}
        onChangeText={(phone) => set({ phone })}
      />
      <Field
        {...EMAIL}
        label={t('mobile.users_form.email')}
        value={form.email}
        onChangeText={(email) => set({ email })}
      />
    </FormSection>
  );
}
