import { WriteoffForm } from '@/workspaces/inventory/writeoff/writeoffForm';

export default function NewWriteoffScreen() {
  return <WriteoffForm />;
}
