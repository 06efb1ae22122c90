import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import type { Sale, SaleLineRecord, SaleReturn } from '@/workspaces/pos/till';

const profitOf = ({ unit_price, unit_cost, qty, line_discount }: SaleLineRecord) =>
  (numberOf(unit_price) - numberOf(unit_cost)) * numberOf(qty) - numberOf(line_discount);

/** What a line has earned; without a cost, its whole price. */
export const lineProfit = (line: SaleLineRecord) => roundMoney(profitOf(line));

export const isCompleted = ({ status }: SaleReturn) => !status || status === 'completed';

/** What a sale has brought, and what is left of it after its completed returns. */
export function figuresOf({ lines, tenders, grand_total }: Sale, returns: readonly SaleReturn[]) {
  const completed = returns.filter(isCompleted);
  const gross = lines.map(profitOf);
  const lost = completed.flatMap((one) =>
    one.lines.map(({ sale_line_id, qty }) => {
      const line = lines.find(({ id }) => id === sale_line_id);
      const sold = numberOf(line?.qty);
      return line && sold > 0 ? -(profitOf(line) / sold) * numberOf(qty) : 0;
    }),
  );
  return {
    tendered: sumMoney(tenders.map(({ amount }) => amount)),
    profit: sumMoney(gross),
    net: sumMoney([grand_total, ...completed.map(({ refund_amount }) => -numberOf(refund_amount))]),
    netProfit: sumMoney([...gross, ...lost]),
  };
}
