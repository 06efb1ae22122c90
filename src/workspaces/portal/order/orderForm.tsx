import { useRouter } from 'expo-router';
import { useDeferredValue, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sameGoods } from '@/core/booked';
import {
  editPortalOrder,
  fetchPortalCatalog,
  fetchPortalOrder,
  type PortalOrder,
  type PortalOrderInput,
  usePortalStore,
} from '@/core/portal';
import { UnsureError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { KeyboardRoom } from '@/platform/keyboard';
import { tell } from '@/ui/dialog';
import { FootSum } from '@/ui/footSum';
import { SearchBox } from '@/ui/form';
import { joined, money, qty } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { FilterChips } from '@/ui/listKit';
import { MineAgain } from '@/ui/mineAgain';
import { isBadQty, roundQty } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { canChangeNow, placeOrder } from '../orders';
import { plain, portalError } from '../shared';
import { CatalogRow } from './catalogRow';
import { keptOrder, useKept } from './kept';
import { isOtherSum, linesOf, type Quantities, quantitiesOf, sumsOf } from './quantities';

const NOTHING: Quantities = {};

/** When the session is over, the login screen follows, where nothing else tells that the order is not lost. */
const whyNot = (e: unknown) =>
  usePortalStore.getState().token === null
    ? `${portalError(e)} ${i18n.t('mobile.portal.quantities_kept')}`
    : portalError(e);

/** What the company offers this customer, and how much of it he orders. With `edit` it changes that order. */
export function OrderForm({ edit }: { edit?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const { bottom } = useSafeAreaInsets();
  useHeader({ title: t(edit ? 'mobile.portal.change_order' : 'portal.tab_new_order') });
  const [tab, setTab] = useState<'all' | 'order'>(edit ? 'order' : 'all');
  const [query, setQuery] = useState('');
  const sought = plain(useDeferredValue(query).trim());

  const catalog = useFresh(fetchPortalCatalog, { focus: false, errorText: portalError });
  const [start] = useState(() => keptOrder(edit ?? ''));
  const order = useForm(edit ? () => fetchPortalOrder(edit) : null, quantitiesOf, NOTHING, {
    errorText: whyNot,
    start,
  });
  const { form, set } = order;
  const from = order.data ? quantitiesOf(order.data) : NOTHING;
  const typed = Object.fromEntries(Object.entries(form).filter(([id, text]) => text !== (from[id] ?? '')));
  const forget = useKept(edit ?? '', { typed, over: order.data }, set);

  // Said outright that they are kept: there may be thousands, and the React compiler would read them at each letter.
  const { data: items } = catalog;
  const names = useMemo(() => items?.map((item) => ({ item, name: plain(item.name) })) ?? [], [items]);
  const byId = useMemo(() => new Map(items?.map((item) => [item.product_id, item])), [items]);
  const setQty = (id: string, text: string) => set({ [id]: text });

  if (catalog.data === null || order.missing) {
    const retry = () => Promise.all([catalog.reload(), order.missing && order.reload()]);
    return <PageState error={catalog.error ?? order.error} onRetry={retry} />;
  }
  const { count, qty: pieces, total } = sumsOf(form, byId);
  const unread = Object.values(form).some(isBadQty);
  const shown = names
    .filter(({ item, name }) => (tab === 'all' || !!form[item.product_id]) && name.includes(sought))
    .map(({ item }) => item);

  /**
   * Where an earlier order without an answer can't be changed from here, as it is confirmed or its form was left, its goods are
   * not ordered once more: only what goes beyond them is left.
   */
  const place = async (lines: PortalOrderInput['lines']): Promise<Pick<PortalOrder, 'id' | 'total'> | null> => {
    try {
      return await placeOrder({ lines });
    } catch (e) {
      if (!(e instanceof UnsureError && e.reason === 'earlier')) throw e;
      if (e.own && canChangeNow(e.found)) throw e; // its change has failed, and the next press tries that again
      const { lines: sent } = e.sent as PortalOrderInput;
      const there = new Map(sent.map((line) => [line.product_id, line.qty]));
      const left = lines.map((line) => ({ ...line, qty: roundQty(line.qty - (there.get(line.product_id) ?? 0)) }));
      if (left.some(({ qty }) => qty > 0)) {
        set(Object.fromEntries(left.map(({ product_id, qty }) => [product_id, qty > 0 ? String(qty) : ''])));
        throw e;
      }
      const found = e.found as PortalOrder;
      const isSame = sameGoods(sent, lines);
      tell(t(isSame ? 'mobile.common.booked.there' : 'mobile.common.booked.first'));
      return isSame ? found : { id: found.id, total }; // its own sum is for what was sent first
    }
  };
  const save = () => {
    if (unread) {
      setTab('order');
      setQuery('');
      return order.refuse(t('mobile.crm2.bad_number'));
    }
    const lines = linesOf(form);
    return order.act(
      'save',
      () => (edit ? editPortalOrder({ id: edit, lines }) : place(lines)),
      (saved) => {
        const id = saved?.id ?? edit;
        const isPriced = lines.every((line) => byId.has(line.product_id));
        if (isPriced && isOtherSum(saved?.total, total, count)) {
          tell(t('portal.other_total', { total: money(saved?.total), shown: money(total) }));
        }
        forget();
        leave(() => router.dismissTo(id ? { pathname: '/portal/orders/[id]', params: { id } } : '/portal/orders'));
      },
    );
  };
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.fill}>
      <Sending value={order.sending}>
        <ListFrame
          items={shown}
          keyOf={({ product_id }) => product_id}
          row={(item) => <CatalogRow item={item} text={form[item.product_id] ?? ''} onChange={setQty} />}
          head={
            <>
              <SearchBox inset placeholder={t('portal.search_products')} value={query} onChangeText={setQuery} />
              <FilterChips
                value={tab}
                onChange={setTab}
                options={[
                  { key: 'all', label: t('mobile.portal.all_products') },
                  { key: 'order', label: t('mobile.portal.in_order', { count }) },
                ]}
              />
            </>
          }
          empty={t(tab === 'order' ? 'mobile.portal.order_empty' : 'mobile.mgmt.empty')}
        />
      </Sending>
      <MineAgain inset record={order} />
      <FootSum
        error={order.refusal}
        text={joined(t('mobile.mgmt.items_count', { count }), qty(pieces))}
        total={money(total)}
      />
      <FooterButton
        label={t(edit ? 'mobile.portal.save_changes' : 'portal.place_order')}
        onPress={save}
        busy={order.busy !== null}
        disabled={count === 0 && !unread}
      />
    </KeyboardRoom>
  );
}
