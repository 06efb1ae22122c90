import { TransferForm } from '@/workspaces/inventory/transfer/transferForm';

export default function NewTransferScreen() {
  return <TransferForm />;
}
