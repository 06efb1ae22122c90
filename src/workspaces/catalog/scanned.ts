import type { Amount } from '@/core/amount';
import { isRefusal } from '@/core/api';
import { findByBarcode, lookupByBarcode } from '@/core/catalog';
import { timeLimit } from '@/core/timeLimit';

export type ScannedProduct = {
  id: string;
  name_az: string;
  barcode: string | null;
  unit: string | null;
  /** Only the server knows it, and tells it to those who may see costs. */
  cost_price?: Amount | null;
};

const WAIT = 5000; // for the server: the next piece is in the hand already
const SILENCE = 30_000;

let silentUntil = 0;

/**
 * The product with this barcode; null when there is none. Without an answer of the server, the phone's own catalogue
 * tells, and in a dead spot that is asked first for a while: not every piece waits for the same silence. Throws when
 * neither knows.
 */
export async function productByCode(code: string): Promise<ScannedProduct | null> {
  const local = async () => {
    const copy = await findByBarcode(code).catch(() => null);
    return copy && { ...copy, cost_price: null };
  };
  const known = Date.now() < silentUntil && (await local());
  if (known) return known;
  try {
    const found = await timeLimit(WAIT, (signal) => lookupByBarcode(code, signal));
    silentUntil = 0;
    if (!found) return null;
    const { barcode = null, unit = null, cost_price = null } = found as Partial<ScannedProduct>;
    return { ...found, barcode, unit, cost_price };
  } catch (e) {
    if (isRefusal(e)) throw e;
    silentUntil = Date.now() + SILENCE;
    const copy = await local();
    if (copy) return copy;
    throw e;
  }
}
