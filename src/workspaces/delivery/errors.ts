import { errorIn, errorText } from '@/ui/errors';

/** Why a call of the delivery office failed; with the name of an action, why that did. */
export const deliveryErr = errorIn('mobile.deliv2.dl.err_');
export const fileError = (e: unknown) => errorText(e, { none: 'mobile.sales2.file_failed' });
