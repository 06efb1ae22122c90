import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import type { BusinessBranch } from '@/workspaces/customers/records';
import type { BusinessPaymentLine } from '../businessPayments';
import { fifo, isBadShare, type Shares } from '../payment/split';

type Own = Pick<BusinessPaymentLine, 'amount' | 'applied'>;

/** How a branch stood before the payment; `own` is what a payment that is being corrected has given it. */
export function before(
  { debt_amount, advance_amount }: Pick<BusinessBranch, 'debt_amount' | 'advance_amount'>,
  own?: Own,
) {
  const applied = numberOf(own?.applied);
  const ahead = numberOf(own?.amount) - applied;
  return {
    debt: roundMoney(numberOf(debt_amount) + applied),
    advance: Math.max(0, roundMoney(numberOf(advance_amount) - ahead)),
  };
}

const written = (amount: number) => (amount > 0 ? amount.toFixed(2) : '');

/** Pays the branches' debts in the order of the card; what is over stays to be split. */
export const byDebts = (branches: readonly { id: string; debt: number }[], total: number): Shares => {
  const parts = fifo(
    branches.map(({ id, debt }) => ({ id, left: debt })),
    total,
  );
  return Object.fromEntries(branches.map(({ id }, i) => [id, written(parts[i])]));
};

/** Only branches that are on the card count. */
export function sharesOf(branches: readonly { id: string }[], typed: Shares, total: number) {
  const texts = branches.map(({ id }) => typed[id] ?? '');
  const shared = sumMoney(texts.map((text) => roundMoney(numberOf(text))));
  const splits = branches.flatMap(({ id }, i) => {
    const amount = written(roundMoney(numberOf(texts[i])));
    return amount ? [{ branch_customer_id: id, amount }] : [];
  });
  /** `left`: below 0 more is split than was paid. */
  return { shared, left: roundMoney(total - shared), bad: texts.some(isBadShare), splits };
}
