import { api } from '../api';

/** What the lines on an account are analysed by. */
export type AccountSlot = {
  dimension_type_id: string;
  dimension_name: string;
  required: boolean;
  turnover_only: boolean;
};
/** A ledger account. */
export type GlAccount = {
  id: string;
  code: string;
  name: string;
  name_ru?: string | null;
  name_en?: string | null;
  type: string;
  /** It only heads others. */
  is_group: boolean;
  blocked: boolean;
  active: boolean;
  /** False: a control account, where an entry by hand needs a reason. */
  manual_posting?: boolean;
  /** At most three; the first is slot 1. */
  dimensions?: AccountSlot[] | null;
};

const PATH = '/accounting/accounts';
/** Those that take postings. */
export const fetchPostableAccounts = async () =>
  (await api<GlAccount[]>(`${PATH}?postable=true`)).filter((account) => !account.is_group);
export const fetchExpenseAccounts = async () =>
  (await fetchPostableAccounts()).filter((account) => account.type === 'expense');
/** Every one, inactive ones included. */
export const fetchAllAccounts = () => api<GlAccount[]>(`${PATH}?include_inactive=true`);
