import { errorText, notDone } from '@/ui/errors';

const ERRORS = 'mobile.rest2.errors';
/** Why a call of these screens has failed. A load names no action. */
export const restErr = (e: unknown, action?: string) =>
  errorText(e, {
    keys: (code) => [`${ERRORS}.${code}`],
    status: { 403: `${ERRORS}.forbidden` },
    none: notDone(action),
  });
