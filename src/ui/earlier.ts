import { UnsureError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { ask } from './dialog';

/**
 * For a form that makes a record: what it had sent before is booked and can't be changed any more. The user reads which one
 * it is and can open it; the form then says the same.
 */
export const leadsToEarlier = (open: (id: string) => void) => async (e: unknown) => {
  if (!(e instanceof UnsureError && e.reason === 'earlier')) throw e;
  const { id } = Object(e.found);
  if (id) {
    const question = { title: i18n.t('mobile.common.booked.there'), message: e.message };
    e.isRead = await ask({ ...question, yes: i18n.t('mobile.common.open') });
    if (e.isRead) open(String(id));
  }
  throw e;
};
