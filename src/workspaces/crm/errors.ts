import { ApiError } from '@/core/api';
import { errorIn } from '@/ui/errors';

const refused = errorIn('crm.errors');
const READS = [undefined, 'check', 'share']; // a load names no action
/** Why a call of the CRM has failed. */
export const crmErr = (
  e: unknown,
  action?: string,
  none = READS.includes(action) ? 'mobile.crm.load_error' : undefined,
) => refused(e, action, none);
export const errCode = (e: unknown) => (e instanceof ApiError ? e.code : undefined);
