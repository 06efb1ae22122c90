import { errorIn } from '@/ui/errors';

/** Why a call has failed. */
export const subsErr = errorIn('mobile.subs4.errors', 'crm.errors');
