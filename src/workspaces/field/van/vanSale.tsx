import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { fetchWarehouses } from '@/core/company/places';
import { orderFix } from '@/core/position';
import { pressedForm, pressedIn, ToldError, UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { within } from '@/core/timeLimit';
import { KeyboardRoom } from '@/platform/keyboard';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { ErrorLine } from '@/ui/errorLine';
import { ownText } from '@/ui/errors';
import { ChoiceChips } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { type CustomerPriceMap, useCustomerPrices } from '@/workspaces/customers/customerPrices';
import { fetchCustomerProfile } from '@/workspaces/customers/customers';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { createFieldOrder, type FieldOrderBody } from '../orders';
import { missingPrices } from '../pricesToSend';
import { type CarStockItem, fetchCarStock } from '../stock';
import { FailureBox } from './failureBox';
import { Message } from './message';
import { VanReceipt } from './receipt';
import {
  type Basket,
  EMPTY,
  failureOf,
  isChosen,
  isFaulty,
  isUnreadable,
  lessSold,
  linesOf,
  TERMS,
  type Terms,
  termsOf,
  termsText,
  totalOf,
  type VanSaleFailure,
  withChosen,
} from './rules';
import { VanRow } from './vanRow';

const ONCE = { focus: false, errorText: ownText };
const FIX = 1500;
const LOAD = 10_000;

/** Sells goods from the car to one customer; the server books it at once. */
export function VanSale({ customer, name }: { customer: string; name?: string }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const online = useSyncStore((sync) => sync.online);
  const mayOverride = useAuthStore((session) => hasPerm(session.claims, 'sales.price_override'));
  const car = useRecord(fetchCarStock, { ...ONCE, stays: true });
  const warehouses = useFresh(fetchWarehouses, ONCE);
  const profile = useFresh(() => fetchCustomerProfile(customer), ONCE);
  const [picked, setPicked] = useState<Terms | null>(null);
  const [entryDate, setEntryDate] = useState('');
  const [basket, setBasket] = useState<Basket>(EMPTY);
  const [taken, setTaken] = useState<Readonly<Record<string, CarStockItem>>>({}); // goods that were chosen, as they were then
  const [unsure, setUnsure] = useState(false); // nobody knows yet whether it is sold: the next press finds out
  const [late, setLate] = useState<CustomerPriceMap>({}); // prices that were asked for only when sending
  const [failure, setFailure] = useState<VanSaleFailure | null>(null);
  const [receipt, setReceipt] = useState<SalesOrder | null>(null);
  const fix = useRef<ReturnType<typeof orderFix> | null>(null);
  useEffect(() => {
    fix.current = orderFix();
    createFieldOrder.prepare(customer);
  }, [customer]);

  const items = withChosen(car.data?.items ?? [], taken, basket);
  const ids = items.map(({ product_id }) => product_id);
  const chosen = ids.filter((id) => isChosen(basket.qty[id]));
  // Only so many are asked for at a time: the chosen ones come first.
  useAskBack(() => !receipt && chosen.length > 0);
  const asked = useCustomerPrices(customer, [...new Set([...chosen, ...ids])]);
  const prices = { ...late, ...asked };
  const typed = mayOverride ? basket : { ...basket, prices: EMPTY.prices };
  const lines = linesOf(items, typed, prices);
  const total = totalOf(lines);
  const terms = picked ?? (profile.data ? termsOf(profile.data.payment_terms) : profile.error ? 'cash' : null);
  const credit = profile.data?.financial_summary?.available_credit;

  const setQty = (id: string, text: string) => {
    const item = items.find((one) => one.product_id === id);
    if (item && !taken[id]) setTaken((now) => ({ ...now, [id]: item }));
    setBasket((b) => ({ ...b, qty: { ...b.qty, [id]: text } }));
  };
  const setPrice = (id: string, text: string) => setBasket((b) => ({ ...b, prices: { ...b.prices, [id]: text } }));
  const pickTerms = (one: Terms) => {
    setPicked(one);
    setFailure(null);
  };

  /** Null where something has to be looked at first. */
  const sell = async (payment_terms: Terms) => {
    const form = pressedForm() ?? {}; // it stays the same one while prices and position are waited for
    const fail = (message: string) => {
      setFailure({ kind: 'other', message });
      return null;
    };
    const places = warehouses.data?.length ? warehouses.data : await within(LOAD, fetchWarehouses()).catch(() => null);
    if (!places?.length) return fail(t('mobile.field.rr_pick_warehouse'));

    let found: CustomerPriceMap;
    try {
      found = await missingPrices(customer, chosen, prices);
    } catch (e) {
      return fail(ownText(e));
    }
    setLate((known) => ({ ...known, ...found }));
    const sold = linesOf(items, typed, { ...prices, ...found });
    const now = totalOf(sold);
    if (now !== total) return fail(t('mobile.field.van_new_total', { total: money(now) }));

    const at = fix.current && (await within(FIX, fix.current));
    const body = {
      customer_id: customer,
      location_id: places[0].id,
      payment_terms,
      expeditor_type: 'van_sale' as const,
      entry_date: entryDate || businessToday(),
      lines: sold.map(({ item, qty, price }) => ({
        product_id: item.product_id,
        qty: String(qty),
        unit_price: price.toFixed(2),
      })),
    };
    return pressedIn(form, () => createFieldOrder(body, at)).catch((e) => {
      const why = e instanceof UnsureError && e.reason === 'earlier' ? settle(e) : e;
      const told = failureOf(why);
      setFailure(told);
      setUnsure(why instanceof UnsureError && why.reason !== 'earlier');
      if (told.kind === 'credit') profile.reload(); // the office has changed the limit, which stands above
      throw why;
    });
  };
  /** What this form has sold before leaves the basket, so that the next press sells only the rest. */
  const settle = ({ found, sent, own }: UnsureError) => {
    const order = found as SalesOrder;
    const rest = own ? lessSold(basket, (sent as FieldOrderBody).lines) : basket;
    setBasket(rest);
    const what = joined(order.doc_no, money(order.total), termsText(order.payment_terms));
    if (Object.values(rest.qty).some(isChosen)) return new UnsureError('earlier', found, sent, own, what);
    return new ToldError(`${t('mobile.common.booked.there')}: ${what}`, true);
  };
  const submit = () => {
    if (!terms) return;
    setFailure(null);
    setUnsure(false);
    return car.act(
      'sell',
      () => sell(terms),
      (order) => {
        if (!order) return;
        setReceipt(order);
        setBasket(EMPTY);
      },
    );
  };

  if (receipt) return <VanReceipt order={receipt} name={name} />;
  if (!online) {
    return <Message icon="wifi-off" title={t('mobile.field.van_online')} hint={t('mobile.field.van_online_hint')} />;
  }
  if (!car.data) return <PageState error={car.error} onRetry={() => car.reload()} />;
  if (items.length === 0) {
    return (
      <Message
        icon="truck-outline"
        title={t('mobile.field.van_empty')}
        hint={t('mobile.field.van_empty_hint')}
        retry={t('mobile.field.van_retry')}
        onRetry={() => car.reload()}
      />
    );
  }
  const { location_name } = car.data;
  const stops = unsure ? isUnreadable : isFaulty; // of what may be sold the car has less by now
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.page}>
      <Sending value={car.sending}>
        <ListFrame
          items={items}
          keyOf={({ product_id }) => product_id}
          row={(item) => (
            <VanRow
              item={item}
              own={prices[item.product_id]}
              qty={basket.qty[item.product_id] ?? ''}
              typedPrice={typed.prices[item.product_id]}
              mayOverride={mayOverride}
              onQty={setQty}
              onPrice={setPrice}
            />
          )}
          head={
            <>
              {name ? <Text style={kit.heading}>{name}</Text> : null}
              {location_name ? (
                <View style={s.car}>
                  <Icon name="truck-outline" size={18} color={colors.textMuted} />
                  <Text style={kit.muted}>{location_name}</Text>
                </View>
              ) : null}
              <DocDateField doc="sales_order" value={entryDate} onChange={setEntryDate} />
              <ChoiceChips options={TERMS} selected={terms} onSelect={pickTerms} labelOf={termsText} />
              {terms === 'credit' && credit != null && (
                <Text style={kit.muted}>{t('mobile.field.van_credit_avail', { amount: money(credit) })}</Text>
              )}
            </>
          }
          error={car.error}
          errorAbove
          refreshing={car.refreshing}
          onRefresh={() => car.reload(true)}
        />
      </Sending>
      <View style={[kit.foot, kit.aboveBar]}>
        {failure ? <FailureBox failure={failure} /> : car.refusal && <ErrorLine text={car.refusal} />}
        <View style={kit.row}>
          <Text style={[kit.text, kit.fill]}>{t('mobile.mgmt.items_count', { count: lines.length })}</Text>
          <Text style={kit.heading}>{money(total)}</Text>
        </View>
      </View>
      <FooterButton
        label={t('mobile.field.van_submit')}
        onPress={submit}
        busy={car.busy !== null}
        disabled={!terms || lines.length === 0 || lines.some((line) => stops(line, typed))}
      />
    </KeyboardRoom>
  );
}

const s = StyleSheet.create({
  car: { flexDirection: 'row', alignItems: 'center', gap: 6 },
});
