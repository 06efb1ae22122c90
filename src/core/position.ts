import { openLink } from '@/platform/links';
import { askPosition, currentFix, type LatLng, lastFix, reverseGeocode } from '@/platform/position';
import { within } from './timeLimit';

export { mapsAvailable } from '@/platform/device'; // the map itself is too heavy for the start of the app
export const DEFAULT_CENTER: LatLng = { latitude: 40.4093, longitude: 49.8671 };
const FRESH = 600_000;
const LONGEST_WAIT = 8_000;

/** Servers send coordinates as text or numbers; null when they name no place. */
export function toLatLng(latitude: unknown, longitude: unknown): LatLng | null {
  const [lat, lng] = [latitude, longitude].map((v) =>
    v === null || v === undefined || v === '' ? Number.NaN : Number(v),
  );
  return Number.isFinite(lat) && Number.isFinite(lng) ? { latitude: lat, longitude: lng } : null;
}

export function openInMaps({ latitude, longitude }: LatLng, label?: string) {
  const at = `${latitude},${longitude}`;
  openLink(`geo:${at}?q=${at}(${encodeURIComponent(label || at)})`);
}

export async function currentPosition(): Promise<LatLng | null> {
  if (!(await askPosition())) return null;
  const { latitude, longitude } = await currentFix('high');
  return { latitude, longitude };
}

/** The position to stamp on an order or a visit; it never fails and never keeps the user waiting long. */
export async function orderFix(): Promise<{ latitude: string; longitude: string } | null> {
  try {
    if (!(await askPosition())) return null;
    const fix = (await lastFix(FRESH)) ?? (await within(LONGEST_WAIT, currentFix('balanced')));
    return fix && { latitude: fix.latitude.toFixed(6), longitude: fix.longitude.toFixed(6) };
  } catch {
    return null;
  }
}

export async function addressOf(at: LatLng): Promise<string | undefined> {
  try {
    const [place] = await reverseGeocode(at);
    return [place?.street, place?.streetNumber, place?.city].filter(Boolean).join(', ') || undefined;
  } catch {
    return undefined;
  }
}
