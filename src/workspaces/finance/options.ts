import type { CampaignOption } from '@/core/company/campaigns';
import type { GlAccount } from '@/core/company/ledgerAccounts';
import type { PickerOption } from '@/ui/picker';

// ---------------------------------------------------------------- choices

export const accountOptions = (accounts: readonly Pick<GlAccount, 'id' | 'code' | 'name'>[] | null): PickerOption[] =>
  (accounts ?? []).map(({ id, code, name }) => ({ id, label: `${code} · ${name}` }));

export const campaignOptions = (campaigns: readonly CampaignOption[] | null, none = '—'): PickerOption[] => [
  { id: null, label: none },
  ...(campaigns ?? []).map(({ id, doc_no, name }) => ({ id, label: `${doc_no} · ${name}` })),
];
