import { errorText, notDone } from '@/ui/errors';
import { fmtMonth } from './texts';

/** Why a call of these screens has failed. A load names no action. */
export const faErr = (e: unknown, action?: string) =>
  errorText(e, {
    keys: (code) => [`mobile.fa3.err.${code}`],
    values: ({ expected }) => ({ expected: fmtMonth(typeof expected === 'string' ? expected : '') }),
    none: notDone(action),
  });
