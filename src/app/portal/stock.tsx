import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchDeposit, fetchDepositTotals, type PortalDepositRow } from '@/core/portal';
import { SearchBox } from '@/ui/form';
import { joined, money, NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { plain, portalError } from '@/workspaces/portal/shared';

const FEW = 8; // rows that need no search

/** The rows of each store, in the order in which the stores first appear. */
const byStore = (rows: readonly PortalDepositRow[]) => {
  const stores = new Map<string, PortalDepositRow[]>();
  for (const row of rows) stores.set(row.store_id, [...(stores.get(row.store_id) ?? []), row]);
  return [...stores.values()];
};

const load = async () => {
  const [rows, totals] = await Promise.all([fetchDeposit(), fetchDepositTotals().catch(() => null)]);
  return { rows, totals };
};

export default function PortalStock() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(load, { errorText: portalError });
  const [query, setQuery] = useState('');
  const sought = plain(query.trim());
  const stores = byStore((data?.rows ?? []).filter((row) => plain(row.product_name).includes(sought)));
  const isEmpty = data?.rows.length === 0;
  const totals = isEmpty ? null : data?.totals;
  return (
    <LongPage
      error={error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      waits={data === null}
      empty={isEmpty ? t('portal.no_deposit') : ''}
      head={
        data && (
          <>
            <Notice tone="blue" icon="information-outline" text={t('mobile.portal.stock_note')} />
            {data.rows.length > FEW && (
              <SearchBox placeholder={t('portal.search_products')} value={query} onChangeText={setQuery} />
            )}
          </>
        )
      }
      foot={
        totals && (
          <Panel>
            <View style={kit.row}>
              <Text style={[kit.muted, kit.fill]}>
                {joined(t('mgrdash.total'), `${t('portal.qty_label')}: ${serverQty(totals.qty)}`)}
              </Text>
              <Text style={kit.heading}>{money(totals.value)}</Text>
            </View>
          </Panel>
        )
      }
    >
      {stores.map((rows) => (
        <Rows
          key={rows[0].store_id}
          title={rows[0].store_name}
          right={<IconTile icon="storefront-outline" tint="green" size={32} />}
          rows={rows}
          row={({ product_name, on_hand, unit_price, value }, first) => (
            <InnerRow
              first={first}
              title={product_name || NONE}
              sub={`${serverQty(on_hand)} × ${money(unit_price)}`}
              value={money(value)}
            />
          )}
        />
      ))}
    </LongPage>
  );
}
