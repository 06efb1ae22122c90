import { dec, dotted, num } from '@/ui/numbers';
import { COSTING_METHODS, type MfgSettings } from '../settings';

export const PLACES = {
  default_source_location_id: 'wh_source',
  default_wip_location_id: 'wh_wip',
  default_fg_location_id: 'wh_fg',
  default_scrap_location_id: 'wh_scrap',
} as const;
export const POLICIES = {
  require_bom_approval: 'require_bom_approval',
  require_po_approval: 'require_po_approval',
  allow_production_without_bom: 'allow_no_bom',
  allow_negative_stock: 'allow_negative',
  allow_partial_production: 'allow_partial',
  allow_overproduction: 'allow_over',
  qc_required_default: 'qc_default',
  enable_accounting_posting: 'acct_posting',
} as const;
export const SCRAP = {
  include_scrap_in_cost: 'include_scrap',
  post_abnormal_scrap_to_expense: 'scrap_expense',
} as const;
/** On unless the company has switched them off. */
export const FLOOR = {
  tablet_pin_required: 'tablet_pin_required',
  auto_receive_on_last_operation: 'auto_receive',
} as const;
export const ACCOUNTS = ['wip_account', 'fg_account', 'variance_account'] as const;

type Switch = keyof typeof POLICIES | keyof typeof SCRAP | keyof typeof FLOOR | 'enabled';
type Text = (typeof ACCOUNTS)[number] | 'overhead_pct' | 'overhead_per_hour' | 'oee_target_pct';
export type SettingsForm = Record<keyof typeof PLACES, string | null> &
  Record<Switch, boolean> &
  Record<Text, string> & {
    costing_method: (typeof COSTING_METHODS)[number] | null;
    rejected_cost_policy: 'spread' | 'expense';
  };

const each = <N extends string, V>(names: readonly N[], of: (name: N) => V) =>
  Object.fromEntries(names.map((name) => [name, of(name)])) as Record<N, V>;
const namesOf = <N extends string>(table: Record<N, unknown>) => Object.keys(table) as N[];

export const toForm = (now: Partial<MfgSettings>): SettingsForm => ({
  enabled: now.enabled ?? false,
  ...each(namesOf(PLACES), (name) => now[name] ?? null),
  ...each([...namesOf(POLICIES), ...namesOf(SCRAP)], (name) => now[name] ?? false),
  ...each(namesOf(FLOOR), (name) => now[name] ?? true),
  ...each(ACCOUNTS, (name) => now[name] ?? ''),
  costing_method: COSTING_METHODS.find((one) => one === now.costing_method) ?? null,
  rejected_cost_policy: now.rejected_cost_policy === 'expense' ? 'expense' : 'spread',
  overhead_pct: dec(now.overhead_pct) || '0',
  overhead_per_hour: dec(now.overhead_per_hour) || '0',
  oee_target_pct: dec(now.oee_target_pct) || '85',
});

const isWithin = (text: string, most: number) => text.trim() === '' || (num(text) >= 0 && num(text) <= most);
/** What stands in the way of saving. */
export function faultOf({ overhead_pct, overhead_per_hour, oee_target_pct }: SettingsForm) {
  if (!isWithin(overhead_pct, 1000)) return 'err_overhead_pct' as const;
  if (!isWithin(overhead_per_hour, Number.POSITIVE_INFINITY)) return 'err_number' as const;
  return isWithin(oee_target_pct, 100) ? null : ('err_oee' as const);
}

/** The settings as they are now, with those of the form; a costing method that the form doesn't know stays. */
export const toSettings = (form: SettingsForm, now: MfgSettings): MfgSettings => ({
  ...now,
  ...form,
  costing_method: form.costing_method ?? now.costing_method,
  ...each(ACCOUNTS, (name) => form[name].trim() || null),
  overhead_pct: dotted(form.overhead_pct) || '0',
  overhead_per_hour: dotted(form.overhead_per_hour) || '0',
  oee_target_pct: dotted(form.oee_target_pct) || '85',
});
