import { useParams } from '@/ui/useParams';
import { BrandScreen } from '@/workspaces/catalog/brandScreen';

export default function EditBrandScreen() {
  const { id } = useParams<{ id: string }>();
  return <BrandScreen key={id} id={id} />;
}
