import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { fetchPortalOrders, fetchPortalSummary, portalCan, usePortalStore } from '@/core/portal';
import { Button } from '@/ui/button';
import { money, serverQty } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { Mark } from '@/ui/mark';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, type Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { fetchPortalCars } from '@/workspaces/portal/cars';
import { owes, salesLabel } from '@/workspaces/portal/home/figures';
import { SoldTable } from '@/workspaces/portal/home/soldTable';
import { SummaryCard } from '@/workspaces/portal/home/summaryCard';
import { WelcomeSheet } from '@/workspaces/portal/home/welcomeSheet';
import { OrderRow } from '@/workspaces/portal/orderRow';
import { loadMe } from '@/workspaces/portal/session';
import { portalError } from '@/workspaces/portal/shared';

const RECENT = 3;

/** Without the user's record there are no rights, so each load of the page also asks for a missing one. */
const loadSummary = () => {
  if (!usePortalStore.getState().me) loadMe().catch(() => {});
  return fetchPortalSummary();
};

export default function PortalHome() {
  const { t } = useTranslation();
  const router = useRouter();
  const me = usePortalStore((s) => s.me);
  const home = useFresh(loadSummary, { errorText: portalError });
  const orders = useFresh(fetchPortalOrders);
  const garage = useFresh(() => fetchPortalCars());
  const summary = home.error ? null : home.data; // old figures would pass for today's
  const recent = orders.error ? [] : (orders.data ?? []).slice(0, RECENT);
  const cars = garage.error ? 0 : (garage.data?.cars.length ?? 0);
  const firstName = me?.name?.split(' ')[0];

  const toConfirm = summary?.payments_pending_confirm ?? 0;
  const toDebts: Href = toConfirm > 0 ? '/portal/invoices?sub=payments' : '/portal/invoices';
  const open = (to: Href) => () => router.navigate(to);
  const approved = summary?.month.approved_pending;
  const tiles: { icon: IconName; tint: Tone; title: string; subtitle: string; to: Href }[] = [
    {
      icon: 'clipboard-text-outline',
      tint: 'purple',
      title: t('portal.tab_orders'),
      subtitle: t('mobile.portal.orders_desc'),
      to: '/portal/orders',
    },
    {
      icon: 'cube-outline',
      tint: 'blue',
      title: t('mobile.portal.stock'),
      subtitle: t('mobile.portal.stock_desc'),
      to: '/portal/stock',
    },
    {
      icon: 'file-document-outline',
      tint: 'red',
      title: t('portal.tab_debt') + (toConfirm > 0 ? ` (${toConfirm})` : ''),
      subtitle: t('mobile.portal.debt_desc'),
      to: toDebts,
    },
  ];
  if (cars > 0) {
    tiles.unshift({
      icon: 'car-outline',
      tint: 'teal',
      title: t('portal.my_cars'),
      subtitle: t('mobile.portal.cars_desc', { count: cars }),
      to: '/portal/cars',
    });
  }
  if (portalCan(me, 'portal.users.manage')) {
    tiles.push({
      icon: 'account-multiple-outline',
      tint: 'green',
      title: t('portal.tab_users'),
      subtitle: t('mobile.portal.users_desc'),
      to: '/portal/users',
    });
  }

  return (
    <SafeAreaView style={kit.page} edges={['top', 'left', 'right']}>
      <View style={[kit.row, s.head]}>
        <Mark size={44} />
        <View style={kit.fill}>
          <Text style={kit.heading} numberOfLines={2} accessibilityRole="header">
            {firstName ? t('mobile.portal.hello', { name: firstName }) : t('portal.title')}
          </Text>
          <Text style={kit.muted}>{t('portal.title')}</Text>
        </View>
        <Tap name={t('mobile.mgmt.account')} onPress={open('/portal/account')} style={s.account}>
          <Icon name="account-outline" size={24} color={colors.primary} />
        </Tap>
      </View>
      <PageScroll
        error={home.error}
        refreshing={home.refreshing}
        onRefresh={() => Promise.all([home.reload(true), orders.reload(), garage.reload()])}
      >
        <SummaryCard
          icon="cube-outline"
          tint="blue"
          label={t('portal.card_deposit')}
          value={money(summary?.deposit.value)}
          sub={summary ? `${t('portal.qty_label')}: ${serverQty(summary.deposit.qty)}` : undefined}
          onPress={open('/portal/stock')}
        />
        <SummaryCard
          icon="chart-line"
          tint="green"
          label={salesLabel(summary)}
          value={money(summary?.month.sales)}
          tag={
            approved && approved.count > 0
              ? `${t('portal.approved_pending')}: ${money(approved.total)} (${approved.count})`
              : null
          }
        />
        <SummaryCard
          icon="cash"
          tint="red"
          label={t('portal.card_debt')}
          value={money(summary?.debt)}
          alarm={owes(summary)}
          tag={toConfirm > 0 ? t('mobile.portal.pay_waiting', { count: toConfirm }) : null}
          onPress={open(toDebts)}
        />
        {portalCan(me, 'portal.order') && (
          <Button label={t('portal.tab_new_order')} icon="plus" size="l" leads onPress={open('/portal/orders/new')} />
        )}
        <MenuGroup>
          {tiles.map(({ to, ...tile }, i) => (
            <MenuRow key={tile.icon} {...tile} first={i === 0} lines={2} subLines={2} onPress={open(to)} />
          ))}
        </MenuGroup>
        <SectionLabel>{t('portal.sold_from_deposit')}</SectionLabel>
        <SoldTable rows={summary?.sold_from_deposit} />
        {recent.length > 0 && <SectionLabel>{t('mobile.portal.recent_orders')}</SectionLabel>}
        {recent.map((order) => (
          <OrderRow key={order.id} order={order} />
        ))}
      </PageScroll>
      <WelcomeSheet summary={summary} />
    </SafeAreaView>
  );
}

const s = StyleSheet.create({
  head: { paddingHorizontal: 16, paddingVertical: 8 },
  account: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: colors.headerPill,
  },
});
