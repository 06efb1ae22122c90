import { useLocalSearchParams } from 'expo-router';
import { OrderForm } from '@/workspaces/delivery/form/orderFormScreen';

export default function EditOrderScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <OrderForm key={id} id={id} />;
}
