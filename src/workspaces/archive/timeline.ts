import { inAzOrder } from '@/ui/azOrder';
import type { DepositMovement, ProductMovement } from './archive';

type Option = { id: string; label: string };

function inOrder(labels: Map<string, string>, language: string): Option[] {
  const options = [...labels].map(([id, label]) => ({ id, label }));
  return language === 'az'
    ? inAzOrder(options, ({ label }) => label)
    : options.sort((a, b) => a.label.localeCompare(b.label, language));
}

/** The products that a customer's movements are about. */
export const productsOf = (rows: readonly DepositMovement[], language: string) =>
  inOrder(new Map(rows.map((row) => [row.product_id, row.product_name || '—'])), language);

export const shownDeposits = (rows: readonly DepositMovement[], product: string | null, notInBalance: boolean) =>
  rows.filter((row) => (product === null || row.product_id === product) && (notInBalance || row.in_balance !== false));

const SALES = new Set(['sale', 'consignment_sale', 'consignment_settlement']);

/** The price of a movement. That of anything but a sale tells what the goods cost. */
export const shownPrice = ({ reason, unit_price }: ProductMovement, seesCost: boolean) =>
  seesCost || SALES.has(reason) ? unit_price : null;

/** The places where a product has moved, by the keys that narrow its timeline. */
export function placesOf(rows: readonly ProductMovement[], language: string) {
  const labels = new Map<string, string>();
  for (const { is_deposit, customer_id, location_id, location_name } of rows) {
    const key = is_deposit && customer_id ? `cust:${customer_id}` : location_id && `loc:${location_id}`;
    if (key) labels.set(key, location_name || '—');
  }
  return inOrder(labels, language);
}
