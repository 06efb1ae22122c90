import { useParams } from '@/ui/useParams';
import { CustomerPrices } from '@/workspaces/customers/priceOverview';

export default function FieldCustomerPrices() {
  const { customer, name } = useParams<{ customer: string; name?: string }>();
  return customer ? <CustomerPrices customerId={customer} name={name} /> : null;
}
