import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { TypedDateField } from '@/ui/typedDateField';
import { useFresh } from '@/ui/useFresh';
import { EMPLOYMENT_TYPES, type EmploymentType } from '../employees';
import { hrErr } from '../errors';
import { StaffField } from '../kit';
import { fetchDepartments, fetchPositions } from '../organisation';
import type { PartProps } from './personFields';

type Props = PartProps & {
  seesPay: boolean;
  /** The login, which stands between the manager and the title. */
  children?: ReactNode;
};
type Unit = { id: string; active: boolean };

/** What somebody does here. */
export function JobFields({ form, set, of, seesPay, children }: Props) {
  const { t } = useTranslation();
  const departments = useFresh(fetchDepartments, { focus: false, errorText: hrErr });
  const positions = useFresh(fetchPositions, { focus: false, errorText: hrErr });
  /** Those in use, and the one that the employee has. */
  const choices = <U extends Unit>(all: U[] | null, own: string | null | undefined, label: (one: U) => string) => [
    { id: null, label: '—' },
    ...(all ?? []).filter((one) => one.active || one.id === own).map((one) => ({ id: one.id, label: label(one) })),
  ];
  return (
    <FormSection
      icon="briefcase-outline"
      title={t('mobile.hr2.w.employment')}
      subtitle={t('mobile.hr2.emp.sec_job_sub')}
    >
      <ListField
        captioned
        list={departments}
        title={t('mobile.hr2.w.department')}
        options={choices(departments.data, of?.department_id, ({ name }) => name)}
        selectedId={form.department_id || null}
        onSelect={(id) => set({ department_id: id ?? '' })}
      />
      <ListField
        captioned
        list={positions}
        title={t('mobile.hr2.w.position')}
        options={choices(positions.data, of?.position_id, ({ title }) => title)}
        selectedId={form.position_id || null}
        onSelect={(id) => set({ position_id: id ?? '' })}
      />
      <StaffField
        formerToo
        title={t('mobile.hr2.w.manager')}
        none="—"
        only={({ id, active }) => id !== of?.id && (active !== false || id === of?.manager_id)}
        value={form.manager_id}
        onChange={(manager_id) => set({ manager_id })}
      />
      {children}
      <Field
        label={t('mobile.hr2.w.role_title_free')}
        value={form.role_title}
        onChangeText={(role_title) => set({ role_title })}
      />
      <SelectField
        captioned
        title={t('mobile.hr2.w.employment_type')}
        options={EMPLOYMENT_TYPES.map((id) => ({ id, label: t(`mobile.hr2.w.types.${id}`) }))}
        selectedId={form.employment_type}
        onSelect={(id) => set({ employment_type: id as EmploymentType })}
      />
      <DecimalField
        label={t('mobile.hr2.w.fte')}
        value={form.fte_percent}
        onChange={(fte_percent) => set({ fte_percent })}
      />
      <TypedDateField
        label={t('mobile.hr2.emp.hired_at')}
        value={form.hired_at}
        onChange={(hired_at) => set({ hired_at })}
        invalidText={t('mobile.pur2.bad_date')}
      />
      {seesPay && (
        <MoneyField
          label={t('mobile.hr2.w.monthly_base')}
          helper={of ? t('mobile.hr2.emp.salary_hint') : undefined}
          value={form.monthly_salary}
          onChange={(monthly_salary) => set({ monthly_salary })}
        />
      )}
      <ToggleRow
        title={t('mobile.hr2.w.lines.HARD_CONDITIONS')}
        value={form.hard_conditions_allowance}
        onChange={(hard_conditions_allowance) => set({ hard_conditions_allowance })}
      />
    </FormSection>
  );
}
