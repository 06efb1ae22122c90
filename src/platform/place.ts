import type { HostInstance } from 'react-native';

export type Place = { left: number; top: number; right: number; bottom: number };

/** Where an element stands, in the points of a touch; null for one that is gone. */
export function placeOf(element: HostInstance): Place | null {
  let place: Place | null = null;
  // It answers before it returns, and counts as touches do, also in a sheet.
  element.measure((_x, _y, width, height, left, top) => {
    place = { left, top, right: left + width, bottom: top + height };
  });
  return place;
}
