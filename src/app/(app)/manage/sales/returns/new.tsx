import { useLocalSearchParams } from 'expo-router';
import { ReturnByItem } from '@/workspaces/field/return/returnByItem';

export default function SalesReturnByItem() {
  const { customer_id, name } = useLocalSearchParams<{ customer_id?: string; name?: string }>();
  return <ReturnByItem key={customer_id} customerId={customer_id} customerName={name} />;
}
