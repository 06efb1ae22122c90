import { UnsureError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { ask } from './dialog';

/**
 * For a form that makes a record: what it had sent before is booked and can't be changed any more. The user reads which one
 * it is and can open it; the form then says the same.
 */
export const leadsToEarlier = (open: (id: string) => void) => async (e: unknown) => {
  const id = e instanceof UnsureError && e.reason === 'earlier' && Object(e.found).id;
  if (id) {
    const question = { title: i18n.t('mobile.common.booked.there'), message: (e as Error).message };
    if (await ask({ ...question, yes: i18n.t('mobile.common.open') })) open(String(id));
  }
  throw e;
};
