import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import { COUNT_RESULTS, type CountLine, type CountResult } from '../counts';

export const RESULT_TONE: Record<CountResult, Tone> = {
  other_location: 'orange',
  unknown: 'red',
  pending: 'grey',
  missing: 'red',
  found: 'green',
};

/** What stands in the box of a line. */
export const RESULT_MARK: Record<CountResult, IconName> = {
  other_location: 'checkbox-blank-circle-outline',
  unknown: 'help-circle-outline',
  pending: 'checkbox-blank-circle-outline',
  missing: 'close-circle-outline',
  found: 'check-circle',
};

/** Whether somebody can confirm a line by hand, or take that back. */
export const canTick = ({ expected, result }: CountLine) => expected && ['pending', 'found'].includes(result);

export type CountGroup = { group: CountResult; many: number };

/** The lines by what has been found out, what needs somebody first; each group under its name. */
export const groupedLines = (lines: readonly CountLine[]): (CountGroup | CountLine)[] =>
  COUNT_RESULTS.flatMap((group) => {
    const some = lines.filter(({ result }) => result === group);
    return some.length > 0 ? [{ group, many: some.length }, ...some] : [];
  });
