import { errorIn } from '@/ui/errors';

/** Why a step of closing a month has failed, or a lock. */
export const closeErr = errorIn('mobile.acc3.close.err');
