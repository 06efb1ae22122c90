import { errorIn } from '@/ui/errors';

const refused = errorIn('prj.errors');
const READS = [undefined, 'week', 'copy', 'share']; // a load names no action
/** Why a call of these screens has failed. */
export const projectErr = (e: unknown, action?: string) =>
  refused(e, action, READS.includes(action) ? 'mobile.crm.load_error' : undefined);
