import { useRouter } from 'expo-router';
import type { ComponentProps } from 'react';
import { Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { hasPerm, useAuthStore } from '@/core/session';
import { openLink } from '@/platform/links';
import { Figure, Figures } from '@/ui/figure';
import { fmtDateTime, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf, roundMoney } from '@/ui/numbers';
import { RecordPage } from '@/ui/recordPage';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { type CourierCashState, fetchCourierCash } from '@/workspaces/delivery/cash';
import { CloseForm } from '@/workspaces/delivery/closeForm';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { useDeliveryText } from '@/workspaces/delivery/text';

export default function CourierCashScreen() {
  const { id } = useParams<{ id: string }>();
  return <CourierCash key={id} id={id} />;
}

function CourierCash({ id }: { id: string }) {
  const { m } = useDeliveryText();
  const record = useRecord(() => fetchCourierCash(id), {
    errorText: deliveryErr,
    terms: ({ cash_on_hand, returns_not_restocked: back }) => [cash_on_hand, back], // these goods go back into stock
  });
  useHeader({ title: record.data?.name ?? m('cash_title') });
  return <RecordPage record={record}>{(now) => <CashPage id={id} state={now} record={record} />}</RecordPage>;
}

function CashPage({ id, state, record }: ComponentProps<typeof CloseForm>) {
  const { dl } = useDeliveryText();
  const closes = useAuthStore(({ claims }) => hasPerm(claims, 'delivery.reports'));
  const { phone, last_close: last, orders } = state;
  const older = roundMoney(numberOf(state.cash_on_hand) - numberOf(state.cash_since_close));
  return (
    <>
      {phone && (
        <MenuGroup>
          <MenuRow
            first
            icon="phone-outline"
            tint="green"
            title={`${dl('call')} · ${phone}`}
            lines={2}
            onPress={() => openLink(telUrl(phone))}
          />
        </MenuGroup>
      )}
      <Figures across={2}>
        <Figure label={dl('cash_on_hand')} value={money(state.cash_on_hand)} sub={dl('cash_on_hand_hint')} />
        <Figure label={dl('cash_since_close')} value={money(state.cash_since_close)} />
        <Figure label={dl('card_since_close')} value={money(state.card_since_close)} sub={dl('card_not_on_courier')} />
        <Figure
          label={dl('last_close')}
          value={last ? fmtDateTime(last.at) : '—'}
          size={15}
          subLines={4}
          sub={last ? dl('last_close_sub', { amount: money(last.amount), expected: money(last.expected) }) : undefined}
        />
      </Figures>
      {older > 0 && <Notice tone="orange" text={dl('cash_older_hint', { older: money(older) })} />}
      {closes && <CloseForm id={id} state={state} record={record} />}
      <SectionLabel>{dl('courier_orders_since')}</SectionLabel>
      {orders.length === 0 && <Text style={kit.muted}>{dl('courier_no_orders')}</Text>}
      {orders.map((order) => (
        <OrderCard key={order.id} order={order} />
      ))}
      {orders.length > 0 && (
        <Text style={kit.title}>
          {`${dl('total')}: ${dl('cash')} ${money(state.cash_since_close)} · ${dl('card')} ${money(state.card_since_close)}`}
        </Text>
      )}
    </>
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
