import { errorIn } from '@/ui/errors';

export const finErr = errorIn('mobile.fin2.err');
export const partyErr = errorIn('mobile.fin2.cp.err', 'mobile.fin2.err');
/** For what becomes of a customer's payment, also of one that is split over branches. */
export const paymentErr = errorIn('mobile.cust3.br.err', 'mobile.fin2.err');
