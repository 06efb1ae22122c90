import { dec, isBadMoney, sendDec } from '@/ui/numbers';
import type { FaSettings } from '../settings';

export type SettingsForm = {
  threshold: string;
  start_rule: FaSettings['start_rule'];
  disposal_month: boolean;
  coefficient: string;
  approval: string;
  /** Null until somebody chooses: the usual one. */
  standard: NonNullable<FaSettings['accounting_standard']> | null;
  tax_rule: NonNullable<FaSettings['tax_disposal_rule']> | null;
  reserve: string;
};
export const NO_SETTINGS: SettingsForm = {
  ...{ threshold: '', start_rule: 'next_month', disposal_month: true, coefficient: '', approval: '' },
  ...{ standard: null, tax_rule: null, reserve: '' },
};

export const formOf = (settings: FaSettings): SettingsForm => ({
  threshold: String(settings.capitalisation_threshold ?? ''),
  start_rule: settings.start_rule,
  disposal_month: settings.disposal_month_depreciated,
  coefficient: dec(settings.small_business_coefficient),
  approval: String(settings.disposal_approval_amount ?? ''),
  standard: settings.accounting_standard ?? null,
  tax_rule: settings.tax_disposal_rule ?? null,
  reserve: settings.revaluation_reserve_account_id ?? '',
});

export const isBadSettings = ({ threshold, approval }: SettingsForm) => isBadMoney(threshold, approval);

/** What no field shows goes back as it came. */
export const settingsOf = (there: FaSettings, form: SettingsForm): FaSettings => ({
  ...there,
  capitalisation_threshold: sendDec(form.threshold) ?? '0',
  start_rule: form.start_rule,
  disposal_month_depreciated: form.disposal_month,
  small_business_coefficient: form.coefficient || null,
  disposal_approval_amount: sendDec(form.approval),
  accounting_standard: form.standard,
  tax_disposal_rule: form.tax_rule,
  revaluation_reserve_account_id: form.reserve || null,
});
