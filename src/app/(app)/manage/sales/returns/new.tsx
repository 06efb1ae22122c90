import { useParams } from '@/ui/useParams';
import { ReturnByItem } from '@/workspaces/field/return/returnByItem';

export default function SalesReturnByItem() {
  const { customer_id, name } = useParams<{ customer_id?: string; name?: string }>();
  return <ReturnByItem key={customer_id} customerId={customer_id} customerName={name} />;
}
