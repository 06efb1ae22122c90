import { ScaleForm } from '@/workspaces/catalog/scale/scaleForm';

export default function NewScale() {
  return <ScaleForm />;
}
