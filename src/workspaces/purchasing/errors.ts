import { errorIn } from '@/ui/errors';

/** Why a purchasing call failed. */
export const purErr = errorIn('mobile.pur2.err', 'mobile.fin2.err');
