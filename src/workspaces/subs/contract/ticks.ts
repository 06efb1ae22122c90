import { useState } from 'react';
import { numberOf } from '@/ui/numbers';
import type { ContractList, ListedContract } from '../contracts';

/** Which contracts are ticked, in that order, also those that the list no longer shows. Whoever has paid is left out. */
export function useTicks(list: ContractList | null) {
  const [ticks, setTicks] = useState({ of: list, ticked: [] as readonly ListedContract[] });
  let { ticked } = ticks;
  if (list !== ticks.of) {
    const paid = new Set(list?.items.filter((one) => !(numberOf(one.overdue_amount) > 0)).map(({ id }) => id));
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
