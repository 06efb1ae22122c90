import { useParams } from '@/ui/useParams';
import { CategoryForm } from '@/workspaces/catalog/categoryForm';

export default function EditCategoryScreen() {
  const { id } = useParams<{ id: string }>();
  return <CategoryForm key={id} id={id} />;
}
