import type { CampaignOption } from '@/core/company/campaigns';
import type { GlAccount } from '@/core/company/ledgerAccounts';
import { errorIn } from '@/ui/errors';
import type { PickerOption } from '@/ui/picker';

export const finErr = errorIn('mobile.fin2.err');
export const partyErr = errorIn('mobile.fin2.cp.err', 'mobile.fin2.err');
/** For what becomes of a customer's payment, also of one that is split over branches. */
export const paymentErr = errorIn('mobile.cust3.br.err', 'mobile.fin2.err');

// ---------------------------------------------------------------- choices

export const accountOptions = (accounts: readonly Pick<GlAccount, 'id' | 'code' | 'name'>[] | null): PickerOption[] =>
  (accounts ?? []).map(({ id, code, name }) => ({ id, label: `${code} · ${name}` }));

export const campaignOptions = (campaigns: readonly CampaignOption[] | null, none = '—'): PickerOption[] => [
  { id: null, label: none },
  ...(campaigns ?? []).map(({ id, doc_no, name }) => ({ id, label: `${doc_no} · ${name}` })),
];
