import type { BalanceNode } from '@/core/company/moneyPlaces';
import { businessToday } from '@/ui/days';
import { isForeign } from '@/ui/format';
import { amountOf, numberOf, roundMoney } from '@/ui/numbers';
import type { PODebt, POLanded, POPayee, POPaymentPayload } from '../orders';

export const METHODS = ['cash', 'bank', 'card', 'other'] as const;
export type Method = (typeof METHODS)[number];

const isOpen = ({ left }: { left: PODebt['left'] }) => numberOf(left) > 0;
export const owedPayees = ({ payees }: POLanded): POPayee[] => payees.filter(isOpen);
/** An amount as it is put into a field. */
const typed = (left: PODebt['left']) => numberOf(left).toFixed(2);

/** Whom to pay how much: the debt that the route names, else the first payee who is owed something. */
export function startOf(landed: POLanded, payable: string | null) {
  const owed = owedPayees(landed);
  const payee = owed.find((one) => payable && one.payable_ids.includes(payable)) ?? owed[0];
  const debt = landed.debts.find((one) => one.payable_id === payable && one.payee_id === payee?.payee_id);
  return { payee: payee?.payee_id ?? '', amount: payee ? typed((debt ?? payee).left) : '' };
}
export const wholeDebt = (payee: POPayee) => typed(payee.left);

/** What a payment to the chosen payee is about. */
export function targetOf(landed: POLanded, payee: string, payable: string | null) {
  const chosen = owedPayees(landed).find((one) => one.payee_id === payee) ?? null;
  const open = landed.debts.filter((debt) => debt.payee_id === payee && isOpen(debt));
  const named = open.find((debt) => debt.payable_id === payable) ?? null;
  const debt = named ?? (open.length === 1 ? open[0] : null);
  return {
    chosen,
    /** The debt that the route names, and no other. */
    payable_id: named?.payable_id ?? null,
    foreign: open.some((one) => isForeign(one.currency_code)),
    most: roundMoney(numberOf((debt ?? chosen)?.left)),
  };
}

/** To the qəpik: a debt that comes with more decimals can be paid as it is shown. */
export const isTooMuch = (amount: string, most: number) => amountOf(amount) > most;
export const isPayable = (amount: string, most: number) => amountOf(amount) > 0 && !isTooMuch(amount, most);

type Place = Pick<BalanceNode, 'id' | 'kind'>;
/** Another kind of place asks for another way to pay; card and other stay. */
export const methodFor = (node: Place, method: Method): Method => {
  if (node.kind === 'bank') return method === 'cash' ? 'bank' : method;
  return method === 'bank' ? 'cash' : method;
};

type Form = { payee: string; amount: string; node: Place | null; method: Method; reference: string; date: string };
export const bodyOf = (form: Form, payable_id: string | null): POPaymentPayload => ({
  payee_id: form.payee,
  payable_id,
  amount: amountOf(form.amount),
  method: form.method,
  account: (form.node ? form.node.kind === 'bank' : form.method !== 'cash') ? 'bank' : 'cash',
  cash_location_id: form.node?.id ?? null,
  reference: form.reference.trim() || null,
  payment_date: form.date && form.date < businessToday() ? `${form.date}T12:00:00+04:00` : null,
});
