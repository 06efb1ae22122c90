import type { Company } from '../company';
import { dec, type Row, round2, sum } from '../kit';

// What the law takes of a salary, by the rule that is in force on a day.

export type Line = { kind: string; code: string; label: string; amount: number; formula: string | null };
export const lineOf = (
  kind: string,
  code: string,
  label: string,
  amount: number,
  formula: string | null = null,
): Line => ({
  ...{ kind, code, label, formula },
  amount: round2(amount),
});
export const total = (lines: readonly Line[], ...kinds: string[]) =>
  round2(
    sum(
      lines.filter((one) => kinds.includes(one.kind)),
      (one) => one.amount,
    ),
  );

export const ruleOn = ({ tables }: Company, date: string): Row | undefined =>
  tables.statutoryRules.find((one) => one.effective_from <= date && (!one.effective_to || one.effective_to >= date));

const n = (value: unknown) => Number(value ?? 0);
const percent = (rate: unknown) => `${round2(n(rate) * 100)}%`;
/** One rate up to a threshold, and another one above it. */
function banded(base: number, low: unknown, threshold: unknown, high: unknown): [amount: number, formula: string] {
  const [under, over] = threshold ? [Math.min(base, n(threshold)), Math.max(0, base - n(threshold))] : [base, 0];
  const formula = `${dec(under)} × ${percent(low)}${over > 0 ? ` + ${dec(over)} × ${percent(high)}` : ''}`;
  return [under * n(low) + over * n(high), formula];
}
function incomeTax(base: number, rates: Record<string, unknown>): [amount: number, formula: string] {
  const { floor, lowRate, bracket, highRate, highBase, topThreshold, topRate } = rates;
  if (base <= n(bracket) || highRate == null) {
    const taxed = Math.max(0, base - n(floor));
    return [taxed * n(lowRate), `(${dec(base)} − ${dec(n(floor))}) × ${percent(lowRate)}`];
  }
  const top = topThreshold == null ? Number.POSITIVE_INFINITY : n(topThreshold);
  const middle = Math.min(base, top) - n(bracket);
  const over = Math.max(0, base - top);
  const formula = `${dec(n(highBase))} + ${dec(middle)} × ${percent(highRate)}`;
  return [
    n(highBase) + middle * n(highRate) + over * n(topRate),
    formula + (over > 0 ? ` + ${dec(over)} × ${percent(topRate)}` : ''),
  ];
}

type Pay = {
  gross: number;
  /** What of it is free of tax, and what of contributions. */
  untaxed?: number;
  uninsured?: number;
  life?: number;
};
/** Taxes and contributions of a month's pay. */
export function statutoryLines(rule: Row, { gross, untaxed = 0, uninsured = 0, life = 0 }: Pay): Line[] {
  const { incomeTax: tax, spf, unemployment, medical, lifeInsuranceCapRate } = rule.rule_json;
  const insured = Math.max(0, gross - uninsured);
  const taxed = Math.max(0, gross - untaxed - Math.min(life, gross * n(lifeInsuranceCapRate)));
  const part = (who: 'employee' | 'employer') => {
    const kind = who === 'employee' ? 'DEDUCTION' : 'EMPLOYER';
    const lines: [code: string, label: string, found: [number, string]][] = [
      ['SPF', 'Social insurance', banded(insured, spf[who], spf[`${who}BandThreshold`], spf[`${who}HighRate`])],
      ['UNEMPLOYMENT', 'Unemployment insurance', banded(insured, unemployment[who], null, 0)],
      ['MEDICAL', 'Medical insurance', banded(insured, medical.lowRate, medical.threshold, medical.highRate)],
    ];
    return lines.map(([code, label, [amount, formula]]) =>
      lineOf(kind, `${code}_${who.toUpperCase()}`, label, amount, formula),
    );
  };
  const [amount, formula] = incomeTax(taxed, tax);
  return [lineOf('DEDUCTION', 'INCOME_TAX', 'Income tax', amount, formula), ...part('employee'), ...part('employer')];
}
