import { createStore } from 'zustand';
import { isBadCost, numberOf, roundMoney } from '@/ui/numbers';
import type { CostDoc, CostDocLine } from '../costing';
import { costNumber } from '../format';

/** What a new price changes in the value of the goods; what is below zero in stock has none. */
export const lineDiff = ({ qty, old_cost }: Pick<CostDocLine, 'qty' | 'old_cost'>, newCost: number): number =>
  Math.max(costNumber(qty), 0) * (newCost - costNumber(old_cost));

export type Prices = ReturnType<typeof makePrices>;

/** The prices being typed into a cost document. Each line reads its own: a keystroke draws no other one. */
export function makePrices() {
  const texts = new Map<string, string>();
  const typed = new Set<string>();
  let lines = new Map<string, CostDocLine>();
  let sum = 0;
  const store = createStore(() => ({ total: 0 }));

  const textOf = (product: string) => texts.get(product) ?? '';
  const diffOf = (line: CostDocLine) => lineDiff(line, numberOf(textOf(line.product_id)));
  const tell = () => store.setState({ total: roundMoney(sum) });

  return {
    store,
    textOf,
    /** Whether something was typed that the document hasn't got yet. */
    isTyped: () => [...typed].some((product) => textOf(product) !== String(costNumber(lines.get(product)?.new_cost))),
    /** Takes the prices of the document over; with `keep`, what was typed since the last time stays. */
    fill(doc: CostDoc, keep = false) {
      const kept = new Map(keep ? [...typed].map((product) => [product, textOf(product)]) : []);
      lines = new Map(doc.lines.map((line) => [line.product_id, line]));
      texts.clear();
      typed.clear();
      for (const [product, line] of lines) {
        const text = kept.get(product);
        if (text !== undefined) typed.add(product);
        texts.set(product, text ?? String(costNumber(line.new_cost)));
      }
      sum = [...lines.values()].reduce((all, line) => all + diffOf(line), 0);
      tell();
    },
    type(product: string, text: string) {
      const line = lines.get(product);
      if (!line) return;
      const before = diffOf(line);
      texts.set(product, text);
      typed.add(product);
      sum += diffOf(line) - before;
      tell();
    },
    /** The first product whose price nobody can read. */
    unreadable: (): CostDocLine | undefined => [...lines.values()].find((line) => isBadCost(textOf(line.product_id))),
    /** What is in stock and has no price yet. */
    missing: (): CostDocLine[] =>
      [...lines.values()].filter((line) => costNumber(line.qty) > 0 && numberOf(textOf(line.product_id)) === 0),
    linesBody: () => ({
      lines: [...texts].map(([product_id, text]) => ({ product_id, new_cost: text.trim().replace(',', '.') || '0' })),
    }),
  };
}
