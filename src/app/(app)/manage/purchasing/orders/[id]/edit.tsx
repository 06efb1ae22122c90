import { useLocalSearchParams } from 'expo-router';
import { POForm } from '@/workspaces/purchasing/orderForm/poForm';

export default function EditPurchaseOrderScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <POForm editId={id} />;
}
