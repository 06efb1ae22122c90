import { ScaleForm } from '@/workspaces/catalog/scales/scaleForm';

export default function NewScale() {
  return <ScaleForm />;
}
