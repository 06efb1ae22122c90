import type { Amount } from '@/core/amount';
import { isBadAmount, numberOf, readDecimal } from '@/ui/numbers';
import type { ReceiptAllocation } from '@/workspaces/customers/accounts';

/** How an advance is spread over debts by the amounts typed for them, by the debts' ids. */
export function allocationOf(typed: Record<string, string>, available: Amount) {
  const allocations = Object.entries(typed).flatMap(([receivable_id, text]): ReceiptAllocation[] => {
    const amount = readDecimal(text);
    return amount > 0 ? [{ receivable_id, amount }] : [];
  });
  const total = allocations.reduce((sum, { amount }) => sum + amount, 0);
  const rest = numberOf(available) - total;
  const over = rest < -0.005;
  const remaining = over || rest >= 0.005 ? rest : 0; // sums of fractions miss by a hair
  return { allocations, remaining, over, ready: total > 0 && !over && !isBadAmount(...Object.values(typed)) };
}
