import type { Amount } from '@/core/amount';
import { inCurrency } from '@/ui/format';
import type { SalesOrder } from './orderRecord';

/** Writes the amounts of an order in its own currency: "37,50 USD". */
export const amountsOf =
  ({ currency_code }: Pick<SalesOrder, 'currency_code'>) =>
  (value: Amount | null | undefined) =>
    inCurrency(value, currency_code);
