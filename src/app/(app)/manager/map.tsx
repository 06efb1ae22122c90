import { View } from 'react-native';
import { CustomerMapView } from '@/workspaces/field/map/customerMapView';
import { ManagerTabs } from '@/workspaces/manager/managerTabs';

export default function ManagerMap() {
  return (
    <CustomerMapView
      mode="manager"
      header={
        <View style={{ paddingHorizontal: 16 }}>
          <ManagerTabs active="map" />
        </View>
      }
    />
  );
}
