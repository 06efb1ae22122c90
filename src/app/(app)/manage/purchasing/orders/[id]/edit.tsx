import { useParams } from '@/ui/useParams';
import { POForm } from '@/workspaces/purchasing/orderForm/poForm';

export default function EditPurchaseOrderScreen() {
  const { id } = useParams<{ id: string }>();
  return <POForm key={id} editId={id} />;
}
