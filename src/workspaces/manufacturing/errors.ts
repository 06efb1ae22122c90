import { detailOf, errorText, notDone } from '@/ui/errors';

const ERRORS = 'mobile.mfg2.errors';
/** Why a call of these screens has failed. A load names no action. */
export const mfgErr = (e: unknown, action?: string) =>
  errorText(e, {
    keys: (code) => [
      ...(detailOf(e).product === undefined ? [] : [`${ERRORS}.${code}_item`]),
      `${ERRORS}.${code}`,
      `mobile.mfg2.floor_err.${code}`,
    ],
    values: (detail) => detail,
    status: { 403: `${ERRORS}.missing_permission` },
    none: notDone(action),
  });
