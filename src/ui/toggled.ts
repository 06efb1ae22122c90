// What is ticked, once something is ticked or unticked. Of a list the order stays, and what is new stands at its end.

export const toggled = <T>(all: readonly T[], one: T): T[] =>
  all.includes(one) ? all.filter((other) => other !== one) : [...all, one];

export function toggledSet<T>(all: Iterable<T>, one: T): Set<T> {
  const next = new Set(all);
  if (!next.delete(one)) next.add(one);
  return next;
}
