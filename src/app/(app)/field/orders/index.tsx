import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ownText } from '@/ui/errors';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { useRowAction } from '@/ui/useRecord';
import { askDeleteDraft } from '@/workspaces/field/order/deleteDraft';
import { orderError } from '@/workspaces/field/order/errors';
import { canDeleteDraft, dueToDeliver } from '@/workspaces/field/order/rules';
import { OrderRow } from '@/workspaces/field/orderRow';
import { fetchFieldOrders } from '@/workspaces/field/orders';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { deleteDraftOrder } from '@/workspaces/sales/orders';

type Tab = 'all' | 'deliver' | 'draft';
/** After so many pages without a row for the open tab, the next one is loaded when the agent asks for it. */
const VAIN_PAGES = 5;

/** The agent's orders, or those of one customer. */
export default function FieldOrders() {
  const { t } = useTranslation();
  const { customer, name = '', filter } = useParams<{ customer?: string; name?: string; filter?: string }>();
  const claims = useAuthStore((s) => s.claims);
  const today = useToday();
  const [tab, setTab] = useState<Tab>(filter === 'deliver' ? 'deliver' : 'all');
  const [gone, setGone] = useState<readonly string[]>([]);
  const [vain, setVain] = useState({ shown: 0, pages: 0 });
  useHeader({ title: (customer && name) || t(customer ? 'mobile.field.orders' : 'mobile.field.my_orders') });

  const limit = tab === 'deliver' ? 100 : 50;
  const list = usePaged(
    async (offset) => {
      const from = Math.max(0, offset - gone.length); // the later ones have moved up by those deleted here
      const page = await fetchFieldOrders({ customerId: customer, mine: !customer, limit, offset: from });
      const loaded = from + page.items.length;
      const more = page.has_more ?? loaded < (page.total ?? 0);
      return { items: page.items, total: more ? Number.POSITIVE_INFINITY : 0 };
    },
    `${customer ?? ''} ${limit}`,
    { errorText: ownText },
  );
  // Another tab may ask for longer pages: until they come, and in a dead spot, the rows at hand serve it.
  const [held, setHeld] = useState({ customer, items: list.items });
  if (list.items && list.items !== held.items) setHeld({ customer, items: list.items });
  const items = list.items ?? (held.customer === customer ? held.items : null);
  const rows = items?.filter(({ id }) => !gone.includes(id)) ?? null;
  const shows: Record<Tab, (order: SalesOrder) => boolean> = {
    all: () => true,
    deliver: (order) => dueToDeliver(order, claims, today),
    draft: ({ status }) => status === 'draft',
  };
  const shown = rows?.filter(shows[tab]) ?? null;
  const count = (one: Tab) => rows?.filter(shows[one]).length ?? 0;

  const hasMore = list.items !== null && list.items.length < list.total;
  const rests = hasMore && vain.pages >= VAIN_PAGES && vain.shown === shown?.length;
  const more = () => {
    if (list.loadingMore || rests || !shown) return;
    setVain({ shown: shown.length, pages: vain.shown === shown.length ? vain.pages + 1 : 1 });
    return list.loadMore();
  };
  const goOn = () => {
    setVain({ shown: shown?.length ?? 0, pages: 1 });
    return list.loadMore();
  };
  const asked = customer ? `?customer=${encodeURIComponent(customer)}&name=${encodeURIComponent(name)}` : '';
  return (
    <ListFrame
      items={shown?.length || list.items || list.error ? shown : null}
      keyOf={({ id }) => id}
      row={(order) =>
        canDeleteDraft(order, claims) ? (
          <DraftRow
            order={order}
            showCustomer={!customer}
            onGone={() => setGone((ids) => [...ids, order.id])}
            reload={list.reload}
          />
        ) : (
          <OrderRow o={order} showCustomer={!customer} />
        )
      }
      head={
        <>
          {hasPerm(claims, 'sales_orders.write') && (
            <AddButton label={t('mobile.field.order_new')} to={`/field/order${asked}`} />
          )}
          <FilterChips<Tab>
            value={tab}
            onChange={setTab}
            options={[
              { key: 'all', label: t('mobile.activity.tab_all') },
              { key: 'deliver', label: `${t('mobile.field.deliver_filter')} · ${count('deliver')}` },
              { key: 'draft', label: `${t('mobile.field.st_draft')} · ${count('draft')}` },
            ]}
          />
        </>
      }
      error={list.error}
      errorAbove
      empty={list.loadingMore ? ' ' : t('mobile.field.no_orders')}
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
      onEnd={more}
      more={list.loadingMore}
      foot={rests && <Button look="soft" label={t('mobile.field.orders_older')} onPress={goOn} />}
    />
  );
}

type DraftProps = { order: SalesOrder; showCustomer: boolean; onGone: () => void; reload: () => unknown };

/** A draft that its agent may delete. It leaves the list, whose other rows stay where they are. */
function DraftRow({ order, showCustomer, onGone, reload }: DraftProps) {
  const gone = useRef(false);
  const { act } = useRowAction(() => gone.current || reload(), {
    title: order.doc_no ?? '',
    errorText: orderError,
    row: order,
  });
  const leave = () => {
    gone.current = true;
    onGone();
  };
  const remove = async () => {
    if (await askDeleteDraft(order)) await act('delete', () => deleteDraftOrder(order.id), leave);
  };
  return <OrderRow o={order} showCustomer={showCustomer} onDelete={remove} />;
}
