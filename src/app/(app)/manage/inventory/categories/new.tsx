import { CategoryForm } from '@/workspaces/catalog/categoryForm';

export default function NewCategoryScreen() {
  return <CategoryForm />;
}
