import type { ApiError } from '@/core/api';
import type { Refused } from '@/core/outbox';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { joined, money } from '@/ui/format';
import { type Kinds, refusalText, type Told } from '@/ui/toldJobs';
import { saleErrorText } from './checkout/texts';
import type { CashAdjustment, ShiftCloseInput, ShiftOpenInput } from './shifts';
import type { SalePayload } from './submitSale';

type Op<T> = { ops: { payload: T }[] };

/** The reason that the server gives is a code, or a sentence of its own. */
const reasonOf = (refused: Refused) => {
  const told = typeof refused === 'string' ? refused : refused.code;
  return /^\w+$/.test(told) ? codeText('mobile.pos2.err.', told) : told;
};

const whyNotSold = (e: unknown) => {
  const { title, lines } = saleErrorText(e as ApiError);
  return joined(title, ...lines);
};

/** The money of a refused sale lies in the drawer: the cashier has to know. */
function tellSale({ grand_total, tenders = [] }: SalePayload, refused: Refused): Told {
  const sale = {
    name: textOf('mobile.home.activity_type.sale'),
    sum: grand_total,
    more: tenders.map(({ type, amount }) => `${textOf(`mobile.pos2.pay_${type}`)}: ${money(amount)}`),
  };
  if (typeof refused === 'string') return { ...sale, reason: reasonOf(refused) };
  if (refused.code !== 'sold_on_account') return { ...sale, reason: refusalText(refused, whyNotSold) };
  const { doc_no, customer_name } = refused;
  const known = [doc_no, customer_name].filter(Boolean).join(', ');
  return { ...sale, reason: textOf('mobile.pos2.sold_on_account', { sale: known }), isOver: true };
}

/** Where the counted cash of a closing went. */
const places = (closing: ShiftCloseInput) =>
  Object.entries({
    keep: closing.closing_keep,
    to_safe: closing.closing_to_safe,
    to_bank: closing.closing_to_bank,
    owner: closing.closing_owner_withdrawal,
    other: closing.closing_other_out,
  }).map(([place, amount]) => amount > 0 && `${textOf(`mobile.pos2.alloc.${place}`)}: ${money(amount)}`);

/** The queued writes of the till. */
export const TILL_WRITES: Kinds = {
  create_sale: tellSale,
  shift_open: ({ ops: [{ payload }] }: Op<ShiftOpenInput>, refused) => ({
    name: textOf('mobile.pos2.unsent.shift_open'),
    sum: payload.opening_float,
    more: [codeText('mobile.pos2.open.source_', payload.opening_source), payload.opening_source_note],
    reason: reasonOf(refused),
  }),
  shift_close: ({ ops: [{ payload }] }: Op<ShiftCloseInput>, refused) => ({
    name: textOf('mobile.pos2.unsent.shift_close'),
    sum: payload.closing_counted,
    more: [...places(payload), payload.closing_other_out_note, payload.notes],
    reason: reasonOf(refused),
  }),
  cash_adjustment: ({ ops: [{ payload }] }: Op<CashAdjustment>, refused) => ({
    name: textOf(`mobile.pos2.cash.${payload.direction}`),
    sum: payload.amount,
    more: [codeText('mobile.pos2.cash_reason.', payload.reason), payload.reason_note],
    reason: reasonOf(refused),
  }),
};
