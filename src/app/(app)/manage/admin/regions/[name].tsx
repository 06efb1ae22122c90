/*
 * Edits the region named in the route, remounting the form when the name changes.
 */
import { useParams } from '@/ui/useParams';
import { RegionForm } from '@/workspaces/admin/reference/placeForms';

export default function EditRegionScreen() {
  const { name } = useParams<{ name: string }>();
  return <RegionForm key={name} name={name} />;
}
