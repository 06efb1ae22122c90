import { useLocalSearchParams } from 'expo-router';
import { TransferForm } from '@/workspaces/inventory/transfer/transferForm';

export default function EditTransferScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <TransferForm key={id} id={id} />;
}
