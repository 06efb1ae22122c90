import { useEffect, useRef, useState } from 'react';
import { api } from '@/core/api';
import { pathId } from '@/core/paths';
import { azLower, inAzOrder } from '@/ui/azOrder';
import type { PriceOverviewRow } from './priceLists';

export type CustomerPrice = {
  /** What the customer pays now. */
  price: string;
  /** "list" when it comes from the customer's price list. */
  source: string;
  /** Null when the customer never bought the product. */
  last_price: string | null;
  last_date: string | null;
};
/** By product; one that is missing has the price of its own record. */
export type CustomerPriceMap = Readonly<Record<string, CustomerPrice>>;

export const fetchCustomerPrices = (customerId: string, productIds: readonly string[]) =>
  api<CustomerPriceMap>(`/customers/${pathId(customerId)}/prices?product_ids=${productIds.map(pathId).join(',')}`);

const BATCH = 80;
const NONE: CustomerPriceMap = {};

/**
 * What a customer pays for the products on an order screen. Each change of the list asks for the first 80 that nobody has
 * asked for yet; a product is asked for once, unless its call failed.
 */
export function useCustomerPrices(customerId: string, productIds: readonly string[]): CustomerPriceMap {
  const [known, setKnown] = useState({ customerId: '', prices: NONE });
  const memory = useRef({ customerId: '', asked: new Set<string>() });
  const ids = productIds.join(',');
  useEffect(() => {
    if (!customerId) return;
    if (memory.current.customerId !== customerId) {
      memory.current = { customerId, asked: new Set() };
      setKnown({ customerId, prices: NONE });
    }
    const mine = memory.current;
    const batch = [...new Set(ids.split(','))].filter((id) => id && !mine.asked.has(id)).slice(0, BATCH);
    if (batch.length === 0) return;
    for (const id of batch) mine.asked.add(id);
    fetchCustomerPrices(customerId, batch).then(
      (answer) => {
        if (memory.current === mine) setKnown((now) => ({ customerId, prices: { ...now.prices, ...answer } }));
      },
      () => {
        for (const id of batch) mine.asked.delete(id);
      },
    );
  }, [customerId, ids]);
  return customerId && known.customerId !== customerId ? NONE : known.prices;
}

/** What was bought last comes first, the rest by name. */
export const inOverviewOrder = (rows: readonly PriceOverviewRow[]): PriceOverviewRow[] =>
  inAzOrder(rows, (row) => row.name).sort((a, b) => {
    const [one, other] = [a.last_date ?? '', b.last_date ?? ''];
    return one === other ? 0 : one > other ? -1 : 1;
  });

export function findInOverview(rows: readonly PriceOverviewRow[], query: string) {
  const wanted = azLower(query.trim());
  return wanted ? rows.filter(({ name, code }) => azLower(`${name}\n${code ?? ''}`).includes(wanted)) : rows;
}

/** Whether the customer last paid less or more than he would today; half a qəpik is no difference. */
export function lastAgainstNow({
  last_price,
  customer_price,
}: Pick<PriceOverviewRow, 'last_price' | 'customer_price'>) {
  if (last_price === null || last_price === undefined) return null;
  const gap = Number(last_price) - Number(customer_price);
  return Math.abs(gap) < 0.005 ? null : gap < 0 ? 'less' : 'more';
}
