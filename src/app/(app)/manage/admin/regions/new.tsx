/*
 * Opens the region form with no name, for a new region.
 */
import { RegionForm } from '@/workspaces/admin/reference/placeForms';

export default function NewRegionScreen() {
  return <RegionForm />;
}
