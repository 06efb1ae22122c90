import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ErrorLine } from '@/ui/errorLine';
import { money, serverQty, uom } from '@/ui/format';
import { Group, Grouped, MoreButton } from '@/ui/groupedList';
import { HeaderPill } from '@/ui/header';
import { Icon } from '@/ui/icon';
import { InfoGrid } from '@/ui/infoGrid';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { kindText, movementSub } from '@/workspaces/inventory/ledger';
import {
  fetchProductMovements,
  fetchStockCard,
  type ProductStockCard,
  type StockMovement,
} from '@/workspaces/inventory/stock';

/** Where a product lies, and what has come and gone. */
export default function StockDetailScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const adjusts = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  const card = useFresh(() => fetchStockCard(id), { question: id });
  const ledger = usePaged((offset) => fetchProductMovements(id, offset), id);
  const product = card.data?.product;
  useHeader({
    title: product?.name_az ?? t('mobile.inv2.sd.title'),
    headerRight: () =>
      product && adjusts ? (
        <HeaderPill
          icon="pencil-outline"
          label={t('mobile.inv2.sd.adjust')}
          onPress={() => router.navigate({ pathname: '/manage/inventory/adjust', params: { product_id: product.id } })}
        />
      ) : null,
  });
  const refresh = () => {
    card.reload(true);
    ledger.reload(true);
  };
  if (!card.data) return <PageState error={card.error} onRetry={async () => refresh()} />;

  const { unit } = card.data.product;
  const [first, last] = [ledger.items?.[0], ledger.items?.at(-1)];
  return (
    <ListFrame
      items={ledger.items}
      keyOf={(row) => row.id}
      gap={0}
      row={(row) => (
        <Grouped first={row === first} last={row === last}>
          <LedgerRow row={row} unit={unit} first={row === first} />
        </Grouped>
      )}
      head={<Head card={card.data} />}
      error={card.error ?? ledger.error}
      errorAbove
      empty={t('mobile.inv2.sd.empty')}
      refreshing={card.refreshing || ledger.refreshing}
      onRefresh={refresh}
      foot={
        <>
          {ledger.moreError && <ErrorLine text={ledger.moreError} />}
          <MoreButton
            label={t('mobile.inv2.sd.load_more')}
            shown={ledger.items?.length ?? 0}
            total={ledger.total}
            busy={ledger.loadingMore}
            onPress={ledger.loadMore}
          />
        </>
      }
    />
  );
}

function Head({ card: { product, total_qty, stock } }: { card: ProductStockCard }) {
  const { t } = useTranslation();
  const withUnit = (qty: Parameters<typeof serverQty>[0]) => `${serverQty(qty)} ${uom(product.unit)}`;
  return (
    <>
      <Panel gap={12}>
        <Text style={kit.heading}>{product.name_az}</Text>
        <InfoGrid
          items={[
            [
              t('stock_detail.total_qty'),
              <Text key="total" style={s.total}>
                {withUnit(total_qty)}
              </Text>,
            ],
            [t('stock_detail.barcode'), product.barcode],
            ...(product.cost_price === null
              ? []
              : [[t('stock_detail.cost_price'), money(product.cost_price)] as const]),
            [t('stock_detail.sale_price'), money(product.sale_price)],
            [t('stock_detail.vat'), `${Number(product.vat_rate)}%`],
            [
              t('stock_detail.reorder_threshold'),
              product.reorder_threshold == null ? '—' : withUnit(product.reorder_threshold),
            ],
          ]}
        />
      </Panel>
      <SectionLabel>{t('stock_detail.by_location')}</SectionLabel>
      <Group>
        {stock.length === 0 && <Text style={[kit.muted, s.none]}>{t('mobile.inv2.sd.empty')}</Text>}
        {stock.map(({ location_id, location_name, qty_on_hand, pending_receipt }, i) => (
          <InnerRow
            key={location_id}
            first={i === 0}
            title={location_name}
            sub={
              Number(pending_receipt) > 0
                ? t('mobile.inv2.sd.pending', { qty: serverQty(pending_receipt), unit: uom(product.unit) })
                : undefined
            }
            value={withUnit(qty_on_hand)}
            color={Number(qty_on_hand) < 0 ? colors.danger : undefined}
          />
        ))}
      </Group>
      <SectionLabel>{t('stock_detail.history')}</SectionLabel>
    </>
  );
}

function LedgerRow({ row, unit, first }: { row: StockMovement; unit: string; first: boolean }) {
  const { t } = useTranslation();
  const isIn = row.direction === 'in';
  const color = isIn ? TINT.green.fg : colors.danger;
  return (
    <InnerRow
      first={first}
      lead={<Icon name={isIn ? 'arrow-down' : 'arrow-up'} size={22} color={color} />}
      title={kindText(row)}
      right={
        <View style={s.end}>
          <Text style={[kit.amount, { color }]}>{`${isIn ? '+' : '−'}${serverQty(row.qty)} ${uom(unit)}`}</Text>
          {row.line_total != null && <Text style={kit.muted}>{money(row.line_total)}</Text>}
        </View>
      }
    >
      <Text style={kit.muted}>{movementSub(row)}</Text>
      {row.opening_fix && <Text style={s.warning}>{t('mobile.inv2.sd.opening_fix_hint')}</Text>}
    </InnerRow>
  );
}

const s = StyleSheet.create({
  total: { ...fonts.bodyBold, fontSize: 20, color: colors.text },
  none: { paddingVertical: 16, textAlign: 'center' },
  end: { alignItems: 'flex-end', maxWidth: '42%' },
  warning: { ...fonts.body, fontSize: 13.5, color: colors.warning },
});
