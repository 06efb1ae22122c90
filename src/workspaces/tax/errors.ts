import { errorText } from '@/ui/errors';

/**
 * Why a call of the tax screens has failed. What an action has sent may be in force although no answer came; all of them can
 * be sent again, so that is what the text says. A load names no action.
 */
export const taxErr = (e: unknown, action?: string) =>
  errorText(e, {
    keys: (code) => [`mobile.tax4.err.${code}`, `mobile.acc3.tax4.err.${code}`],
    none: action ? 'mobile.tax4.no_answer' : 'mobile.mgmt.load_failed',
  });
