import { useParams } from '@/ui/useParams';
import { ProductForm } from '@/workspaces/catalog/product/productForm';

export default function NewProductScreen() {
  const { barcode } = useParams<{ barcode?: string }>();
  return <ProductForm key={barcode} initialBarcode={barcode} />;
}
