import type { ParseKeys } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { joined } from '@/ui/format';
import type { CrmMeta, DealStage, DealsMeta, LeadStatus, SettingsItem, SettingsList } from './meta';

// The short lists that leads and deals choose from, as the office keeps them.

/** A row of any of them. */
export type ListRow = { id: string; name: string; sort?: number | null; is_active: boolean } & Partial<
  Pick<LeadStatus, 'kind' | 'color' | 'action'> & Pick<DealStage, 'probability'>
>;
type Kind = LeadStatus['kind'];

export const LISTS: Record<SettingsList, { title: ParseKeys; hint?: ParseKeys; kinds: readonly Kind[]; most: number }> =
  {
    statuses: {
      ...{ title: 'crm.set.statuses', hint: 'crm.set.statuses_hint' },
      ...{ kinds: ['open', 'won', 'lost', 'junk'], most: 120 },
    },
    sources: { title: 'crm.set.sources', kinds: [], most: 120 },
    'lost-reasons': { title: 'crm.set.lost', kinds: [], most: 120 },
    'deal-stages': {
      ...{ title: 'crm.deal.stages.title', hint: 'crm.deal.stages.hint' },
      ...{ kinds: ['open', 'won', 'lost'], most: 80 },
    },
  };
export const LIST_NAMES = Object.keys(LISTS) as SettingsList[];
export const isList = (name: unknown): name is SettingsList => LIST_NAMES.includes(name as SettingsList);

/** The rows of a list, the inactive ones too, in their order. */
export function rowsIn(list: SettingsList, { crm, deals }: { crm?: CrmMeta | null; deals?: DealsMeta | null }) {
  const rows: Record<SettingsList, readonly ListRow[] | undefined> = {
    statuses: crm?.statuses,
    sources: crm?.sources,
    'lost-reasons': crm?.lost_reasons,
    'deal-stages': deals?.stages,
  };
  return [...(rows[list] ?? [])].sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0));
}

export const kindText = (kind: string) => codeText('crm.kind_', kind);
export const actionText = (action: string) => codeText('crm.act2.a_', action);
export const rowFacts = ({ sort, kind, probability, action, is_active }: ListRow) =>
  joined(
    `${i18n.t('crm.set.sort')} ${sort ?? 0}`,
    kind && kindText(kind),
    probability !== undefined && `${probability}%`,
    kind === 'open' && action && action !== 'none' && actionText(action),
    !is_active && i18n.t('mobile.mgmt.status_inactive'),
  );

// ---------------------------------------------------------------- one row, as it is typed

export type RowForm = {
  name: string;
  sort: string;
  kind: Kind;
  action: LeadStatus['action'];
  color: string | null;
  probability: string;
  is_active: boolean;
};
export const NEW_ROW: RowForm = {
  ...{ name: '', sort: '', kind: 'open', action: 'none', color: null, probability: '0', is_active: true },
};
export const rowForm = (row: ListRow): RowForm => ({
  ...{ name: row.name, sort: String(row.sort ?? 0), kind: row.kind ?? 'open', action: row.action ?? 'none' },
  ...{ color: row.color ?? null, probability: String(row.probability ?? 0), is_active: row.is_active },
});

export const isBadSort = (text: string) => !/^(-?\d+)?$/.test(text.trim());
export const isBadChance = (text: string) => !/^\d{1,3}$/.test(text.trim()) || Number(text) > 100;
export function rowFault(list: SettingsList, { name, sort, probability }: RowForm): string | null {
  if (!name.trim()) return i18n.t('crm.errors.name_required');
  if (isBadSort(sort)) return i18n.t('mobile.crm2.bad_number');
  return list === 'deal-stages' && isBadChance(probability) ? i18n.t('mobile.crm2.bad_pct') : null;
}

export function rowBody(list: SettingsList, { name, sort, is_active, kind, color, ...form }: RowForm): SettingsItem {
  const row = { name: name.trim(), sort: sort.trim() ? Number(sort) : null, is_active };
  if (list === 'statuses') return { ...row, kind, color, action: kind === 'open' ? form.action : 'none' };
  return list === 'deal-stages' ? { ...row, kind, color, probability: Number(form.probability) } : row;
}
