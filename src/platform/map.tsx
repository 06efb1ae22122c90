import Constants from 'expo-constants';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import MapView, { Marker, Polyline } from 'react-native-maps';
import type { LatLng } from './position';

export type Region = LatLng & { latitudeDelta: number; longitudeDelta: number };
export type MapMarker = LatLng & { id: string; color?: string; title?: string; draggable?: boolean; view?: ReactNode };
export type MapLine = { id: string; points: LatLng[]; color?: string; width?: number };
export type MapProps = {
  region?: Region;
  initialRegion?: Region;
  markers?: readonly MapMarker[];
  lines?: readonly MapLine[];
  showsUser?: boolean;
  onMarkerPress?: (id: string) => void;
  onMarkerMove?: (id: string, to: LatLng) => void;
  onPress?: (at: LatLng) => void;
  onRegionChange?: (region: Region) => void;
  style?: StyleProp<ViewStyle>;
};

/** False in a build without a maps key: screens then offer links to the maps app. */
export const mapsAvailable: boolean = Constants.expoConfig?.extra?.maps === true;

export function PlaceMap({
  markers = [],
  lines = [],
  showsUser,
  onMarkerPress,
  onMarkerMove,
  onPress,
  ...map
}: MapProps) {
  return (
    <MapView
      region={map.region}
      initialRegion={map.initialRegion}
      onRegionChangeComplete={map.onRegionChange}
      showsUserLocation={showsUser}
      showsMyLocationButton={false}
      toolbarEnabled={false}
      onPress={(e) => onPress?.(e.nativeEvent.coordinate)}
      style={map.style}
    >
      {lines.map((line) => (
        <Polyline key={line.id} coordinates={line.points} strokeColor={line.color} strokeWidth={line.width ?? 4} />
      ))}
      {markers.map((marker) => (
        <Marker
          key={marker.id}
          coordinate={marker}
          title={marker.title}
          pinColor={marker.color}
          draggable={marker.draggable}
          onPress={() => onMarkerPress?.(marker.id)}
          onDragEnd={(e) => onMarkerMove?.(marker.id, e.nativeEvent.coordinate)}
        >
          {marker.view}
        </Marker>
      ))}
    </MapView>
  );
}
