import type { ProductionOrder } from '../productionOrders';

type Dates = Pick<ProductionOrder, 'planned_start' | 'due_date'>;
const at = (instant: string | null) => (instant ? Date.parse(instant) : null);

/** Which dates were typed anew; an emptied one is null. */
export const changedDates = (order: Dates, start: string, due: string): Partial<Dates> => ({
  ...(at(start) !== at(order.planned_start) && { planned_start: start || null }),
  ...(due !== (order.due_date ?? '') && { due_date: due || null }),
});

/** Whether the work is planned to end after the day on which it is due, by the phone's clock. */
export const endsLate = ({ due_date, planned_end }: Pick<ProductionOrder, 'due_date' | 'planned_end'>) =>
  !!due_date && !!planned_end && Date.parse(planned_end) > Date.parse(`${due_date}T23:59:59`);

/** Which warehouses can still be changed: nothing has been taken from the one, or brought into the other. */
export const movable = ({ materials, receipts }: Pick<ProductionOrder, 'materials' | 'receipts'>) => ({
  source: !materials.some((line) => Number(line.issued_qty) > 0 || Number(line.reserved_qty) > 0),
  goods: receipts.length === 0,
});
