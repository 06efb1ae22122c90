import { useParams } from '@/ui/useParams';
import { OrderForm } from '@/workspaces/delivery/form/orderFormScreen';

export default function EditOrderScreen() {
  const { id } = useParams<{ id: string }>();
  return <OrderForm key={id} id={id} />;
}
