import { useEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, type LayoutChangeEvent, Pressable, Text, View } from 'react-native';
import Svg, { Circle, Line, Polyline } from 'react-native-svg';
import type { MapProps, Region } from './map';
import { currentFix, type LatLng } from './position';

export const mapsAvailable = true;

const BAKU: Region = { latitude: 40.4093, longitude: 49.8671, latitudeDelta: 0.2, longitudeDelta: 0.2 };

/** A map without a picture of the ground: places, ways and the own position in their true relation. */
export function PlaceMap({
  markers = [],
  lines = [],
  showsUser,
  onMarkerPress,
  onPress,
  onRegionChange,
  ...p
}: MapProps) {
  const [region, setRegion] = useState(p.region ?? p.initialRegion ?? BAKU);
  const [size, setSize] = useState({ width: 320, height: 240 });
  const [user, setUser] = useState<LatLng | null>(null);
  const drag = useRef<{ x: number; y: number; from: Region } | null>(null);
  const wanted = JSON.stringify(p.region ?? null);
  useEffect(() => {
    if (wanted !== 'null') setRegion(JSON.parse(wanted));
  }, [wanted]);
  useEffect(() => {
    if (showsUser) currentFix('balanced').then(setUser, () => {});
  }, [showsUser]);

  const scale = size.width / region.longitudeDelta;
  const x = (at: LatLng) => size.width / 2 + (at.longitude - region.longitude) * scale;
  const y = (at: LatLng) => size.height / 2 - (at.latitude - region.latitude) * scale * 1.3;
  const ground = ({ nativeEvent }: GestureResponderEvent): LatLng => ({
    longitude: region.longitude + (nativeEvent.locationX - size.width / 2) / scale,
    latitude: region.latitude - (nativeEvent.locationY - size.height / 2) / scale / 1.3,
  });
  const move = (next: Region) => {
    setRegion(next);
    onRegionChange?.(next);
  };
  const zoom = (by: number) =>
    move({ ...region, latitudeDelta: region.latitudeDelta * by, longitudeDelta: region.longitudeDelta * by });

  return (
    <View
      style={[{ minHeight: 180, overflow: 'hidden', backgroundColor: '#EAF0EA' }, p.style]}
      onLayout={({ nativeEvent }: LayoutChangeEvent) => setSize(nativeEvent.layout)}
      onMoveShouldSetResponder={() => true}
      onResponderGrant={({ nativeEvent }) => {
        drag.current = { x: nativeEvent.pageX, y: nativeEvent.pageY, from: region };
      }}
      onResponderMove={({ nativeEvent }) => {
        const start = drag.current;
        if (!start) return;
        const longitude = start.from.longitude - (nativeEvent.pageX - start.x) / scale;
        const latitude = start.from.latitude + (nativeEvent.pageY - start.y) / scale / 1.3;
        setRegion({ ...region, latitude, longitude });
      }}
      onResponderRelease={() => onRegionChange?.(region)}
    >
      <Pressable style={{ position: 'absolute', inset: 0 }} onPress={(e) => onPress?.(ground(e))}>
        <Svg width={size.width} height={size.height}>
          {[0.25, 0.5, 0.75].flatMap((share) => [
            <Line
              key={`v${share}`}
              x1={size.width * share}
              x2={size.width * share}
              y1={0}
              y2={size.height}
              stroke="#D8E2D8"
            />,
            <Line
              key={`h${share}`}
              y1={size.height * share}
              y2={size.height * share}
              x1={0}
              x2={size.width}
              stroke="#D8E2D8"
            />,
          ])}
          {lines.map((line) => (
            <Polyline
              key={line.id}
              points={line.points.map((at) => `${x(at)},${y(at)}`).join(' ')}
              fill="none"
              stroke={line.color ?? '#5B3FE5'}
              strokeWidth={line.width ?? 4}
            />
          ))}
          {user && <Circle cx={x(user)} cy={y(user)} r={8} fill="#2563EB" stroke="#FFFFFF" strokeWidth={3} />}
        </Svg>
      </Pressable>
      {markers.map((marker) => (
        <Pressable
          key={marker.id}
          role="button"
          aria-label={marker.title ?? marker.id}
          onPress={() => onMarkerPress?.(marker.id)}
          style={{
            position: 'absolute',
            left: x(marker),
            top: y(marker),
            transform: [{ translateX: '-50%' }, { translateY: '-100%' }],
          }}
        >
          {marker.view ?? (
            <View
              style={{
                width: 20,
                height: 20,
                borderRadius: 10,
                borderBottomLeftRadius: 0,
                borderWidth: 3,
                borderColor: '#FFFFFF',
                backgroundColor: marker.color ?? '#DC2626',
                transform: [{ rotate: '-45deg' }],
              }}
            />
          )}
        </Pressable>
      ))}
      <View style={{ position: 'absolute', right: 10, bottom: 10, gap: 6 }}>
        {(
          [
            ['+', 0.6],
            ['−', 1.6],
          ] as const
        ).map(([sign, by]) => (
          <Pressable
            key={sign}
            role="button"
            aria-label={sign}
            onPress={() => zoom(by)}
            style={{
              width: 36,
              height: 36,
              borderRadius: 10,
              alignItems: 'center',
              justifyContent: 'center',
              backgroundColor: '#FFFFFF',
            }}
          >
            <Text style={{ fontSize: 20, fontWeight: '700', color: '#0B0B1F' }}>{sign}</Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}
