import type { DepositMovement, ProductMovement } from './archive';

type Option = { id: string; label: string };

const inOrder = (labels: Map<string, string>, language: string): Option[] =>
  [...labels].map(([id, label]) => ({ id, label })).sort((a, b) => a.label.localeCompare(b.label, language));

/** The products that a customer's movements are about. */
export const productsOf = (rows: readonly DepositMovement[], language: string) =>
  inOrder(new Map(rows.map((row) => [row.product_id, row.product_name || '—'])), language);

export const shownDeposits = (rows: readonly DepositMovement[], product: string | null, notInBalance: boolean) =>
  rows.filter((row) => (product === null || row.product_id === product) && (notInBalance || row.in_balance !== false));

/** The places where a product has moved, by the keys that narrow its timeline. */
export function placesOf(rows: readonly ProductMovement[], language: string) {
  const labels = new Map<string, string>();
  for (const { is_deposit, customer_id, location_id, location_name } of rows) {
    const key = is_deposit && customer_id ? `cust:${customer_id}` : location_id && `loc:${location_id}`;
    if (key) labels.set(key, location_name || '—');
  }
  return inOrder(labels, language);
}
