import { fetchAllPages, post, put } from '../api';
import { createsRecord, savesRecord } from '../booked';
import { pathId } from '../paths';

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

const createExpenseCategory = createsRecord({
  kind: 'expense_category',
  of: (_: ExpenseCategoryInput) => 'new',
  list: fetchAllExpenseCategories,
  same: (there, { name }) => there.name === name,
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveExpenseCategory = savesRecord(createExpenseCategory, (id, body) =>
  put<unknown>(`${PATH}/${pathId(id)}`, body),
);
