import { useParams } from '@/ui/useParams';
import { OrderForm } from '@/workspaces/portal/order/orderForm';

export default function PortalNewOrder() {
  const { edit } = useParams<{ edit?: string }>();
  return <OrderForm key={edit} edit={edit} />;
}
