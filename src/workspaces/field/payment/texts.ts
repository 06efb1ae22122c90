import { textOf } from '@/i18n/i18n';

/** The name of a payment's state; a code that is not known stays as it is. */
export const paymentStatus = (status: string) => textOf(`mobile.pay.status_${status}`, { defaultValue: status });
export const paymentAction = (action: string) => textOf(`mobile.pay.h_${action}`, { defaultValue: action });
