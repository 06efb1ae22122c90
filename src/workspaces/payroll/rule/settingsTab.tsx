import type { ParseKeys } from 'i18next';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { DecimalField, DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { fetchHrSettings, saveHrSettings } from '../rules';
import { KeptForm, useSaved } from './kept';
import { type Figure, isUnreadable, isWhole, START, toBody, toForm } from './settings';

/** `shown`: it loads each time its tab is chosen. */
export const useSettings = (shown: boolean) =>
  useForm(shown ? fetchHrSettings : null, toForm, START, { errorText: hrErr });

const HOURS: [Figure, ParseKeys][] = [
  ['standard_daily_hours', 'mobile.hr2.w.set.daily_hours'],
  ['max_daily_hours', 'mobile.hr2.w.set.max_daily_hours'],
  ['max_monthly_overtime_hours', 'mobile.hr2.w.set.max_monthly_ot'],
];
const PAY: [Figure, ParseKeys][] = [
  ['vacation_reference_months', 'mobile.hr2.w.set.reference_months'],
  ['vacation_days_per_month', 'mobile.hr2.w.set.days_per_month'],
  ['sick_pay_percent', 'mobile.hr2.w.set.sick_percent'],
  ['hard_conditions_rate', 'mobile.hr2.w.set.hard_conditions_rate'],
  ['life_insurance_max_share', 'mobile.hr2.w.set.life_max_share'],
];

type Props = { head: ReactNode; record: ReturnType<typeof useSettings>; edits: boolean };

/** How the company counts time and pays for it. */
export function SettingsTab({ head, record, edits }: Props) {
  const { t } = useTranslation();
  const { form } = record;
  const { saved, set, save } = useSaved(record);
  const figure = ([name, label]: [Figure, ParseKeys]) => {
    const field = { label: t(label), value: form[name], onChange: (typed: string) => set({ [name]: typed }) };
    return isWhole(name) ? <DigitField key={name} {...field} /> : <DecimalField key={name} comma="first" {...field} />;
  };
  const time = (name: 'night_start' | 'night_end', example: string) => (
    <Field
      label={t(`mobile.hr2.w.set.${name}`)}
      keyboardType="numbers-and-punctuation"
      placeholder={example}
      value={form[name]}
      onChangeText={(typed) => set({ [name]: typed })}
    />
  );
  return (
    <KeptForm
      head={head}
      record={record}
      edits={edits}
      saved={saved}
      onSave={() =>
        isUnreadable(form)
          ? record.refuse(t('mobile.crm2.bad_number'))
          : save((now) => saveHrSettings(toBody(form, now)))
      }
    >
      <Text style={kit.muted}>{`${t('mobile.hr2.w.sector')}: ${t('mobile.hr2.w.sector_non_oil')}`}</Text>
      <FormSection icon="calculator-variant-outline" title={t('mobile.hr2.w.nav.payroll')}>
        <ChoiceChips
          label={t('mobile.hr2.w.pr.basis')}
          options={['TIMESHEET', 'FIXED_SALARY'] as const}
          selected={form.payroll_basis}
          onSelect={(payroll_basis) => set({ payroll_basis })}
          labelOf={(basis) => t(`mobile.hr2.w.pr.basis_${basis === 'TIMESHEET' ? 'timesheet' : 'fixed'}`)}
        />
        <ToggleRow
          title={t('mobile.hr2.w.pr.four_eyes')}
          value={form.approver_must_differ}
          onChange={(approver_must_differ) => set({ approver_must_differ })}
        />
      </FormSection>
      <FormSection icon="clock-outline" title={t('mobile.hr2.w.settings_time')}>
        {figure(['overtime_rounding_minutes', 'mobile.hr2.w.set.ot_rounding'])}
        {time('night_start', '22:00')}
        {time('night_end', '06:00')}
        {HOURS.map(figure)}
      </FormSection>
      <FormSection icon="cash" title={t('mobile.hr2.w.pay')}>
        {PAY.map(figure)}
        <ToggleRow
          title={t('mobile.hr2.w.set.backdated_leave')}
          value={form.allow_backdated_leave}
          onChange={(allow_backdated_leave) => set({ allow_backdated_leave })}
        />
      </FormSection>
    </KeptForm>
  );
}
