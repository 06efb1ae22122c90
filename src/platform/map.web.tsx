import { type PointerEvent as Down, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { MapMarker, MapProps } from './map';
import { MapPin } from './mapPin';
import { narrowing, type Region, regionAround } from './mapRegion';
import { currentFix, type LatLng } from './position';

const BAKU: Region = { latitude: 40.4093, longitude: 49.8671, latitudeDelta: 0.2, longitudeDelta: 0.2 };
const CLOSEST = 1_000_000; // pixels a degree

/** Moves an element with the finger or the mouse that went down on it. A shaky press is no drag. */
function drag(down: Down<HTMLElement>, onEnd: (right: number, down: number) => void) {
  const { style } = down.currentTarget;
  const over = new AbortController();
  let dragging = false;
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', work: (x: number, y: number) => void) =>
    window.addEventListener(type, (e) => work(e.clientX - down.clientX, e.clientY - down.clientY), over);
  const end = (x: number, y: number) => {
    over.abort();
    style.translate = '';
    if (dragging) onEnd(x, y);
  };
  on('pointermove', (x, y) => {
    dragging ||= Math.hypot(x, y) > 5;
    if (dragging) style.translate = `${x}px ${y}px`;
  });
  on('pointerup', end);
  on('pointercancel', end);
}

/** A map without a picture of the ground: places, ways and the own position in their true relation. */
export function PlaceMap({ ref, markers = [], lines = [], showsUser, ...p }: MapProps) {
  const [region, setRegion] = useState(p.region ?? p.initialRegion ?? BAKU);
  const [size, setSize] = useState({ width: 0, height: 0 });
  const [user, setUser] = useState<LatLng | null>(null);
  const [named, setNamed] = useState('');
  const dragged = useRef(false); // the browser reports a press after each drag, too
  const wanted = JSON.stringify(p.region);
  useEffect(() => {
    if (wanted) setRegion(JSON.parse(wanted));
  }, [wanted]);

  const go = (next: Region) => {
    setRegion(next);
    p.onRegionChange?.(next);
  };
  useImperativeHandle(ref, () => ({
    show: (next) => go(next),
    fit: (points, margins) => {
      if (points.length) go(regionAround(points, size, margins));
    },
  }));
  const ready = useEffectEvent(() => p.onReady?.());
  const measured = size.width > 0;
  useEffect(() => {
    if (measured) ready();
  }, [measured]);
  const moveUser = useEffectEvent((to: LatLng) => {
    setUser(to);
    p.onUserMove?.(to);
  });
  useEffect(() => {
    if (showsUser) currentFix('balanced').then(moveUser, () => {});
  }, [showsUser]);

  const narrow = narrowing(region.latitude);
  const fit = Math.min(size.height / region.latitudeDelta, size.width / region.longitudeDelta / narrow);
  const scale = Math.min(fit, CLOSEST) || 1;
  const x = (at: LatLng) => size.width / 2 + (at.longitude - region.longitude) * scale * narrow;
  const y = (at: LatLng) => size.height / 2 - (at.latitude - region.latitude) * scale;
  const moved = (at: LatLng, right: number, down: number): LatLng => ({
    latitude: at.latitude - down / scale,
    longitude: at.longitude + right / scale / narrow,
  });
  const show = (center: LatLng, by = 1) => {
    const latitudeDelta = (size.height / scale) * by;
    const longitudeDelta = (size.width / scale / narrow) * by;
    go({ ...center, latitudeDelta, longitudeDelta });
  };

  const dragGround = (e: Down<HTMLElement>) => {
    dragged.current = false;
    drag(e, (right, down) => {
      dragged.current = true;
      show(moved(region, -right, -down));
    });
  };
  const dragMarker = (e: Down<HTMLElement>, { id, ...at }: MapMarker) => {
    e.stopPropagation();
    dragged.current = false;
    drag(e, (right, down) => {
      dragged.current = true;
      p.onMarkerMove?.(id, moved(at, right, down));
    });
  };
  const pressMarker = ({ id }: MapMarker) => {
    if (dragged.current) return;
    setNamed(id);
    p.onMarkerPress?.(id);
  };

  return (
    <View
      style={[{ minHeight: 180, overflow: 'hidden', backgroundColor: '#EAF0EA' }, p.style]}
      onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
    >
      <div onPointerDown={dragGround} style={LAYER}>
        <div
          style={{
            ...GRID,
            backgroundPosition: `${size.width + x({ ...region, longitude: 0 })}px ${size.height + y({ ...region, latitude: 0 })}px`,
          }}
        />
        <svg
          width="100%"
          height="100%"
          aria-hidden="true"
          style={{ position: 'relative', display: 'block', overflow: 'visible' }}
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
              left: x(marker),
              top: y(marker),
              transform: 'translate(-50%, -100%)',
              zIndex: named === marker.id ? 2 : marker.above ? 1 : 0,
            }}
          >
            {named === marker.id && marker.title && (
              <Pressable role="button" style={TITLE} onPress={() => p.onTitlePress?.(marker.id)}>
                <Text style={{ fontSize: 13, fontWeight: '700', color: '#0B0B1F' }}>{marker.title}</Text>
                {marker.description && <Text style={{ fontSize: 12, color: '#6B6B7B' }}>{marker.description}</Text>}
              </Pressable>
            )}
            <Pressable
              role="button"
              aria-label={marker.name ?? marker.title ?? marker.id}
              style={{ alignItems: 'center', opacity: marker.opacity }}
              onPress={() => pressMarker(marker)}
            >
              {marker.view ?? <MapPin color={marker.color} />}
            </Pressable>
          </div>
        ))}
      </div>
      <View style={{ position: 'absolute', right: 10, bottom: 10, gap: 6 }}>
        <Zoom sign="+" onPress={() => show(region, 0.5)} />
        <Zoom sign="−" onPress={() => show(region, 2)} />
      </View>
    </View>
  );
}

const Zoom = ({ sign, onPress }: { sign: string; onPress: () => void }) => (
  <Pressable role="button" aria-label={sign} onPress={onPress} style={ZOOM}>
    <Text style={{ fontSize: 22, fontWeight: '700', color: '#0B0B1F' }}>{sign}</Text>
  </Pressable>
);

const LAYER = { position: 'absolute', inset: 0, touchAction: 'none' } as const;
const GRID = {
  position: 'absolute',
  inset: '-100%', // beyond the edges, where a drag brings it into view
  backgroundImage:
    'linear-gradient(#D8E2D8 1px, transparent 1px), linear-gradient(90deg, #D8E2D8 1px, transparent 1px)',
  backgroundSize: '64px 64px',
} as const;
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
  paddingHorizontal: 10,
  paddingVertical: 6,
  borderRadius: 8,
  alignItems: 'center',
  backgroundColor: '#FFFFFF',
} as const;
