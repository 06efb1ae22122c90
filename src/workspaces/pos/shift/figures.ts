import type { Amount } from '@/core/amount';
import { minus, money } from '@/ui/format';
import type { Shift } from '../shifts';

const isZero = (amount: Amount | null | undefined) => Number(amount ?? 0) === 0;

const row = <K extends string>(key: K, value: string, more: { strong?: boolean; sign?: number } = {}) => ({
  key,
  value,
  ...more,
});
/** A row only where there is an amount. */
const some = <K extends string>(key: K, amount: Amount | null | undefined, write = money) =>
  isZero(amount) ? [] : [row(key, write(amount))];

export const isOpen = ({ status }: Shift) => status === 'open';

/** What is shown of a shift's figures. The server has worked them out. */
export function shiftFigures(shift: Shift) {
  const { closing_counted: counted, variance } = shift;
  const expected = (isOpen(shift) ? null : shift.expected_cash) ?? shift.current_expected_cash;
  return {
    sales: [
      row('sales_count', String(shift.sales_count ?? 0)),
      row('cash_sales', money(shift.cash_tenders_total)),
      row('card_sales', money(shift.card_tenders_total)),
      ...some('credit_sales', shift.credit_tenders_total),
      ...some('partner_credit_sales', shift.partner_credit_tenders_total),
      ...some('internal_credit_sales', shift.internal_credit_tenders_total),
      ...some('other_sales', shift.other_tenders_total),
      ...some('returns', shift.returns_total, minus),
      ...some('discounts', shift.discounts_total),
    ],
    cash: [
      row('opening_float', money(shift.opening_float)),
      ...some('cash_in', shift.adjustments_in_total),
      ...some('cash_out', shift.adjustments_out_total, minus),
      ...some('customer_payments', shift.customer_payments_total),
      ...some('supplier_payments', shift.supplier_payments_total, minus),
      row('expected_cash', money(expected), { strong: true }),
      ...(counted == null ? [] : [row('counted_cash', money(counted), { strong: true })]),
      ...(variance == null
        ? []
        : [
            row('variance', (Number(variance) > 0 ? '+' : '') + money(variance), {
              strong: true,
              sign: Math.sign(Number(variance)),
            }),
          ]),
    ],
    allocation:
      isOpen(shift) || counted == null
        ? []
        : [
            row('keep', money(shift.closing_keep ?? counted)),
            ...some('to_safe', shift.closing_to_safe),
            ...some('to_bank', shift.closing_to_bank),
            ...some('owner_withdrawal', shift.closing_owner_withdrawal),
            ...some('other_out', shift.closing_other_out),
          ],
  };
}
