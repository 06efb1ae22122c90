/*
 * Shows customer pins on a map and moves the map when a new aim comes in. The visible region is
 * kept in state because pinsToDraw chooses the markers by it. The aim goes the other way, from an
 * effect through the ref to the map, and presses go up to the parent as a pin or null.
 */
import { useEffect, useRef, useState } from 'react';
import { DEFAULT_CENTER } from '@/core/position';
import { type MapHandle, PlaceMap, type Region } from '@/platform/map';
import type { LatLng } from '@/platform/position';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { type MapPin, pinsToDraw, placeOf } from '../customerMap';
import type { Aim } from './useCustomerMap';

/**
 * One span in degrees serves both directions, and a smaller one is closer: 0.25 at the start, 0.03
 * for a lone customer, 0.01 for the one in focus.
 */
const near = (at: LatLng, span: number): Region => ({ ...at, latitudeDelta: span, longitudeDelta: span });
const START = near(DEFAULT_CENTER, 0.25);
const MARGINS = { top: 80, right: 60, bottom: 220, left: 60 }; // below lies the card of a customer
const GREY = '#9CA3AF';

type Props = { pins: readonly MapPin[]; aim: Aim | null; onSelect: (pin: MapPin | null) => void };

/** The customers at their places; who doesn't match is grey. */
export function PinsMap({ pins, aim, onSelect }: Props) {
  const map = useRef<MapHandle>(null);
  const [ready, setReady] = useState(false);
  const [region, setRegion] = useState(START);
  useEffect(() => {
    // An aim may come before the map is ready. It isn't lost, because the effect runs again when
    // ready changes.
    if (!ready || !aim) return;
    const { fit, focus } = aim;
    // A single place has no extent to fit, so it gets a span of its own.
    if (fit.length === 1) map.current?.show(near(fit[0], 0.03));
    else map.current?.fit(fit, MARGINS);
    if (!focus) return;
    // The delay puts the focus after the move above. Clearing the timer keeps an old focus from
    // pulling the map away from a newer aim.
    const timer = setTimeout(() => map.current?.show(near(focus, 0.01), 350), 50);
    return () => clearTimeout(timer);
  }, [ready, aim]);

  const markers = pinsToDraw(pins, region).map((pin) => ({
    ...placeOf(pin),
    id: pin.customer_id,
    name: pin.name ?? '',
    color: pin.matches ? TINT.blue.fg : GREY,
    opacity: pin.matches ? 1 : 0.6,
    above: pin.matches,
  }));
  return (
    <PlaceMap
      ref={map}
      initialRegion={START}
      showsUser
      markers={markers}
      onReady={() => setReady(true)}
      onRegionChange={setRegion}
      onMarkerPress={(id) => onSelect(pins.find((pin) => pin.customer_id === id) ?? null)}
      onPress={() => onSelect(null)}
      style={kit.fill}
    />
  );
}
