import { amountOf, isBadAmount, numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import { PAY_METHODS, type PayMethod } from '@/workspaces/customers/receivables';
import type { CustomerCardSummary } from '@/workspaces/customers/summary';
import type { PaymentRow } from '../payments';

export type Payer = {
  name: string;
  debt: number;
  /** What the agents have taken and the office has not approved. */
  pending: number;
  /** Unpaid documents, the oldest first. */
  documents: { id: string; doc_no?: string | null; created_at: string; outstanding: number }[];
  /** The company's goods in the customer's shops; null when nobody knows. */
  deposit: number | null;
};

const OLDEST = 4;

export const payerOf = ({ customer, totals, debt }: CustomerCardSummary): Payer => ({
  name: customer.name || customer.phone || '',
  debt: numberOf(totals.debt),
  pending: numberOf(totals.payments_pending_approval),
  documents: [...debt]
    .sort((a, b) => (a.created_at < b.created_at ? -1 : a.created_at > b.created_at ? 1 : 0))
    .slice(0, OLDEST)
    .map((one) => ({ ...one, outstanding: numberOf(one.outstanding) })),
  deposit: numberOf(totals.deposit_value),
});

/** The amount that is signed for, shown and sent. What is no number counts as nothing. */
export const paidOf = (text: string): number => amountOf(text, isBadAmount);

/** A method that can be chosen. */
export const payMethod = (method: string | undefined): PayMethod => PAY_METHODS.find((one) => one === method) ?? 'cash';

export type AmountChoice = 'full' | 'half' | 'other';

/** What the choice puts into the amount field; null leaves it to the agent. */
export function amountFor(choice: AmountChoice, debt: number): string | null {
  if (choice === 'other') return null;
  return roundMoney(choice === 'full' ? debt : roundMoney(debt) / 2).toFixed(2);
}

/** What the customer owes after a payment has been changed. One that waits for approval is not in the debt yet. */
export const debtAfterEdit = (debt: number, row: PaymentRow, paid: number): number =>
  sumMoney([debt, row.status === 'pending' ? 0 : row.amount, -paid]);
