import { errorIn } from '@/ui/errors';

/** Why a purchasing call failed. */
export const purError = errorIn('mobile.pur2.err');
