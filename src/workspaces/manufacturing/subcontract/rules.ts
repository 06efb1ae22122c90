import { numberOf } from '@/ui/numbers';
import type { Subcontract } from '../subcontracts';

type Progress = Pick<Subcontract, 'status' | 'received_qty'>;
/** How many of the four steps are done; -1 for an order that takes none. */
export function currentStep({ status, received_qty }: Progress): number {
  if (status === 'sent') return Number(received_qty) > 0 ? 2 : 1;
  return { draft: 0, received: 3, invoiced: 4, cancelled: -1 }[status] ?? -1;
}

const exact = (qty: number) => Number(qty.toFixed(3));
export const remainingOf = ({ qty, received_qty }: Pick<Subcontract, 'qty' | 'received_qty'>) =>
  exact(Math.max(0, Number(qty) - Number(received_qty)));
/** How much of the company's materials is still with the subcontractor. */
export const atVendor = ({ lines }: Pick<Subcontract, 'lines'>) =>
  exact(lines.reduce((all, line) => all + numberOf(line.at_vendor), 0));
