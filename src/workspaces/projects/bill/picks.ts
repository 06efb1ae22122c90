import { createStore } from 'zustand';
import { sumMoney } from '@/ui/numbers';
import type { InvoiceInput, PrjBilling } from '../billing';

export type Billable = NonNullable<PrjBilling['billable']>;
export type BillGroup = keyof Billable;

/** What was ticked and unticked by hand, in this order. The rest follows what can be billed, however often that is read. */
type Ticks = ReadonlyMap<string, boolean>;

/** A page has its own, so that a tick draws its row and the total anew, and not thousands of rows. */
export const makePicks = () => createStore<{ ticks: Ticks }>(() => ({ ticks: new Map() }));
export type PickStore = ReturnType<typeof makePicks>;

const keyOf = (group: BillGroup, id: string) => `${group} ${id}`;
/** Hours are billed unless somebody unticks them. */
export const isPicked = (ticks: Ticks, group: BillGroup, id: string): boolean =>
  ticks.get(keyOf(group, id)) ?? group === 'hours';

export const togglePick = (store: PickStore, group: BillGroup, id: string) =>
  store.setState(({ ticks }) => {
    const next = new Map(ticks);
    next.delete(keyOf(group, id));
    return { ticks: next.set(keyOf(group, id), !isPicked(ticks, group, id)) };
  });

type Picked = { id: string; net: PrjBilling['invoiced_net'] };
export type PickedRows = Record<BillGroup, Picked[]>;
const GROUPS = ['milestones', 'changes', 'hours'] as const;

const each = (of: (group: BillGroup) => Picked[]): PickedRows => ({
  milestones: of('milestones'),
  changes: of('changes'),
  hours: of('hours'),
});
const open = (billable: PrjBilling['billable'], group: BillGroup) =>
  group === 'milestones' ? (billable?.milestones ?? []).filter(({ due }) => due) : (billable?.[group] ?? []);
const brief = ({ id, net }: Picked): Picked => ({ id, net });

/** What is ticked and can be billed: in the server's order, what was ticked by hand behind it. */
export function pickedRows(billable: PrjBilling['billable'], ticks: Ticks): PickedRows {
  const places = new Map([...ticks.keys()].map((key, place) => [key, place]));
  return each((group) => {
    const place = ({ id }: Picked) => places.get(keyOf(group, id)) ?? -1;
    return open(billable, group)
      .filter(({ id }) => isPicked(ticks, group, id))
      .map(brief)
      .sort((a, b) => place(a) - place(b));
  });
}
export const totalOf = (rows: PickedRows): number =>
  sumMoney(GROUPS.flatMap((group) => rows[group].map(({ net }) => net)));

const idsOf = (rows: Picked[]) => rows.map(({ id }) => id);
export const invoiceOf = ({ milestones, changes, hours }: PickedRows): InvoiceInput => ({
  milestone_ids: idsOf(milestones),
  change_ids: idsOf(changes),
  entry_ids: idsOf(hours),
});

/** The same rows as they can be billed now. */
export const asOpenNow = (rows: PickedRows, billable: PrjBilling['billable']): PickedRows =>
  each((group) => {
    const now = new Map(open(billable, group).map((row) => [row.id, row]));
    return rows[group].flatMap(({ id }) => now.get(id) ?? []).map(brief);
  });

/** What is left to bill after an invoice. */
export function withoutBilled(billing: PrjBilling, { milestones, changes, hours }: PickedRows): PrjBilling {
  const left = <R extends { id: string }>(rows: R[] | undefined, gone: Picked[]) => {
    const ids = new Set(idsOf(gone));
    return (rows ?? []).filter(({ id }) => !ids.has(id));
  };
  const { billable } = billing;
  return {
    ...billing,
    billable: {
      milestones: left(billable?.milestones, milestones),
      changes: left(billable?.changes, changes),
      hours: left(billable?.hours, hours),
    },
  };
}
