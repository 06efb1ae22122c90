import { useParams } from '@/ui/useParams';
import { POForm } from '@/workspaces/purchasing/orderForm/poForm';

export default function NewPurchaseOrderScreen() {
  const { supplier_id } = useParams<{ supplier_id?: string }>();
  return <POForm key={supplier_id} presetSupplierId={supplier_id} />;
}
