import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useOrderControlStore } from '@/core/push';
import { NotificationsBell } from '@/ui/bell';
import { money } from '@/ui/format';
import { ActionGrid, ActionTile, type UrgentItem, UrgentRows } from '@/ui/hub';
import type { IconName } from '@/ui/icon';
import { sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { RefusedPayments } from '@/workspaces/field/activity/unsent';
import { RefusedEdits } from '@/workspaces/field/home/refusedEdits';
import { useFieldHome, useFieldSwitches, useRejected } from '@/workspaces/field/home/useFieldHome';
import { useFieldInbox } from '@/workspaces/field/inbox';

type Tile = [shown: boolean, icon: IconName, label: string, to: string, badge?: number];

/** The agent's day: what needs doing now, and everything that the workspace has. */
export default function FieldHome() {
  const { t } = useTranslation();
  const { figures, refreshing, pull } = useFieldHome();
  const on = useFieldSwitches();
  const late = useOrderControlStore((store) => store.late);
  const attention = useFieldInbox((inbox) => inbox.attention);
  const rejected = useRejected();
  const { deposits, handed, due, kassaId, money: coming, goods } = figures;

  const overdue = deposits?.filter(({ state }) => state === 'overdue').length ?? 0;
  const toCount = overdue + (deposits?.filter(({ state }) => state === 'today').length ?? 0);
  const transit = deposits?.filter(({ in_transit_qty }) => Number(in_transit_qty) > 0).length ?? 0;
  const urgent = (
    [
      kassaId !== null &&
        coming.length > 0 && {
          icon: 'cash-plus',
          tint: 'blue',
          text: t('mobile.xfer.u_money_in', { amount: money(sumMoney(coming.map(({ amount }) => amount))) }),
          to: '/field/kassa',
        },
      on.transfers &&
        goods.length > 0 && {
          icon: 'truck-delivery-outline',
          tint: 'blue',
          text: t('mobile.xfer.u_stock_in', { n: goods.length }),
          to: `/field/stock-transfers${goods.length === 1 ? `/${encodeURIComponent(goods[0].id)}` : ''}`,
        },
      handed > 0 && {
        icon: 'truck-check-outline',
        tint: 'blue',
        text: t('mobile.field.u_handed', { n: handed }),
        to: '/field/handed',
      },
      due > 0 && {
        icon: 'package-variant-closed',
        tint: 'orange',
        text: t('mobile.field.u_deliver', { n: due }),
        to: '/field/orders?filter=deliver',
      },
      on.orderControl &&
        late > 0 && {
          icon: 'calendar-clock',
          tint: 'red',
          text: t('mobile.field.u_late', { n: late }),
          to: '/order-control?status=late',
        },
      rejected > 0 && {
        icon: 'alert-circle-outline',
        tint: 'red',
        text: t('mobile.field.u_rejected', { n: rejected }),
        to: '/field/requests?status=rejected',
      },
      toCount > 0 && {
        icon: 'calendar-alert',
        tint: overdue > 0 ? 'red' : 'orange',
        text: t(overdue > 0 ? 'mobile.field.u_counts_late' : 'mobile.field.u_counts', { n: toCount }),
        to: '/field/customers?filter=today',
      },
      transit > 0 && {
        icon: 'truck-delivery-outline',
        tint: 'blue',
        text: t('mobile.field.u_transit', { n: transit }),
        to: '/field/customers?filter=transit',
      },
    ] as const
  ).filter((row) => row !== false) as unknown as UrgentItem[];

  const tiles: Tile[] = [
    [on.orders, 'clipboard-list-outline', t('mobile.field.orders'), '/field/orders'],
    [true, 'cash', t('mobile.field.a_payments'), '/field/payments'],
    [on.allowed('/field/customers'), 'account-group-outline', t('mobile.field.tab_customers'), '/field/customers'],
    [kassaId !== null, 'wallet-outline', t('mobile.xfer.kassa'), '/field/kassa', coming.length],
    [on.transfers, 'swap-horizontal', t('mobile.xfer.st_title'), '/field/stock-transfers', goods.length],
    [true, 'undo-variant', t('mobile.field.a_return'), '/field/return-kind'],
    [deposits !== null, 'clipboard-check-outline', t('mobile.field.a_settle'), '/field/settle'],
    [on.allowed('/field/stock'), 'package-variant-closed', t('mobile.field.tab_stock'), '/field/stock'],
    [on.handed, 'truck-check-outline', t('mobile.field.a_handed'), '/field/handed', handed],
    [on.allowed('/field/requests'), 'inbox-outline', t('mobile.field.tab_requests'), '/field/requests', attention],
    [on.orderControl, 'calendar-clock', t('mobile.oc.tab_short'), '/order-control', late],
    [true, 'chart-bar', t('mobile.field.a_turnover'), '/field/activity'],
    [
      deposits !== null && on.allowed('/field/deliver'),
      'truck-delivery-outline',
      t('mobile.field.a_deliver'),
      '/field/deliver',
    ],
    [on.writesOrders && on.allowed('/field/van-sale'), 'truck-outline', t('mobile.field.a_van'), '/field/van-sale'],
  ];

  return (
    <PageScroll refreshing={refreshing} onRefresh={pull}>
      <View style={kit.row}>
        <Text style={s.hello} numberOfLines={2}>
          {t('mobile.field.hello', { name: figures.name?.trim().split(/\s+/)[0] ?? '' })}
        </Text>
        <NotificationsBell />
      </View>
      <RefusedPayments />
      <RefusedEdits />
      <UrgentRows items={urgent} />
      <ActionGrid>
        {tiles
          .filter(([shown]) => shown)
          .map(([, icon, label, to, badge]) => (
            <ActionTile key={to} icon={icon} label={label} to={to as Href} badge={badge} />
          ))}
      </ActionGrid>
    </PageScroll>
  );
}

const s = StyleSheet.create({ hello: { ...fonts.displayMedium, flex: 1, fontSize: 22, color: colors.text } });
