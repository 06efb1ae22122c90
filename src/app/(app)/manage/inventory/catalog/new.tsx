import { useLocalSearchParams } from 'expo-router';
import { ProductForm } from '@/workspaces/catalog/product/productForm';

export default function NewProductScreen() {
  const { barcode } = useLocalSearchParams<{ barcode?: string }>();
  return <ProductForm initialBarcode={barcode} />;
}
