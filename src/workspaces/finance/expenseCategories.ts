import { fetchAllPages, post, put } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

export type ExpenseCategory = {
  id: string;
  name: string;
  active: boolean;
  /** The ledger account that it posts to; null for the usual one. */
  account_id: string | null;
};
export type ExpenseCategoryInput = Omit<ExpenseCategory, 'id'>;

const PATH = '/expense-categories';

/** What money can be spent on now. */
export const fetchExpenseCategories = () => fetchAllPages<ExpenseCategory>(`${PATH}?active=true`);
/** The inactive ones too. */
export const fetchAllExpenseCategories = () => fetchAllPages<ExpenseCategory>(PATH);

export const createExpenseCategory = createsRecord({
  kind: 'expense_category',
  of: (_: ExpenseCategoryInput) => 'new',
  list: fetchAllExpenseCategories,
  same: (there, { name }) => there.name === name,
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});
/** Sent again it says the same, so a lost answer does no harm. */
export const updateExpenseCategory = (id: string, body: ExpenseCategoryInput) =>
  put<unknown>(`${PATH}/${pathId(id)}`, body);
