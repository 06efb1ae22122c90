import { useParams } from '@/ui/useParams';
import { LocationForm } from '@/workspaces/inventory/locationForm';

export default function EditLocationScreen() {
  const { id } = useParams<{ id: string }>();
  return <LocationForm key={id} id={id} />;
}
