import { useLocalSearchParams } from 'expo-router';
import { CustomerPrices } from '@/workspaces/customers/priceOverview';

export default function FieldCustomerPrices() {
  const { customer, name } = useLocalSearchParams<{ customer: string; name?: string }>();
  return customer ? <CustomerPrices customerId={customer} name={name} /> : null;
}
