import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useFeaturesStore } from '@/core/features';
import { useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { errorText } from '@/ui/errors';
import { lower, money } from '@/ui/format';
import { useRecord } from '@/ui/useRecord';
import { creditErrText } from '@/workspaces/credit/saleCredit';
import { useApiErrorText } from '../errors';
import type { SalesOrder, SalesOrderLine } from '../orderRecord';
import { fetchSalesOrder, keptSalesOrder, markOrderSeen } from '../orders';
import { fetchSaleDetail } from '../sales';
import { isPortal, type OrderRights, rightsOf } from './rules';

export type FullOrder = SalesOrder & { lines: SalesOrderLine[] };

/** What the parts of the card get: the order as it now is, and the one way to do something with it. */
export type OrderCard = {
  order: FullOrder;
  rights: OrderRights;
  /** The action that runs. */
  busy: string | null;
  act: ReturnType<typeof useRecord>['act'];
  reload: () => Promise<void>;
};

const DECIDE_NOTHING = ['prep', 'ready', 'delivery'];

/** "On credit, 75.60 ₼", once the order is a sale. */
async function paidAs({ completed_sale_id: id }: SalesOrder): Promise<string> {
  if (!id) return '';
  const { tenders, grand_total } = await fetchSaleDetail(id);
  return `${tenders.map(({ type }) => lower(codeText('mobile.sales2.pm_', type))).join(' + ')}, ${money(grand_total)}`;
}

/** One order on the office's card. */
export function useOrderCard(id: string) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const rights = rightsOf(
    claims,
    useFeaturesStore((features) => features.tenantModules),
  );
  const apiText = useApiErrorText();
  const record = useRecord(
    async () => {
      const order = await fetchSalesOrder(id);
      if (isPortal(order) && !order.seen_at) markOrderSeen(id).catch(() => {});
      return order;
    },
    {
      question: id,
      copy: () => keptSalesOrder(id),
      terms: ({ status, total, lines, delivery_address, customer_address }, action) => {
        if (DECIDE_NOTHING.includes(action)) return undefined;
        const goods = [status, total, lines.map((line) => [line.product_id, line.qty])];
        return action === 'courier' ? [goods, delivery_address, customer_address] : goods;
      },
      settledAs: paidAs,
      errorText: (e, action) => (action ? creditErrText(t, e, apiText) : errorText(e)),
      title: t('mobile.sales2.action_failed'),
    },
  );
  const { data: order, busy, act } = record;
  const card: OrderCard | null = order && { order, rights, busy, act, reload: () => record.reload() };
  return { card, record };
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
