import { isRefusal, NoAnswerError } from '@/core/api';
import { within } from '@/core/timeLimit';
import { type CustomerPriceMap, fetchCustomerPrices } from '@/workspaces/customers/customerPrices';

const BATCH = 80;
const LIMIT = 10_000;

/** The customer's prices of goods for which none has come yet. Who may not see them sells at the ordinary ones. */
export async function missingPrices(customerId: string, ids: readonly string[], known: CustomerPriceMap) {
  const missing = ids.filter((id) => !known[id]);
  const found: Record<string, CustomerPriceMap[string]> = {};
  for (let from = 0; from < missing.length; from += BATCH) {
    const asked = fetchCustomerPrices(customerId, missing.slice(from, from + BATCH)).catch((e): CustomerPriceMap => {
      if (isRefusal(e)) return {};
      throw e;
    });
    const answer = await within(LIMIT, asked);
    if (!answer) throw new NoAnswerError('no prices in time');
    Object.assign(found, answer);
  }
  return found;
}
