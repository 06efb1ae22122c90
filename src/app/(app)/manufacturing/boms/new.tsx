import { BomEditor } from '@/workspaces/manufacturing/bom/editor';

export default function NewBom() {
  return <BomEditor />;
}
