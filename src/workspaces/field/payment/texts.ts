import { codeText } from '@/i18n/codeText';

/** The name of a payment's state; a code that is not known stays as it is. */
export const paymentStatus = (status: string) => codeText('mobile.pay.status_', status);
export const paymentAction = (action: string) => codeText('mobile.pay.h_', action);
