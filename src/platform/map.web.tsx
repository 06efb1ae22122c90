import { type PointerEvent as Down, useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { MapMarker, MapProps, Region } from './map';
import { currentFix, type LatLng } from './position';

export const mapsAvailable = true;

const BAKU: Region = { latitude: 40.4093, longitude: 49.8671, latitudeDelta: 0.2, longitudeDelta: 0.2 };
const CLOSEST = 1_000_000; // pixels a degree

type Way = (x: number, y: number) => void;

/** Follows a finger or the mouse from where it went down. A shaky press is no drag. */
function follow(down: Down, onMove: Way, onEnd: Way) {
  const over = new AbortController();
  let dragging = false;
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', work: Way) =>
    window.addEventListener(type, (e) => work(e.clientX - down.clientX, e.clientY - down.clientY), over);
  const end: Way = (x, y) => {
    over.abort();
    if (dragging) onEnd(x, y);
  };
  on('pointermove', (x, y) => {
    dragging ||= Math.hypot(x, y) > 5;
    if (dragging) onMove(x, y);
  });
  on('pointerup', end);
  on('pointercancel', end);
}

/** A map without a picture of the ground: places, ways and the own position in their true relation. */
export function PlaceMap({ markers = [], lines = [], showsUser, ...p }: MapProps) {
  const [region, setRegion] = useState(p.region ?? p.initialRegion ?? BAKU);
  const [size, setSize] = useState({ width: 0, height: 0 });
  const [user, setUser] = useState<LatLng | null>(null);
  const [named, setNamed] = useState('');
  const [held, setHeld] = useState({ id: '', x: 0, y: 0 });
  const dragged = useRef(false); // the browser reports a press after each drag, too
  const wanted = JSON.stringify(p.region);
  useEffect(() => {
    if (wanted) setRegion(JSON.parse(wanted));
  }, [wanted]);
  useEffect(() => {
    if (showsUser) currentFix('balanced').then(setUser, () => {});
  }, [showsUser]);

  const narrow = Math.cos((region.latitude * Math.PI) / 180); // a degree to the east is shorter than one to the north
  const fit = Math.min(size.height / region.latitudeDelta, size.width / region.longitudeDelta / narrow);
  const scale = Math.min(fit, CLOSEST) || 1;
  const x = (at: LatLng) => size.width / 2 + (at.longitude - region.longitude) * scale * narrow;
  const y = (at: LatLng) => size.height / 2 - (at.latitude - region.latitude) * scale;
  const moved = (at: LatLng, right: number, down: number): LatLng => ({
    latitude: at.latitude - down / scale,
    longitude: at.longitude + right / scale / narrow,
  });
  const show = (center: LatLng, by = 1) => {
    const next = {
      ...center,
      latitudeDelta: (size.height / scale) * by,
      longitudeDelta: (size.width / scale / narrow) * by,
    };
    setRegion(next);
    return next;
  };

  const dragGround = (e: Down) => {
    dragged.current = false;
    follow(
      e,
      (right, down) => show(moved(region, -right, -down)),
      (right, down) => {
        dragged.current = true;
        p.onRegionChange?.(show(moved(region, -right, -down)));
      },
    );
  };
  const dragMarker = (e: Down, { id, ...at }: MapMarker) => {
    e.stopPropagation();
    dragged.current = false;
    follow(
      e,
      (right, down) => setHeld({ id, x: right, y: down }),
      (right, down) => {
        dragged.current = true;
        setHeld({ id: '', x: 0, y: 0 });
        p.onMarkerMove?.(id, moved(at, right, down));
      },
    );
  };

  return (
    <View
      style={[{ minHeight: 180, overflow: 'hidden', backgroundColor: '#EAF0EA' }, p.style]}
      onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
    >
      <div onPointerDown={dragGround} style={{ position: 'absolute', inset: 0, touchAction: 'none' }}>
        <svg
          width="100%"
          height="100%"
          aria-hidden="true"
          style={{
            ...GRID,
            backgroundPosition: `${x({ ...region, longitude: 0 })}px ${y({ ...region, latitude: 0 })}px`,
          }}
          onClick={({ nativeEvent: { offsetX, offsetY } }) => {
            if (dragged.current) return;
            setNamed('');
            p.onPress?.(moved(region, offsetX - size.width / 2, offsetY - size.height / 2));
          }}
        >
          <g pointerEvents="none">
            {lines.map(({ id, points, color = '#000000', width = 4 }) => (
              <polyline
                key={id}
                points={points.map((at) => `${x(at)},${y(at)}`).join(' ')}
                fill="none"
                stroke={color}
                strokeWidth={width}
                strokeLinejoin="round"
              />
            ))}
            {user && <circle cx={x(user)} cy={y(user)} r={8} fill="#2563EB" stroke="#FFFFFF" strokeWidth={3} />}
          </g>
        </svg>
        {markers.map((marker) => (
          <div
            key={marker.id}
            onPointerDown={marker.draggable ? (e) => dragMarker(e, marker) : undefined}
            style={{
              position: 'absolute',
              left: x(marker) + (held.id === marker.id ? held.x : 0),
              top: y(marker) + (held.id === marker.id ? held.y : 0),
              transform: 'translate(-50%, -100%)',
            }}
          >
            <Pressable
              role="button"
              aria-label={marker.title ?? marker.id}
              style={{ alignItems: 'center' }}
              onPress={() => {
                if (dragged.current) return;
                setNamed(marker.id);
                p.onMarkerPress?.(marker.id);
              }}
            >
              {named === marker.id && marker.title && <Text style={TITLE}>{marker.title}</Text>}
              {marker.view ?? <Pin color={marker.color} />}
            </Pressable>
          </div>
        ))}
      </div>
      <View style={{ position: 'absolute', right: 10, bottom: 10, gap: 6 }}>
        <Zoom sign="+" onPress={() => p.onRegionChange?.(show(region, 0.5))} />
        <Zoom sign="−" onPress={() => p.onRegionChange?.(show(region, 2))} />
      </View>
    </View>
  );
}

const Pin = ({ color = '#DC2626' }: { color?: string }) => (
  <svg width="26" height="34" viewBox="0 0 26 34" aria-hidden="true" style={{ display: 'block' }}>
    <path
      d="M13 33C8 25 1.5 20 1.5 12.5a11.5 11.5 0 0 1 23 0C24.5 20 18 25 13 33z"
      fill={color}
      stroke="#FFFFFF"
      strokeWidth="2"
    />
    <circle cx="13" cy="12.5" r="4" fill="#FFFFFF" />
  </svg>
);

const Zoom = ({ sign, onPress }: { sign: string; onPress: () => void }) => (
  <Pressable role="button" aria-label={sign} onPress={onPress} style={ZOOM}>
    <Text style={{ fontSize: 22, fontWeight: '700', color: '#0B0B1F' }}>{sign}</Text>
  </Pressable>
);

const GRID = {
  display: 'block',
  backgroundImage:
    'linear-gradient(#D8E2D8 1px, transparent 1px), linear-gradient(90deg, #D8E2D8 1px, transparent 1px)',
  backgroundSize: '64px 64px',
};
const ZOOM = {
  width: 44,
  height: 44,
  borderRadius: 12,
  alignItems: 'center',
  justifyContent: 'center',
  backgroundColor: '#FFFFFF',
} as const;
const TITLE = {
  marginBottom: 4,
  paddingHorizontal: 8,
  paddingVertical: 4,
  borderRadius: 8,
  fontSize: 13,
  color: '#0B0B1F',
  backgroundColor: '#FFFFFF',
} as const;
