import type { WorkOrderRow } from './workOrders';

export type PlannedJob = {
  order: WorkOrderRow;
  /** Its technician has another job on that day. */
  clashes: boolean;
};

const DONE: readonly string[] = ['closed', 'cancelled', 'invoiced'];

/** The jobs that are still to be done or billed, by their planned days, the earliest first. */
export function plannedDays(orders: readonly WorkOrderRow[]): { day: string; jobs: PlannedJob[] }[] {
  const days = new Map<string, WorkOrderRow[]>();
  for (const order of orders) {
    const day = order.planned_date?.slice(0, 10);
    if (!day || DONE.includes(order.status)) continue;
    const others = days.get(day);
    if (others) others.push(order);
    else days.set(day, [order]);
  }
  return [...days]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([day, rows]) => {
      const count = new Map<string | null, number>();
      for (const { technician_id: who } of rows) count.set(who, (count.get(who) ?? 0) + 1);
      const clashes = ({ technician_id: who }: WorkOrderRow) => !!who && (count.get(who) ?? 0) > 1;
      return { day, jobs: rows.map((order) => ({ order, clashes: clashes(order) })) };
    });
}
