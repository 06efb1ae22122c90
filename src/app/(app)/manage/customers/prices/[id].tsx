import { useParams } from '@/ui/useParams';
import { CustomerPrices } from '@/workspaces/customers/priceOverview';

export default function ManageCustomerPrices() {
  const { id, name } = useParams<{ id: string; name?: string }>();
  return id ? <CustomerPrices customerId={id} name={name} /> : null;
}
