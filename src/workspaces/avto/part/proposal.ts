import { create } from 'zustand';
import type { Cell } from '@/core/csv';
import { UnsureError } from '@/core/sendOnce';
import { onOtherUser } from '@/core/stored';
import { i18n } from '@/i18n/i18n';
import { decimal } from '@/ui/format';
import { dotted, isBadQty, num, numberOf } from '@/ui/numbers';
import { createPurchaseOrders, type DraftOrder, type OrderLine, type ProposalRow } from '../parts';

/** By product what the buyer has typed, or null where he took the tick away. All others follow the proposal. */
export type Picks = Record<string, string | null>;

/** It outlasts each new proposal, until the orders are made. */
export const usePicks = create<Picks>()(() => ({}));
onOtherUser(() => usePicks.setState({}, true));
/** Of parts that are ordered by now. What is ticked beyond them stays. */
const forgetPicks = (ordered: readonly { product_id: string }[]) => {
  const ids = new Set(ordered.map(({ product_id }) => product_id));
  const left = Object.entries(usePicks.getState()).filter(([id]) => !ids.has(id));
  usePicks.setState(Object.fromEntries(left), true);
};

/** How much of a part is ticked for ordering, as typed; null when it is not ticked. */
export function pickOf({ product_id, supplier_id, proposal }: ProposalRow, picks: Picks): string | null {
  if (!supplier_id) return null;
  const own = picks[product_id];
  if (own !== undefined) return own;
  return numberOf(proposal) > 0 ? String(numberOf(proposal)) : null;
}

/** Ticks a part, or takes the tick away. */
export const toggled = (row: ProposalRow, picks: Picks): string | null =>
  pickOf(row, picks) === null ? String(Math.max(1, numberOf(row.proposal))) : null;

/** The lines to order. A ticked part without a readable quantity is none of them. */
export const linesOf = (rows: readonly ProposalRow[], picks: Picks): OrderLine[] =>
  rows.flatMap((row) => {
    const qty = pickOf(row, picks) ?? '';
    if (!row.supplier_id || isBadQty(qty) || !(num(qty) > 0)) return [];
    return { product_id: row.product_id, qty: dotted(qty), supplier_id: row.supplier_id, unit_cost: row.last_cost };
  });

/** What the buyer agrees to: the lines, and how much of each part a colleague has ordered already. */
export const orderTerms = (rows: readonly ProposalRow[], picks: Picks) =>
  rows.flatMap((row) => linesOf([row], picks).map((line) => [line, row.on_order]));

/** Makes the orders, and lets go of what was typed for them. */
export async function orderPicked(rows: readonly ProposalRow[]): Promise<DraftOrder[]> {
  try {
    const orders = await createPurchaseOrders(linesOf(rows, usePicks.getState()));
    forgetPicks(rows);
    return orders;
  } catch (e) {
    if (e instanceof UnsureError && e.reason === 'earlier') forgetPicks((e.sent as { lines: OrderLine[] }).lines);
    throw e;
  }
}

const COLUMNS = [
  ...['part', 'number', 'stock', 'reserved', 'min', 'max', 'on_order', 'proposal', 'supplier', 'last_cost'],
  'reason',
] as const;
const figure = (value: string | number | null) => (value === null ? '' : decimal(dotted(value)));

/** The proposal as a table, with the numbers as a spreadsheet of this language reads them. */
export const proposalTable = (rows: readonly ProposalRow[], picks: Picks): Cell[][] => [
  COLUMNS.map((column) => i18n.t(`partsA.${column}` as never)),
  ...rows.map((row) => [
    row.name,
    row.number ?? '',
    ...[row.stock, row.reserved, row.min_qty, row.max_qty, row.on_order].map(figure),
    figure(pickOf(row, picks) ?? row.proposal),
    row.supplier_name ?? '',
    figure(row.last_cost),
    i18n.t(`partsA.r_${row.reason}`),
  ]),
];
