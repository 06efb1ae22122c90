import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { keptSince, NoAnswerError } from '@/core/api';
import { useFeaturesStore } from '@/core/features';
import { UnsureError } from '@/core/sendOnce';
import { useAuthStore } from '@/core/session';
import { useApiErrorText } from '@/ui/cards';
import { tell } from '@/ui/dialog';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { creditErrText } from '@/workspaces/credit/sale/saleCredit';
import type { SalesOrder, SalesOrderLine } from '../orderRecord';
import { fetchSalesOrder, markOrderSeen } from '../orders';
import { isPortal, type OrderRights, rightsOf } from './rules';

export type FullOrder = SalesOrder & { lines: SalesOrderLine[] };

/** What the parts of the card get: the order as it now is, and the one way to do something with it. */
export type OrderCard = {
  order: FullOrder;
  rights: OrderRights;
  /** The action that runs. */
  busy: string | null;
  /** An action runs, or the server has not shown yet what the last one has left: no other may start. */
  locked: boolean;
  /** Does something with the order, then `after`, and reads the order again. True when it took place. */
  run: (name: string, work: () => Promise<unknown>, after?: () => void) => Promise<boolean>;
  reload: () => Promise<void>;
};

const isOrder = (answer: unknown): answer is FullOrder =>
  typeof answer === 'object' && answer !== null && 'id' in answer && 'lines' in answer;

/** One order on the office's card: read when the screen gains the focus and after everything that is done with it. */
export function useOrderCard(id: string) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const rights = rightsOf(
    claims,
    useFeaturesStore((features) => features.tenantModules),
  );
  const seen = useRef(false); // the server has shown it during this visit
  const shown = useRef<FullOrder | null>(null);
  /** What was shown when an action left open how the order stands now. */
  const [stale, setStale] = useState<FullOrder | null>(null);

  const record = useFresh(
    async () => {
      const order = await fetchSalesOrder(id);
      if (keptSince(order)) {
        if (seen.current) throw new NoAnswerError('only a copy came'); // it may be older than what is shown
        return order;
      }
      seen.current = true;
      if (isPortal(order) && !order.seen_at) markOrderSeen(id).catch(() => {});
      return order;
    },
    { question: id },
  );

  useLayoutEffect(() => {
    shown.current = record.data;
  });

  const apiText = useApiErrorText();
  const { busy, run } = useAction((e) => {
    const text = creditErrText(t, e, apiText);
    tell(t('mobile.sales2.action_failed'), text);
    return text;
  });
  const act: OrderCard['run'] = (name, work, after) =>
    run(name, async () => {
      try {
        const answer = await work();
        if (isOrder(answer)) record.setData(answer);
        else setStale(shown.current);
        after?.();
      } catch (e) {
        if (e instanceof UnsureError) setStale(shown.current);
        record.reload(); // a colleague may have moved it on
        throw e;
      }
      await record.reload();
    });
  const unknown = stale !== null && stale === record.data;
  const card: OrderCard | null = record.data && {
    ...{ order: record.data, rights, busy, locked: busy !== null || unknown, run: act },
    reload: () => record.reload(),
  };
  return { card, record, unknown };
}

/**
 * What stands beside the order, read anew each time the order is; null asks nothing. A failure leaves nothing. Before the
 * first answer `answered` is false.
 */
export function useBeside<T>(order: SalesOrder, read: (() => Promise<T>) | null) {
  const [last, setLast] = useState<{ data: T | null; answered: boolean }>({ data: null, answered: false });
  const now = useRef(read);
  useLayoutEffect(() => {
    now.current = read;
  });
  const asks = read !== null;
  useEffect(() => {
    let over = false;
    const put = (data: T | null) => {
      if (!over) setLast({ data, answered: true });
    };
    if (asks && order) now.current?.().then(put, () => put(null));
    return () => {
      over = true;
    };
  }, [order, asks]);
  return asks ? last : { data: null, answered: false };
}
