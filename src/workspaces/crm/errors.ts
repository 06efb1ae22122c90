import { ApiError } from '@/core/api';
import { errorIn } from '@/ui/errors';

const refused = errorIn('crm.errors');
/** Why a call of the CRM has failed. */
export const crmErr = (e: unknown, action?: string) => refused(e, action, 'mobile.crm.load_error');
export const errCode = (e: unknown) => (e instanceof ApiError ? e.code : undefined);
