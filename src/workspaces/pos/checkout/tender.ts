import { BACK } from '@/ui/keypad';
import { amountOf, isBadAmount, numberOf } from '@/ui/numbers';
import type { CustomerRow } from '@/workspaces/customers/records';
import { round2 } from '../pricing';
import type { Tender } from '../submitSale';

export const MODES = ['cash', 'card', 'credit', 'partner', 'internal', 'split'] as const;
export type Mode = (typeof MODES)[number];

/** Half a qəpik: what sums of cents may miss each other by. */
export const HALF = 0.005;

export type Split = { cash: string; card: string; account: string };
export const emptySplit: Split = { cash: '', card: '', account: '' };

const filled = (amount: number) => (round2(amount) > 0 ? round2(amount).toFixed(2) : '');

/** The entries after one was typed: what is left goes to the next ones. */
export function onSplit(split: Split, field: keyof Split, text: string, due: number, hasCustomer: boolean): Split {
  if (field === 'cash') return { cash: text, card: filled(due - amountOf(text)), account: '' };
  if (field === 'account') return { ...split, account: text };
  return {
    ...split,
    card: text,
    account: hasCustomer ? filled(due - amountOf(split.cash) - amountOf(text)) : '',
  };
}

export function splitSums(split: Split, due: number) {
  const [cash, card, account] = [split.cash, split.card, split.account].map((text) => amountOf(text, isBadAmount));
  const paid = round2(cash + card + account);
  const over = card + account > due + HALF;
  const isBad = isBadAmount(split.cash, split.card, split.account); // a code, say: the rest covers the sale without it
  return {
    cash,
    card,
    account,
    paid,
    remaining: Math.max(0, round2(due - paid)),
    change: Math.max(0, round2(paid - due)),
    /** Card and account together are more than the sale: nobody pays out what was not handed over. */
    over,
    ready: paid + HALF >= due && !over && !isBad,
  };
}

// ---------------------------------------------------------------- the keypad

/** The typed amount after a key of the keypad. */
export function press(text: string, key: string): string {
  if (key === BACK) return text.slice(0, -1);
  if (key === '.') return text.includes('.') ? text : text === '' ? '0.' : `${text}.`;
  if (/\.\d\d$/.test(text)) return text;
  if (text === '0') return key;
  return text.replace('.', '').length >= 9 ? text : text + key;
}

const NOTES = [1, 5, 10, 50, 100, 200, 500, 1000, 2000, 5000];

/** The round amounts that customers are likely to hand over. */
export function suggestedTenders(due: number): number[] {
  const found: number[] = [];
  for (const note of NOTES) {
    const amount = Math.ceil(due / note - 1e-9) * note;
    if (amount > 0 && amount >= due - 1e-9 && !found.includes(amount)) found.push(amount);
  }
  return found.slice(0, 4);
}

// ---------------------------------------------------------------- what is sent

export type Payment = {
  due: number;
  received: number;
  split: Split;
  bankAccount: string | null;
  terminalRef: string;
  partner: { partner_id: string; term_months: number | null; cash_part: string; contract_no: string };
  internal: { down_payment: string; months: string; rate_pct: string; first_due: string };
};

export function buildTenders(mode: Mode, payment: Payment): { tenders: Tender[]; change: number } {
  const { due, received } = payment;
  const card = (amount: number): Tender => ({
    type: 'card',
    amount: round2(amount),
    cash_location_id: payment.bankAccount,
    ...(payment.terminalRef.trim() && { reference: payment.terminalRef.trim() }),
  });
  const cash = (amount: number): Tender[] => (round2(amount) > 0 ? [{ type: 'cash', amount: round2(amount) }] : []);
  const exact = (...tenders: Tender[]) => ({ tenders, change: 0 });

  if (mode === 'cash') return { tenders: [{ type: 'cash', amount: round2(due) }], change: Math.max(0, received - due) };
  if (mode === 'card') return exact(card(due));
  if (mode === 'credit') return exact({ type: 'credit', amount: round2(due) });
  if (mode === 'partner') {
    const { partner_id, term_months, cash_part, contract_no } = payment.partner;
    const contract = contract_no.trim();
    return exact(...cash(amountOf(cash_part)), {
      type: 'partner_credit',
      amount: round2(due - amountOf(cash_part)),
      partner_id,
      ...(term_months && { term_months }),
      ...(contract && { contract_no: contract, reference: contract }),
    });
  }
  if (mode === 'internal') {
    const { down_payment, months, rate_pct, first_due } = payment.internal;
    return exact(...cash(amountOf(down_payment)), {
      type: 'internal_credit',
      amount: round2(due - amountOf(down_payment)),
      months: numberOf(months),
      rate_pct: numberOf(rate_pct),
      ...(first_due && { first_due }),
    });
  }
  const split = splitSums(payment.split, due);
  return {
    tenders: [
      ...cash(Math.min(split.cash, due - split.card - split.account)),
      ...(split.card > 0 ? [card(split.card)] : []),
      ...(split.account > 0 ? [{ type: 'credit', amount: split.account } as const] : []),
    ],
    change: split.change,
  };
}

/** Someone will owe a part of this sale. */
export const isCredit = ({ type }: Tender) => type !== 'cash' && type !== 'card';

/** The part of the sale that earns points: what is paid today. */
export const paidToday = (mode: Mode, { due, split, partner, internal }: Payment): number =>
  ({
    cash: due,
    card: due,
    credit: 0,
    partner: amountOf(partner.cash_part),
    internal: amountOf(internal.down_payment),
    split: Math.max(0, due - amountOf(split.account)),
  })[mode];

export const nameOf = (customer: CustomerRow | null) => customer?.name || customer?.phone || null;
