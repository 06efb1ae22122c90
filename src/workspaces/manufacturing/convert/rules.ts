import type { Amount } from '@/core/amount';
import { numberOf } from '@/ui/numbers';

type Repacked = { sourceQty: string; outputQty: string; packaging: string; labor: string };
/** What a repacking is going to cost. An empty quantity counts as the 1 that is sent for it. */
export function repackingCost(form: Repacked, price: Amount | null | undefined) {
  const goods = numberOf(form.sourceQty, 1) * numberOf(price);
  const total = goods + numberOf(form.packaging) + numberOf(form.labor);
  const packs = numberOf(form.outputQty, 1);
  return { total, unit: packs > 0 ? total / packs : 0 };
}
