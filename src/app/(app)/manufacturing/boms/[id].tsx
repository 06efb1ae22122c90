import { useParams } from '@/ui/useParams';
import { BomEditor } from '@/workspaces/manufacturing/bom/editor';

export default function BomScreen() {
  const { id } = useParams<{ id: string }>();
  return <BomEditor id={id} />;
}
