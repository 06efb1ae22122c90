import { UnitForm } from '@/workspaces/admin/reference/unitForm';

export default function NewUnitScreen() {
  return <UnitForm />;
}
