import { errorIn } from '@/ui/errors';

/** Why a call of these screens has failed. A load names no action. */
export const svcErr = errorIn('mobile.svc2.err');
