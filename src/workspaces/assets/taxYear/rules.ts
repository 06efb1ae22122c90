import { dec, dotted, isBadMoney, isBadNumber, num, numberOf, sendDec } from '@/ui/numbers';
import type { TaxBook, TaxChoice, TaxGroup } from '../taxBook';

/** What a user decides about a group, as it is typed. */
export type Inputs = { rate: string; used: string; opening: string };

/** What has been decided so far; the rest is the server's own. */
export const inputsOf = (group: TaxGroup): Inputs => ({
  rate: group.rate_chosen ? dec(group.rate) : '',
  used: numberOf(group.carry_forward_used) === 0 ? '' : dec(group.carry_forward_used),
  opening: group.opening_source === 'manual' ? dec(group.opening) : '',
});

const isSame = (a: string, b: string) => dotted(a) === dotted(b) || num(a) === num(b);
/** Whether something typed is not what the book has. Once a colleague has closed the year, it counts no more. */
export const isUnsaved = (group: TaxGroup, typed: Partial<Inputs> = {}) => {
  const kept = inputsOf(group);
  return (
    !group.locked && (Object.keys(typed) as (keyof Inputs)[]).some((name) => !isSame(typed[name] ?? '', kept[name]))
  );
};
export const isBad = ({ rate, used, opening }: Inputs) => isBadNumber(rate) || isBadMoney(used, opening);

/** An opening that comes from the year before is not typed over. */
export const choiceOf = (group: TaxGroup, { rate, used, opening }: Inputs): TaxChoice => ({
  rate: sendDec(rate),
  carry_forward_used: sendDec(used),
  opening: group.opening_source === 'previous_year' ? null : sendDec(opening),
});

/** What is closed with a year. */
export const closedWith = ({ total, groups }: TaxBook) => [
  total,
  groups.map(({ group, rate, depreciation, carry_forward_out, closing }) => [
    ...[group, rate, depreciation, carry_forward_out, closing],
  ]),
];
