import { useLocalSearchParams } from 'expo-router';
import { CustomerPrices } from '@/workspaces/customers/priceOverview';

export default function ManageCustomerPrices() {
  const { id, name } = useLocalSearchParams<{ id: string; name?: string }>();
  return id ? <CustomerPrices customerId={id} name={name} /> : null;
}
