import type { LatLng } from './position';

export type Region = LatLng & { latitudeDelta: number; longitudeDelta: number };
export type Margins = { top: number; right: number; bottom: number; left: number };
export type Size = { width: number; height: number };

const CLOSEST = 0.002; // degrees over the height of a map

/** A degree to the east is so much shorter than one to the north. */
export const narrowing = (latitude: number) => Math.cos((latitude * Math.PI) / 180);

/** On a small map the margins leave a quarter of the room to the points. */
function margin(room: number, before: number, after: number) {
  const share = Math.min(1, (0.75 * room) / (before + after || 1));
  return [before * share, after * share];
}

/** What a map of that size shows when all the points lie between its margins. */
export function regionAround(points: readonly LatLng[], size: Size, margins: Margins): Region {
  const norths = points.map((point) => point.latitude);
  const easts = points.map((point) => point.longitude);
  const [south, north, west, east] = [Math.min(...norths), Math.max(...norths), Math.min(...easts), Math.max(...easts)];
  const latitude = (south + north) / 2;
  const narrow = narrowing(latitude);
  const [top, bottom] = margin(size.height, margins.top, margins.bottom);
  const [left, right] = margin(size.width, margins.left, margins.right);
  const [height, width] = [size.height - top - bottom, size.width - left - right];
  const scale = Math.min(height / (north - south), width / (east - west) / narrow, size.height / CLOSEST);
  return {
    latitude: latitude + (top - bottom) / 2 / scale,
    longitude: (west + east) / 2 + (right - left) / 2 / scale / narrow,
    latitudeDelta: size.height / scale,
    longitudeDelta: size.width / scale / narrow,
  };
}
