import { phone } from './phone';

export type LatLng = { latitude: number; longitude: number };
export type Fix = NonNullable<typeof phone.fix>;

export const positionGranted = async () => phone.positionAllowed;
export const askPosition = async () => phone.positionAllowed;
export const currentFix = (_: 'high' | 'balanced') => new Promise<Fix>((resolve) => phone.fix && resolve(phone.fix)); // without a fix the phone keeps searching
export const lastFix = async (maxAge: number) =>
  phone.lastFix && Date.now() - phone.lastFix.at <= maxAge ? phone.lastFix : null;
export const reverseGeocode = async (_: LatLng) => phone.places;
