import { useLocalSearchParams } from 'expo-router';
import { ExpenseCategoryForm } from '@/workspaces/admin/reference/expenseCategoryForm';

export default function EditExpenseCategoryScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ExpenseCategoryForm key={id} id={id} />;
}
