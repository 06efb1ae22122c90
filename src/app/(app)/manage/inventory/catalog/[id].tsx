import { useParams } from '@/ui/useParams';
import { ProductForm } from '@/workspaces/catalog/product/productForm';

export default function EditProductScreen() {
  const { id } = useParams<{ id: string }>();
  return <ProductForm key={id} id={id} />;
}
