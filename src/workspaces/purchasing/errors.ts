import { errorText } from '@/ui/errors';

/** Why a purchasing call failed; `fallback` says so when there was no answer. */
export const purError = (e: unknown, fallback = 'mobile.mgmt.save_failed') =>
  errorText(e, { keys: (code) => [`mobile.pur2.err.${code}`], none: fallback });
