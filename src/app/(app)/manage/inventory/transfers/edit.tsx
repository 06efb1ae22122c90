import { useParams } from '@/ui/useParams';
import { TransferForm } from '@/workspaces/inventory/transfer/transferForm';

export default function EditTransferScreen() {
  const { id } = useParams<{ id: string }>();
  return <TransferForm key={id} id={id} />;
}
