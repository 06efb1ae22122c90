import { useState } from 'react';
import { numberOf } from '@/ui/numbers';
import type { ContractList, ListedContract } from '../contracts';

/** `late`: the question that it answers, when that is about late payers only. */
type List = ContractList & { late: string | null };

/** Who has paid by now: he stands there without a debt, or has left a list of late payers that is asked for again. */
function paidOf(before: List | null, now: List | null) {
  if (!now) return new Set<string>();
  const owing = new Set(now.items.filter((one) => numberOf(one.overdue_amount) > 0).map(({ id }) => id));
  const shown = before && now.late !== null && before.late === now.late ? [...before.items, ...now.items] : now.items;
  return new Set(shown.map(({ id }) => id).filter((id) => !owing.has(id)));
}

/** Which contracts are ticked, in that order, also those that another list doesn't show. Whoever has paid is left out. */
export function useTicks(list: List | null) {
  const [ticks, setTicks] = useState({ of: list, ticked: [] as readonly ListedContract[] });
  let { ticked } = ticks;
  if (list && list !== ticks.of) {
    const paid = paidOf(ticks.of, list);
    ticked = ticked.filter(({ id }) => !paid.has(id));
    setTicks({ of: list, ticked });
  }
  const isTicked = ({ id }: ListedContract) => ticked.some((one) => one.id === id);
  return {
    ticked,
    isTicked,
    toggle: (contract: ListedContract) =>
      setTicks((now) => ({
        ...now,
        ticked: now.ticked.some(({ id }) => id === contract.id)
          ? now.ticked.filter(({ id }) => id !== contract.id)
          : [...now.ticked, contract],
      })),
    clear: () => setTicks((now) => ({ ...now, ticked: [] })),
  };
}
