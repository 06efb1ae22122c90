import type { Amount } from '@/core/amount';
import { errorText, ownText } from '@/ui/errors';
import { money } from '@/ui/format';

/** Why an order was not moved on, in the words of the delivery office, or is not in the books as the courier has done it. */
export const courierErr = (e: unknown) =>
  errorText(e, {
    keys: (code) => [`mobile.courier.err_${code}`, `mobile.deliv2.dl.err_${code}`],
    values: ({ taken, due }) => ({ taken: money(taken as Amount), due: money(due as Amount) }),
    none: ownText,
  });
