import { ScaleGroupForm } from '@/workspaces/catalog/scales/groupForm';

export default function NewScaleGroup() {
  return <ScaleGroupForm />;
}
