import type { Amount } from '@/core/amount';
import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { openLink } from '@/platform/links';

type Coordinate = Amount | null | undefined;
const isThere = (value: Coordinate) => value !== null && value !== undefined && value !== '';

/** Where the two navigation apps are asked to lead: to the place on the map, else to the address. */
export function navigationLinks(lat: Coordinate, lng: Coordinate, address: string | null) {
  const place = isThere(lat) && isThere(lng) ? `${Number(lat)},${Number(lng)}` : null;
  const to = place ?? encodeURIComponent(address ?? '');
  return {
    place,
    google: `https://www.google.com/maps/dir/?api=1&destination=${to}`,
    waze: `https://waze.com/ul?${place ? 'll' : 'q'}=${to}&navigate=yes`,
  };
}

/** Hands the way to a customer over to the app of the courier's choice. */
export function openNavigation(lat: Coordinate, lng: Coordinate, address: string | null) {
  const { place, google, waze } = navigationLinks(lat, lng, address);
  alert(i18n.t('mobile.courier.navigate'), place ? undefined : i18n.t('mobile.courier.no_coords'), [
    { text: i18n.t('mobile.courier.nav_google'), onPress: () => void openLink(google) },
    { text: i18n.t('mobile.courier.nav_waze'), onPress: () => void openLink(waze) },
    { text: i18n.t('mobile.ui.cancel'), style: 'cancel' },
  ]);
}
