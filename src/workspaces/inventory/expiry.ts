import { azLower, inAzOrder } from '@/ui/azOrder';
import type { ExpiryRow } from './stock';

type Place = { id: string; name: string };

/** "I" is a capital i in a batch number and a capital ı in a name. */
const lowers = [azLower, (text: string) => text.replace(/İ/g, 'i').toLowerCase()];

/** The lots at a place whose name, barcode or number has the text in it, letter by letter. */
export function shownLots(rows: readonly ExpiryRow[], place: string | undefined, query: string): ExpiryRow[] {
  const wanted = query.trim();
  return rows.filter((row) => {
    if (place && row.location_id !== place) return false;
    const text = [row.product_name, row.barcode ?? '', row.lot_no ?? ''].join(' ');
    return lowers.some((lower) => lower(text).includes(lower(wanted)));
  });
}

/** The places that the lots are at; the chosen one stays, so that the choice can be taken back. */
export function lotPlaces(rows: readonly ExpiryRow[], chosen: Place | null): Place[] {
  const places = new Map(rows.map((row) => [row.location_id, { id: row.location_id, name: row.location_name }]));
  if (chosen && !places.has(chosen.id)) places.set(chosen.id, chosen);
  return inAzOrder([...places.values()], ({ name }) => name);
}
