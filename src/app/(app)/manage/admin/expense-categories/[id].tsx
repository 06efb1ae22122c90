import { useParams } from '@/ui/useParams';
import { ExpenseCategoryForm } from '@/workspaces/admin/reference/expenseCategoryForm';

export default function EditExpenseCategoryScreen() {
  const { id } = useParams<{ id: string }>();
  return <ExpenseCategoryForm key={id} id={id} />;
}
