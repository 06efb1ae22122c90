import { CustomerMapView } from '@/workspaces/field/map/customerMapView';
import { ManagerTabs } from '@/workspaces/manager/managerTabs';

export default function ManagerMap() {
  return <CustomerMapView mode="manager" header={<ManagerTabs active="map" />} />;
}
