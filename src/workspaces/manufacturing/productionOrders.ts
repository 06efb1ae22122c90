import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

/** An order to make goods, as the list has it. */
export type ProductionOrderRow = {
  id: string;
  po_no: string;
  product_id: string;
  product_name: string | null;
  status: string;
  priority: number;
  planned_qty: Amount;
  accepted_qty: Amount;
  uom: string;
  due_date: string | null;
  is_late: boolean;
};

const PATH = '/manufacturing/production-orders';
/** All there ever were, unless a status is given. */
export const fetchProductionOrders = (status?: string, signal?: AbortSignal) =>
  api<ProductionOrderRow[]>(PATH + query({ status }), { signal });
