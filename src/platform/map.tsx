import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import MapView, { Marker, Polyline } from 'react-native-maps';
import { MapPin } from './mapPin';
import { type Margins, type Region, regionAround } from './mapRegion';
import type { LatLng } from './position';

export type { Region };
export type MapMarker = LatLng & {
  id: string;
  /** Of the pin. With a `view` of your own, name the colour here too: a marker is drawn again when it changes. */
  color?: string;
  opacity?: number;
  /** Lies over the markers that are not. */
  above?: boolean;
  /** For screen readers, where no title shows. */
  name?: string;
  /** Shown when the marker is pressed, the description below the title. */
  title?: string;
  description?: string;
  draggable?: boolean;
  /** Stands on the place instead of the pin. */
  view?: ReactNode;
};
export type MapLine = { id: string; points: readonly LatLng[]; color?: string; width?: number };
export type MapHandle = {
  /** Moves there within so many milliseconds, or at once. */
  show(region: Region, ms?: number): void;
  /** Shows all the points between the margins; without any it stays. */
  fit(points: readonly LatLng[], margins: Margins): void;
};
export type MapProps = {
  ref?: Ref<MapHandle>;
  region?: Region;
  initialRegion?: Region;
  markers?: readonly MapMarker[];
  lines?: readonly MapLine[];
  showsUser?: boolean;
  /** From now on the handle moves the map. */
  onReady?: () => void;
  onUserMove?: (to: LatLng) => void;
  onMarkerPress?: (id: string) => void;
  onTitlePress?: (id: string) => void;
  onMarkerMove?: (id: string, to: LatLng) => void;
  /** A press beside the markers. */
  onPress?: (at: LatLng) => void;
  onRegionChange?: (region: Region) => void;
  style?: StyleProp<ViewStyle>;
};

export function PlaceMap({ ref, markers = [], lines = [], ...p }: MapProps) {
  const map = useRef<MapView>(null);
  const size = useRef({ width: 0, height: 0 });
  useImperativeHandle(ref, () => ({
    show: (region, ms = 0) => map.current?.animateToRegion(region, ms),
    fit: (points, margins) => {
      if (points.length) map.current?.animateToRegion(regionAround(points, size.current, margins), 0);
    },
  }));
  return (
    <MapView
      ref={map}
      region={p.region}
      initialRegion={p.initialRegion}
      showsUserLocation={p.showsUser}
      showsMyLocationButton={false}
      toolbarEnabled={false}
      onLayout={(e) => {
        size.current = e.nativeEvent.layout;
      }}
      onMapReady={p.onReady}
      onUserLocationChange={({ nativeEvent: { coordinate } }) => coordinate && p.onUserMove?.(coordinate)}
      onRegionChangeComplete={p.onRegionChange}
      onPress={(e) => p.onPress?.(e.nativeEvent.coordinate)}
      style={p.style}
    >
      {lines.map(({ id, points, color, width = 4 }) => (
        <Polyline key={id} coordinates={[...points]} strokeColor={color} strokeWidth={width} />
      ))}
      {markers.map((marker) => (
        <Marker
          key={`${marker.id} ${marker.color} ${marker.above}`} // Android draws a marker once
          coordinate={marker}
          accessibilityLabel={marker.name}
          title={marker.title}
          description={marker.description}
          opacity={marker.opacity}
          zIndex={marker.above ? 1 : 0}
          draggable={marker.draggable}
          stopPropagation
          onPress={() => p.onMarkerPress?.(marker.id)}
          onCalloutPress={() => p.onTitlePress?.(marker.id)}
          onDragEnd={(e) => p.onMarkerMove?.(marker.id, e.nativeEvent.coordinate)}
        >
          <View collapsable={false}>{marker.view ?? <MapPin color={marker.color} />}</View>
        </Marker>
      ))}
    </MapView>
  );
}
