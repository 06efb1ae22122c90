import { ScaleGroupForm } from '@/workspaces/catalog/scale/groupForm';

export default function NewScaleGroup() {
  return <ScaleGroupForm />;
}
