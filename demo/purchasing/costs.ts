import { rateOn } from '../finance/rates';
import { day, dec, type Row, round2, sum } from '../kit';

const VAT = 1.18;
const RATES: Record<string, number> = { AZN: 1, USD: 1.7, EUR: 1.84, TRY: 0.04, RUB: 0.018, GBP: 2.15, CNY: 0.24 };
export const rateOf = (currency: string | null | undefined) => RATES[currency ?? 'AZN'];
export const isForeign = (currency: string | null | undefined) => !!currency && currency !== 'AZN';

/** An extra cost as it is sent: its amount and VAT, in manats, and to whom it is owed. */
export type Extra = { payee_id: string; kind: string; amount: number; vat: number; label: string | null };

/** `on`: the day whose rates count. */
export const extrasOf = (tables: Record<string, Row[]>, costs: readonly Row[], supplier: string, on = day()): Extra[] =>
  costs.map(({ payee_id, kind, amount, vat_amount, currency_code, label = null }) => {
    const rate = isForeign(currency_code) ? Number(rateOn(tables, currency_code, on).rate) : 1;
    const inManats = (n: unknown) => round2(Number(n ?? 0) * rate);
    return { payee_id: payee_id ?? supplier, kind, amount: inManats(amount), vat: inManats(vat_amount), label };
  });

/** Shares an amount out by weights, to the qəpik; the last line takes the rest. */
export function spread(amount: number, weights: readonly number[]): number[] {
  const all = sum(weights, (one) => one);
  const shares = weights.map((one) => round2(all > 0 ? (amount * one) / all : amount / weights.length));
  const last = shares.length - 1;
  if (last >= 0) shares[last] = round2(shares[last] + amount - sum(shares, (one) => one));
  return shares;
}

export const netOf = (price: number) => price / VAT;

/** By what the costs are shared out. */
export function weightsOf(method: string, lines: readonly { qty: number; value: number; weight: number }[]) {
  return lines.map(({ qty, value, weight }) =>
    method === 'quantity' ? qty : method === 'weight' ? weight * qty : method === 'equal' ? 1 : value,
  );
}

/** Who will be owed what: the supplier for the goods and his own costs, everybody else for theirs; all with VAT. */
export function debtsOf(supplier: string, goods: number, extras: readonly Extra[]) {
  const debts = new Map<string, number>(goods > 0 ? [[supplier, goods]] : []);
  for (const { payee_id, amount, vat } of extras) {
    debts.set(payee_id, round2((debts.get(payee_id) ?? 0) + amount + vat));
  }
  return [...debts].map(([payee_id, amount]) => ({ payee_id, amount: dec(amount) }));
}
