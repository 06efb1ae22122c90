import type { Refused } from '@/core/outbox';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import type { Kinds, Told } from '@/ui/unsentJobs';
import type { CashAdjustment, ShiftCloseInput, ShiftOpenInput } from './shifts';
import type { SalePayload } from './submitSale';

type Op<T> = { ops: { payload: T }[] };

/** The reason that the server gives is a code, or a sentence of its own. */
const reasonOf = (refused: Refused) => {
  const told = typeof refused === 'string' ? refused : refused.code;
  return /^\w+$/.test(told) ? codeText('mobile.pos2.err.', told) : told;
};

/** The money of a refused sale lies in the drawer: the cashier has to know. */
function tellSale({ grand_total }: SalePayload, refused: Refused): Told {
  const sale = { name: textOf('mobile.home.activity_type.sale'), sum: grand_total };
  if (typeof refused === 'string' || refused.code !== 'sold_on_account') return { ...sale, reason: reasonOf(refused) };
  const { doc_no, customer_name } = refused;
  const known = [doc_no, customer_name].filter(Boolean).join(', ');
  return { ...sale, reason: textOf('mobile.pos2.sold_on_account', { sale: known }), isOver: true };
}

/** The queued writes of the till. */
export const TILL_WRITES: Kinds = {
  create_sale: tellSale,
  shift_open: ({ ops: [{ payload }] }: Op<ShiftOpenInput>, refused) => ({
    name: textOf('mobile.pos2.unsent.shift_open'),
    sum: payload.opening_float,
    reason: reasonOf(refused),
  }),
  shift_close: ({ ops: [{ payload }] }: Op<ShiftCloseInput>, refused) => ({
    name: textOf('mobile.pos2.unsent.shift_close'),
    sum: payload.closing_counted,
    reason: reasonOf(refused),
  }),
  cash_adjustment: ({ ops: [{ payload }] }: Op<CashAdjustment>, refused) => ({
    name: textOf(`mobile.pos2.cash.${payload.direction}`),
    sum: payload.amount,
    reason: reasonOf(refused),
  }),
};
