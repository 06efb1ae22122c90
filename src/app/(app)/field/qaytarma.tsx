import { useLocalSearchParams } from 'expo-router';
import { ReturnByItem } from '@/workspaces/field/return/returnByItem';

export default function FieldReturnByItem() {
  const { customer, name } = useLocalSearchParams<{ customer?: string; name?: string }>();
  return <ReturnByItem key={customer} customerId={customer} customerName={name} />;
}
