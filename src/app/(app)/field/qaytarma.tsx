import { useParams } from '@/ui/useParams';
import { ReturnByItem } from '@/workspaces/field/return/returnByItem';

export default function FieldReturnByItem() {
  const { customer, name } = useParams<{ customer?: string; name?: string }>();
  return <ReturnByItem key={customer} customerId={customer} customerName={name} />;
}
