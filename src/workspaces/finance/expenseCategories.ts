import { fetchAllPages } from '@/core/api';

export type ExpenseCategory = { id: string; name: string; active: boolean; account_id: string | null };

/** What money can be spent on now. */
export const fetchExpenseCategories = () => fetchAllPages<ExpenseCategory>('/expense-categories?active=true');
