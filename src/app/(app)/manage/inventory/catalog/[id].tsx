import { useLocalSearchParams } from 'expo-router';
import { ProductForm } from '@/workspaces/catalog/product/productForm';

export default function EditProductScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ProductForm key={id} id={id} />;
}
