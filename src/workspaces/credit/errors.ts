import { textOf } from '@/i18n/i18n';
import { errorIn } from '@/ui/errors';

const inWords = errorIn('mobile.kredit4.err', 'mobile.sales2.cr.err');
/** Why a call failed. The codes have their texts with the sale panels, which met them first. */
export const creditErr = (
  e: unknown,
  action?: string,
  none = action ? 'mobile.kredit4.err.generic' : 'mobile.mgmt.load_failed',
) => inWords(e, action, none) || textOf(none);
