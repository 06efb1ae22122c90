import { numberOf, sumMoney, sumQty } from '@/ui/numbers';
import type { SettlementDetail } from '../settlements';
import { paymentOf, type SettleForm, toForm } from './form';
import { type SettlementTotals, totalsOf } from './lines';

/** What the screen shows: from the entry while it can be changed, from the server's record after that. */
export function shownFigures(
  settlement: SettlementDetail,
  form: SettleForm,
  totals: SettlementTotals,
  editable: boolean,
) {
  const debt = numberOf(settlement.customer_debt);
  const credit_limit = settlement.credit_limit == null ? null : numberOf(settlement.credit_limit);
  if (editable) {
    const { paid, rest } = paymentOf(form, totals);
    const { billed, returned, refilled, refillValue, expectedQty: before, shelf, shelfValue } = totals;
    return { billed, paid, rest, returned, refilled, refillValue, before, shelf, shelfValue, debt, credit_limit };
  }
  const { lines } = settlement;
  const left = (line: (typeof lines)[number]) => numberOf(line.counted_qty ?? line.expected_qty);
  return {
    billed: numberOf(settlement.billed_total ?? settlement.sold_total),
    paid: numberOf(settlement.paid_effective),
    rest: numberOf(settlement.remaining),
    returned: sumQty(lines.map((line) => line.returned_qty)),
    refilled: sumQty(lines.map((line) => line.extra_qty)),
    refillValue: sumMoney(lines.map((line) => numberOf(line.extra_qty) * numberOf(line.unit_price))),
    before: sumQty(lines.map((line) => line.expected_qty)),
    shelf: sumQty(lines.map(left)),
    shelfValue: sumMoney(lines.map((line) => left(line) * numberOf(line.unit_price))),
    debt,
    credit_limit,
  };
}
export type Shown = ReturnType<typeof shownFigures>;

/** What the customer signs for with a count, as the server has it. */
export function signedFor(settlement: SettlementDetail) {
  const form = toForm(settlement);
  const totals = totalsOf(settlement, form.drafts, form.refills, 'sold');
  return { units: totals.sold, amount: totals.billed, ...paymentOf(form, totals) };
}
