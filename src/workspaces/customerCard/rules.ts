import { type Claims, hasPerm, isExpeditor } from '@/core/session';
import { textOf } from '@/i18n/i18n';
import { isoDay, readInstant } from '@/ui/days';
import { qty, uom } from '@/ui/format';
import { numberOf, type Typed } from '@/ui/numbers';
import type { CustomerCardSummary, DepositLine } from '@/workspaces/customers/summary';
import type { DepositRow } from '@/workspaces/distribution/settlements';
import type { InboxItem } from '@/workspaces/field/inbox';
import { canReturnByItem } from '@/workspaces/field/returnRight';
import type { PosSettings } from '@/workspaces/pos/till';

/** A number as the server sends it; what is missing or unreadable counts as nothing. */
export const n = (value: Typed) => numberOf(value);

/** A quantity in its unit, or in units of any kind. */
export const qtyText = (amount: Typed, unit?: string | null) =>
  unit ? `${qty(n(amount))} ${uom(unit)}` : textOf('mobile.dist.units', { count: n(amount), qty: qty(n(amount)) });

// ---------------------------------------------------------------- what the user may do

export function rightsOf(claims: Claims | null, moduleRoutes: readonly string[] | null, settings: PosSettings | null) {
  const may = (...codes: string[]) => hasPerm(claims, ...codes);
  const edit = may('customers.write');
  const order = may('sales_orders.write');
  return {
    edit,
    order,
    pay: may('ar.write'),
    locate: edit || isExpeditor(claims),
    sellFromVan: order && may('field.use') && (moduleRoutes ?? []).includes('/field'),
    seeOrders: may('sales_orders.read', 'sales_orders.write'),
    seeSales: may('sales.read', 'sales_orders.read'),
    seePayments: may('ar.read', 'ar.write'),
    returnByItem: canReturnByItem(claims, settings),
    manageStock: may('consignment.manage'),
    settle: may('consignment.settle'),
    deliver: may('consignment.manage', 'consignment.settle'),
  };
}
export type Rights = ReturnType<typeof rightsOf>;

/** The screen on which a return begins; null for a user who takes nothing back. */
export function returnScreen(rights: Rights, hasDeposit: boolean): '/field/return-kind' | '/field/return' | null {
  if (rights.returnByItem || (rights.manageStock && hasDeposit)) return '/field/return-kind';
  return rights.pay ? '/field/return' : null;
}

export const TABS = ['deposit', 'sales', 'payments', 'history', 'archive'] as const;
export type Tab = (typeof TABS)[number];

export function tabsOf(rights: Rights, hasDeposit: boolean, hasArchive: boolean): Tab[] {
  const shown: Record<Tab, boolean> = {
    deposit: hasDeposit,
    sales: rights.seeSales,
    payments: rights.seePayments,
    history: true,
    archive: hasArchive,
  };
  return TABS.filter((tab) => shown[tab]);
}

// ---------------------------------------------------------------- debts and the month

/** The debts still to be paid, the oldest first. */
export const openDebts = ({ debt }: CustomerCardSummary) =>
  debt.filter((row) => n(row.outstanding) > 0).sort((a, b) => readInstant(a.created_at) - readInstant(b.created_at));

export const ageBucket = (days: number) => (days <= 30 ? '0–30' : days <= 60 ? '31–60' : '60+');

/** The month of a day, or of an instant on the phone's clock. */
const monthOf = (at: string) => (at.length > 10 ? isoDay(new Date(readInstant(at))) : at).slice(0, 7);

/** What was sold and collected in the calendar month. */
export function thisMonth({ sales, collections }: CustomerCardSummary, now = new Date()) {
  const month = isoDay(now).slice(0, 7);
  const sold = sales.filter((sale) => monthOf(sale.date) === month);
  const taken = collections.filter((one) => monthOf(one.created_at) === month);
  return {
    salesCount: sold.length,
    sales: sold.reduce((sum, sale) => sum + n(sale.total), 0),
    collections: taken.reduce((sum, one) => sum + n(one.amount), 0),
  };
}

/** The customer's requests that wait for the office. One of a store count may name him only by his name. */
export const waitingOf = (items: readonly InboxItem[] | null, id: string, name: string) =>
  (items ?? []).filter(
    (item) =>
      item.status === 'pending' &&
      (item.customer_id === id || (item.kind === 'settlement' && name !== '' && item.customer_name === name)),
  );

// ---------------------------------------------------------------- goods on deposit

export const storeNames = (stores: readonly DepositRow[] | null, { deposit }: CustomerCardSummary) => [
  ...new Set([...(stores ?? []), ...deposit].map((row) => row.store_name).filter(Boolean)),
];

/** The unit of all that is left, when there is only one. */
export function commonUnit(lines: readonly DepositLine[] | null): string | null {
  const units = new Set((lines ?? []).filter((line) => n(line.remaining) > 0).map((line) => line.unit));
  return (units.size === 1 && [...units][0]) || null;
}

export type DepositProduct = {
  id: string;
  name: string;
  code?: string | null;
  unit?: string | null;
  price: string | number;
  docs: DepositLine[];
  placed: number;
  sold: number;
  returned: number;
  left: number;
  value: number;
};

/** The lines of each product together; what most is left of comes first. */
export function depositProducts(lines: readonly DepositLine[]): DepositProduct[] {
  const groups = new Map<string, DepositLine[]>();
  for (const line of lines) groups.set(line.product_id, [...(groups.get(line.product_id) ?? []), line]);
  return [...groups]
    .map(([id, docs]) => {
      const [{ product_name, code, unit, unit_price: price }] = docs;
      const sum = (of: (line: DepositLine) => number) => docs.reduce((total, line) => total + of(line), 0);
      return {
        id,
        name: product_name || '—',
        code,
        unit,
        price,
        docs,
        placed: sum((line) => n(line.placed)),
        sold: sum((line) => n(line.sold)),
        returned: sum((line) => n(line.returned) + n(line.written_off)),
        left: sum((line) => n(line.remaining)),
        value: sum((line) => n(line.value)),
      };
    })
    .sort((a, b) => b.left - a.left);
}

/** The store that was counted last. */
export const lastCount = (stores: readonly DepositRow[] | null) =>
  (stores ?? []).reduce<DepositRow | null>(
    (last, store) => ((store.last_count_date ?? '') > (last?.last_count_date ?? '') ? store : last),
    null,
  );
