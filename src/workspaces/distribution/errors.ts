import { errorText } from '@/ui/errors';

/** Why a call about goods in the customers' shops failed. */
export const distError = (e: unknown) =>
  errorText(e, { keys: (code) => [`dist.errors.${code}`], none: 'mobile.mgmt.save_failed' });
