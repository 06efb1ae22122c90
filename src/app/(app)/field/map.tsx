import { CustomerMapView } from '@/workspaces/field/map/customerMapView';

export default function FieldMap() {
  return <CustomerMapView mode="field" />;
}
