import { Stack, useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { hasPerm, useAuthStore } from '@/core/session';
import { openLink } from '@/platform/links';
import { Figure, Figures } from '@/ui/figure';
import { fmtDateTime, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf, roundMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { afterClose, type CloseDayResult, type CourierCashState, fetchCourierCash } from '@/workspaces/delivery/cash';
import { CloseForm } from '@/workspaces/delivery/closeForm';
import { deliveryError, useDeliveryText } from '@/workspaces/delivery/text';

export default function CourierCashScreen() {
  const { id } = useParams<{ id: string }>();
  return <CourierCash key={id} id={id} />;
}

function CourierCash({ id }: { id: string }) {
  const { dl, m } = useDeliveryText();
  const closes = useAuthStore(({ claims }) => hasPerm(claims, 'delivery.reports'));
  const { data, error, refreshing, reload, setData } = useFresh(() => fetchCourierCash(id), {
    errorText: deliveryError,
  });
  const title = <Stack.Screen options={{ title: data?.name ?? m('cash_title') }} />;
  if (!data) {
    return (
      <>
        {title}
        <PageState error={error} onRetry={reload} />
      </>
    );
  }
  /** Also when the next load fails, nobody is offered the same money again. */
  const closed = (result: CloseDayResult) => {
    setData(afterClose(data, result));
    return reload();
  };
  const older = roundMoney(numberOf(data.cash_on_hand) - numberOf(data.cash_since_close));
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      {title}
      {data.phone && (
        <MenuGroup>
          <MenuRow
            first
            icon="phone-outline"
            tint="green"
            title={`${dl('call')} · ${data.phone}`}
            onPress={() => openLink(telUrl(data.phone ?? ''))}
          />
        </MenuGroup>
      )}
      <Figures across={2}>
        <Figure label={dl('cash_on_hand')} value={money(data.cash_on_hand)} sub={dl('cash_on_hand_hint')} />
        <Figure label={dl('cash_since_close')} value={money(data.cash_since_close)} />
        <Figure label={dl('card_since_close')} value={money(data.card_since_close)} sub={dl('card_not_on_courier')} />
        <Figure
          label={dl('last_close')}
          value={data.last_close ? fmtDateTime(data.last_close.at) : '—'}
          size={15}
          sub={
            data.last_close
              ? dl('last_close_sub', {
                  amount: money(data.last_close.amount),
                  expected: money(data.last_close.expected),
                })
              : undefined
          }
        />
      </Figures>
      {older !== 0 && <Notice tone="orange" text={dl('cash_older_hint', { older: money(older) })} />}
      {closes && <CloseForm id={id} state={data} onClosed={closed} />}
      <SectionLabel>{dl('courier_orders_since')}</SectionLabel>
      {data.orders.length === 0 && <Text style={kit.muted}>{dl('courier_no_orders')}</Text>}
      {data.orders.map((order) => (
        <OrderCard key={order.id} order={order} />
      ))}
      {data.orders.length > 0 && (
        <Text style={kit.title}>
          {`${dl('total')}: ${dl('cash')} ${money(data.cash_since_close)} · ${dl('card')} ${money(data.card_since_close)}`}
        </Text>
      )}
    </PageScroll>
  );
}

function OrderCard({ order }: { order: CourierCashState['orders'][number] }) {
  const { dl } = useDeliveryText();
  const router = useRouter();
  const facts = [
    fmtDateTime(order.delivered_at),
    order.sales_order_doc_no && `${dl('col_sale')}: ${order.sales_order_doc_no}`,
    order.receipt_no && `${dl('col_receipt')}: ${order.receipt_no}`,
  ];
  const paid = (['cash', 'card'] as const)
    .filter((by) => numberOf(order[by]) !== 0)
    .map((by) => `${dl(by)}: ${money(order[by])}`);
  return (
    <Tap
      onPress={() => router.navigate({ pathname: '/manage/delivery/order/[id]', params: { id: order.id } })}
      style={[kit.card, { padding: 14, gap: 4 }]}
    >
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]} numberOfLines={1}>
          {[order.doc_no, order.customer_name].filter(Boolean).join(' · ')}
        </Text>
        <Text style={kit.muted}>{order.paid_with ? dl(`pay_${order.paid_with}`) : '—'}</Text>
      </View>
      <Text style={kit.muted}>{facts.filter(Boolean).join(' · ')}</Text>
      {paid.length > 0 && <Text style={kit.text}>{paid.join(' · ')}</Text>}
    </Tap>
  );
}
