import { UnsureError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { errorIn } from '@/ui/errors';
import { moneyPlain } from '@/ui/format';

export const finErr = errorIn('mobile.fin2.err');
export const partyErr = errorIn('mobile.fin2.cp.err', 'mobile.fin2.err');
/** For what becomes of a customer's payment, also of one that is split over branches. */
export const paymentErr = errorIn('mobile.cust3.br.err', 'mobile.fin2.err');

/**
 * For a correction that puts another payment in place of one. Is an earlier one booked whose answer was lost, that one's sum is
 * told: the payment is cancelled by now, so that pressing again would send nothing.
 */
export const correctionErr =
  (errorText: (e: unknown) => string) =>
  (e: unknown): string =>
    e instanceof UnsureError && e.reason === 'earlier'
      ? `${i18n.t('mobile.common.booked.there')}: ${moneyPlain(Object(Object(e.sent).body).amount)}`
      : errorText(e);
