import { ExpenseCategoryForm } from '@/workspaces/admin/reference/expenseCategoryForm';

export default function NewExpenseCategoryScreen() {
  return <ExpenseCategoryForm />;
}
