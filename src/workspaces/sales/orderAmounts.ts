import type { Amount } from '@/core/amount';
import { money, moneyPlain } from '@/ui/format';
import type { SalesOrder } from './orderRecord';

export const isForeign = ({ currency_code }: Pick<SalesOrder, 'currency_code'>) =>
  Boolean(currency_code) && currency_code !== 'AZN';

/** Writes the amounts of an order in its own currency: "37,50 USD". */
export const amountsOf = (order: Pick<SalesOrder, 'currency_code'>) => (value: Amount | null | undefined) =>
  isForeign(order) ? `${moneyPlain(value)} ${order.currency_code}` : money(value);
