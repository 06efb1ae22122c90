import { keysOf, newKey } from '@/core/mergeRows';
import { dotted, isBadMoney, isBadNumber, isPlain, numberOf } from '@/ui/numbers';
import type { Cycle, PricePlan } from './meta';
import type { CrmDeal, DealLine } from './records';

// What a deal sells, while it is being entered. The sums here are a preview: a deal has those of the server.

/** Whether the discount of a deal can't be read. None is 0. */
export const badPct = (text: string) => !isPlain(text.trim() || '0', 100);

export type EditedLine = DealLine & { key?: string };

export const lineFromPlan = ({ id, name, kind, cycle, unit, price }: PricePlan): EditedLine => ({
  key: newKey(),
  ...{ plan_id: id, name, kind, cycle, qty: '1', unit },
  ...{ unit_price: String(price), discount_pct: '0' },
});
export const blankLine = (): EditedLine => ({
  key: newKey(),
  ...{ plan_id: null, name: '', kind: 'service', cycle: 'once', qty: '1', unit: null },
  ...{ unit_price: '0', discount_pct: '0' },
});
/** The stored lines as they are edited. */
export const editable = (lines: CrmDeal['lines']): EditedLine[] => {
  const keys = keysOf(lines, ({ plan_id, name }) => plan_id ?? name);
  return lines.map(({ plan_id, name, kind, cycle, qty, unit, unit_price, discount_pct }, i) => ({
    key: keys[i],
    ...{ plan_id: plan_id ?? null, name, kind, cycle, qty: String(Number(qty)), unit: unit ?? null },
    ...{ unit_price: String(unit_price), discount_pct: String(Number(discount_pct)) },
  }));
};

export const badQty = (text: string) => !isPlain(text) || isBadNumber(text) || !(numberOf(text) > 0);
export const badPrice = (text: string) => !isPlain(text) || isBadMoney(text);
export const badLineDiscount = (text: string) => !isPlain(text, 100);
export const linesInvalid = (lines: readonly DealLine[]) =>
  lines.some(
    ({ name, qty, unit_price, discount_pct }) =>
      !name.trim() || badQty(qty) || badPrice(unit_price) || badLineDiscount(discount_pct),
  );
/** As the server takes them. */
export const cleanLines = <L extends DealLine>(lines: readonly L[]): L[] =>
  lines.map((line) => ({
    ...line,
    name: line.name.trim(),
    qty: dotted(line.qty),
    unit: line.unit?.trim() || null,
    unit_price: dotted(line.unit_price),
    discount_pct: dotted(line.discount_pct),
  }));

export const asSent = ({ key: _, ...line }: EditedLine): DealLine => cleanLines([line])[0];

const MONTHS: Partial<Record<Cycle, number>> = { quarter: 3, year: 12 };
const less = (percent: string) => 1 - numberOf(percent) / 100;
/** What the lines bring in a month, once, and in the first year. `discount`: of the whole deal, in percent. */
export function dealPreview(lines: readonly DealLine[], discount: string) {
  const amt = ({ qty, unit_price, discount_pct }: DealLine) =>
    numberOf(qty) * numberOf(unit_price) * less(discount_pct) * less(discount);
  let [mrr, once] = [0, 0];
  for (const line of lines) {
    if (line.cycle === 'once') once += amt(line);
    else mrr += amt(line) / (MONTHS[line.cycle] ?? 1);
  }
  return { mrr, once, fy: 12 * mrr + once, amt };
}
