import { LocationForm } from '@/workspaces/inventory/locationForm';

export default function NewLocationScreen() {
  return <LocationForm />;
}
