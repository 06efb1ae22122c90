export type LatLng = { latitude: number; longitude: number };
export type Fix = LatLng & { accuracy: number | null; speed: number | null; heading: number | null; at: number };
export type Place = { street?: string | null; streetNumber?: string | null; city?: string | null };

const locate = (options: PositionOptions) =>
  new Promise<Fix>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      ({ coords, timestamp }) => {
        const { latitude, longitude, accuracy, speed, heading } = coords;
        resolve({ latitude, longitude, accuracy, speed, heading, at: timestamp });
      },
      reject,
      options,
    );
  });

export const positionGranted = async () =>
  (await navigator.permissions.query({ name: 'geolocation' })).state === 'granted';

/** A browser asks by itself when the position is first wanted. */
export const askPosition = async () => (await navigator.permissions.query({ name: 'geolocation' })).state !== 'denied';

export const currentFix = (accuracy: 'high' | 'balanced') => locate({ enableHighAccuracy: accuracy === 'high' });
export const lastFix = (maxAge: number): Promise<Fix | null> =>
  locate({ maximumAge: maxAge, timeout: 50 }).catch(() => null);
export const reverseGeocode = async (_: LatLng): Promise<Place[]> => [];
