import { useTranslation } from 'react-i18next';
import type { Refused } from '@/core/outbox';
import { detailOf, errorIn, errorText } from '@/ui/errors';
import { serverQty } from '@/ui/format';
import { refusalText } from '@/ui/toldJobs';

type Shortage = { name?: string | null; have?: number | string | null; need?: number | string | null };

/** Gives the text for a failed call of the sales office. */
export function useApiErrorText(): (e: unknown) => string {
  const { t } = useTranslation();
  return (e) => {
    const { code, items } = detailOf(e);
    const text = errorText(e, {
      keys: (c) => [`mobile.sales2.err.${c}`],
      none: 'mobile.sales2.err.network',
    });
    if (code !== 'insufficient_stock' || !Array.isArray(items)) return text;
    const lines = (items as Shortage[]).map(({ name, have, need }) =>
      t('mobile.sales2.err.stock_line', { name: name ?? '?', have: serverQty(have ?? 0), need: serverQty(need ?? 0) }),
    );
    return [text, ...lines].join('\n');
  };
}

/** Why the server has not taken a change of an order that waited on the phone. */
export const editRefusal = (refused: Refused) => refusalText(refused, errorIn('mobile.sales2.err'));
