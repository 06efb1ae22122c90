import { errorIn } from '@/ui/errors';

const refused = errorIn('prj.errors');
/** Why a call of these screens has failed. */
export const projectErr = (e: unknown, action?: string) => refused(e, action, 'mobile.crm.load_error');
