import { isRefusal } from '@/core/api';
import { timeLimit } from '@/core/timeLimit';
import { type CustomerPriceMap, fetchCustomerPrices } from '@/workspaces/customers/customerPrices';

const BATCH = 80;
const LOOK = 10_000;

/** The customer's prices of chosen products that have not come yet: none is sold at the ordinary price by mistake. */
export async function pricesStillMissing(
  customerId: string,
  productIds: readonly string[],
  known: CustomerPriceMap,
): Promise<CustomerPriceMap> {
  const missing = productIds.filter((id) => !known[id]);
  const got: CustomerPriceMap[] = [];
  for (let from = 0; from < missing.length; from += BATCH) {
    const ids = missing.slice(from, from + BATCH);
    const answer = await timeLimit(LOOK, () => fetchCustomerPrices(customerId, ids)).catch((e) => {
      if (isRefusal(e)) return {}; // who may not see them orders at the prices of the catalogue
      throw e;
    });
    got.push(answer);
  }
  return Object.assign({}, ...got);
}
