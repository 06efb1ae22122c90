import * as Location from 'expo-location';

export type LatLng = { latitude: number; longitude: number };
export type Fix = LatLng & { accuracy: number | null; speed: number | null; heading: number | null; at: number };

export const fixOf = ({ coords, timestamp }: Location.LocationObject): Fix => ({
  latitude: coords.latitude,
  longitude: coords.longitude,
  accuracy: coords.accuracy,
  speed: coords.speed,
  heading: coords.heading,
  at: timestamp,
});

export const positionGranted = async () => (await Location.getForegroundPermissionsAsync()).granted;
export const askPosition = async () => (await Location.requestForegroundPermissionsAsync()).granted;

export async function currentFix(accuracy: 'high' | 'balanced') {
  const level = accuracy === 'high' ? Location.Accuracy.High : Location.Accuracy.Balanced;
  return fixOf(await Location.getCurrentPositionAsync({ accuracy: level }));
}

export async function lastFix(maxAge: number) {
  const known = await Location.getLastKnownPositionAsync({ maxAge });
  return known && fixOf(known);
}

export type Place = { street?: string | null; streetNumber?: string | null; city?: string | null };
export const reverseGeocode = (at: LatLng): Promise<Place[]> => Location.reverseGeocodeAsync(at);
