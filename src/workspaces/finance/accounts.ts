import { api } from '@/core/api';

/** A ledger account. */
export type GlAccount = {
  id: string;
  code: string;
  name: string;
  type: string;
  /** It only heads others. */
  is_group: boolean;
  blocked: boolean;
  active: boolean;
};

const PATH = '/accounting/accounts';
/** Those that take postings. */
export const fetchPostableAccounts = async () =>
  (await api<GlAccount[]>(`${PATH}?postable=true`)).filter((account) => !account.is_group);
export const fetchExpenseAccounts = async () =>
  (await fetchPostableAccounts()).filter((account) => account.type === 'expense');
/** Every one, inactive ones included. */
export const fetchAllAccounts = () => api<GlAccount[]>(`${PATH}?include_inactive=true`);
