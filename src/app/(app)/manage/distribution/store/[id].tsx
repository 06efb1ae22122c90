import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useFeaturesStore } from '@/core/features';
import { hasPerm, useAuthStore } from '@/core/session';
import { textOf } from '@/i18n/i18n';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money, serverQty } from '@/ui/format';
import { ActionGrid, ActionTile } from '@/ui/hub';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { IconTile, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useManagesDeposits } from '@/workspaces/distribution/rights';
import { EDITABLE, fetchInTransit, fetchSettlements } from '@/workspaces/distribution/settlements';
import { ComingRow, MovementRow, SettlementRow, ShelfRow, TransferRow } from '@/workspaces/distribution/storeCard';
import {
  fetchStockAt,
  fetchStoreOverview,
  fetchStores,
  fetchTransfers,
  storeValue,
} from '@/workspaces/distribution/stores';

/** Only the store itself and its counts are needed; what else does not come is left out. */
async function load(id: string) {
  const [stores, overview, stock, settlements, coming, transfers] = await Promise.all([
    fetchStores(),
    fetchStoreOverview(id).catch(() => null),
    fetchStockAt(id).catch(() => []),
    fetchSettlements({ store: id }),
    fetchInTransit(id).catch(() => []),
    fetchTransfers(id).catch(() => []),
  ]);
  const store = stores.find((one) => one.id === id);
  if (!store) throw new Error(textOf('mobile.mgmt.load_failed'));
  const units = new Map(stock.map((row) => [row.product_id, row.unit]));
  return { store, overview, units, settlements, coming, transfers };
}

export default function StoreCard() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const manages = useManagesDeposits();
  const settles = useAuthStore(({ claims }) => hasPerm(claims, 'consignment.settle'));
  const moduleRoutes = useFeaturesStore((features) => features.moduleRoutes);
  const { data, error, refreshing, reload } = useFresh(() => load(id), { question: id });
  useHeader({ title: data?.store.name ?? t('cons.store.title') });
  if (!data) return <PageState error={error} onRetry={reload} />;

  const { store, overview, units, settlements, coming, transfers } = data;
  const next = overview ? overview.next_count : store.next_reconcile_date;
  const onItsWay = Number((overview ?? store).in_transit_value ?? 0);
  const customerId = overview?.customer_id ?? store.customer_id;
  const card =
    !moduleRoutes || moduleRoutes.includes('/manage/customers')
      ? '/manage/customers/[id]'
      : moduleRoutes.includes('/field') && '/field/[id]';
  const people = joined(store.customer_name, overview?.expeditor_name);
  const params = { store: id };
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      <Panel>
        <View style={kit.row}>
          <IconTile icon="storefront-outline" tint="green" size={52} />
          <View style={kit.fill}>
            <Text style={kit.heading} numberOfLines={2}>
              {store.name}
            </Text>
            {people ? <Text style={kit.muted}>{people}</Text> : null}
            {next ? <Text style={kit.muted}>{t('mobile.dist.next_count', { date: fmtDate(next) })}</Text> : null}
          </View>
        </View>
      </Panel>
      <Figures across={onItsWay > 0 ? 3 : 2}>
        <Figure
          label={t('mobile.dist.deposit_value')}
          value={money(overview ? overview.on_shelf_value : storeValue(store))}
        />
        <Figure
          label={t('cons.store.on_hand_qty')}
          value={serverQty(overview ? overview.on_shelf_qty : store.on_hand_qty)}
        />
        {onItsWay > 0 && <Figure label={t('mobile.dist.in_transit')} value={money(onItsWay)} color={colors.primary} />}
      </Figures>
      <ActionGrid>
        {settles && (
          <ActionTile
            icon="clipboard-check-outline"
            label={
              settlements.some(({ status }) => EDITABLE.includes(status))
                ? t('mobile.dist.continue_settlement')
                : t('mobile.dist.settle_now')
            }
            onPress={() => router.navigate({ pathname: '/manage/distribution/settle', params })}
          />
        )}
        {manages && (
          <ActionTile
            icon="truck-outline"
            label={t('mobile.dist.deposit_out')}
            onPress={() => router.navigate({ pathname: '/manage/distribution/place', params })}
          />
        )}
        {manages && (
          <ActionTile
            icon="swap-horizontal"
            label={t('mobile.dist.move_short')}
            onPress={() => router.navigate({ pathname: '/manage/distribution/move', params })}
          />
        )}
        {customerId && card && (
          <ActionTile
            icon="account-outline"
            label={t('mobile.dist.customer_card')}
            onPress={() => router.navigate({ pathname: card, params: { id: customerId } })}
          />
        )}
      </ActionGrid>

      <SectionLabel>{t('mobile.dist.on_shelves')}</SectionLabel>
      {overview?.shelf.length ? (
        <Panel gap={0}>
          {overview.shelf.map((line) => (
            <ShelfRow key={line.product_id} line={line} unit={units.get(line.product_id) ?? ''} />
          ))}
        </Panel>
      ) : (
        <Text style={kit.muted}>{t('mobile.dist.no_stock')}</Text>
      )}
      <Section title={t('mobile.dist.in_transit_title')}>
        {coming.map((row) => (
          <ComingRow key={row.id} placement={row} customerId={settles ? customerId : null} />
        ))}
      </Section>
      <SectionLabel>{t('cons.settle.title')}</SectionLabel>
      {settlements.map((row) => (
        <SettlementRow key={row.id} settlement={row} />
      ))}
      {settlements.length === 0 && <Text style={kit.muted}>{t('cons.settle.empty')}</Text>}
      <Section title={t('mobile.dist.movements')}>
        {overview?.movements.map((row) => (
          <MovementRow
            key={`${row.kind} ${row.doc_id} ${row.at}`}
            movement={row}
            status={settlements.find((one) => one.id === row.doc_id)?.status ?? 'posted'}
          />
        ))}
      </Section>
      <Section title={t('mobile.dist.transfers')}>
        {transfers.map((row) => (
          <TransferRow key={row.id} transfer={row} storeId={id} />
        ))}
      </Section>
    </PageScroll>
  );
}

const Section = ({ title, children }: { title: string; children: ReactNode[] | undefined }) =>
  children?.length ? (
    <>
      <SectionLabel>{title}</SectionLabel>
      {children}
    </>
  ) : null;
