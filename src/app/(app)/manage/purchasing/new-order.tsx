import { useLocalSearchParams } from 'expo-router';
import { POForm } from '@/workspaces/purchasing/orderForm/poForm';

export default function NewPurchaseOrderScreen() {
  const { supplier_id } = useLocalSearchParams<{ supplier_id?: string }>();
  return <POForm presetSupplierId={supplier_id} />;
}
