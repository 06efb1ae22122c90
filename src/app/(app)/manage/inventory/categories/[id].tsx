import { useLocalSearchParams } from 'expo-router';
import { CategoryForm } from '@/workspaces/catalog/categoryForm';

export default function EditCategoryScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <CategoryForm key={id} id={id} />;
}
