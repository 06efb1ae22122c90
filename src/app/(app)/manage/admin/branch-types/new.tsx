import { BranchTypeForm } from '@/workspaces/admin/reference/placeForms';

export default function NewBranchTypeScreen() {
  return <BranchTypeForm />;
}
