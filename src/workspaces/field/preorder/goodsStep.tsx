import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardRoom } from '@/platform/keyboard';
import { FootSum } from '@/ui/footSum';
import { GoodsSearchBox } from '@/ui/form';
import { joined, qty } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { FilterChips } from '@/ui/listKit';
import { SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import { ProductRow } from './productRow';
import { Progress } from './progress';
import { piecesOf, priceOf } from './rules';
import type { PreOrder } from './usePreOrder';

type Tab = 'all' | 'order';
type Props = {
  order: PreOrder;
  tab: Tab | null;
  onTab: (tab: Tab) => void;
  error: string | null;
  onContinue: () => void;
};

/** What is ordered, and how much of it. */
export function GoodsStep({ order, tab: chosen, onTab, error, onContinue }: Props) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { draft, lines, warehouses, prices, mayOverride } = order;
  const tab = chosen ?? (order.start ? 'order' : 'all'); // an order to start from shows what it holds
  const failed = order.loadError !== null && order.isCopy && !order.start;
  const count = lines.length + draft.carried.length;
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.fill}>
      <ListFrame
        items={order.loading ? null : tab === 'order' ? draft.products : order.found}
        keyOf={({ id }) => id}
        row={(product) => (
          <ProductRow
            product={product}
            value={draft.qty[product.id]}
            price={priceOf(draft, product, { prices, mayOverride })}
            discount={draft.discounts[product.id]}
            currency={draft.currency}
            left={order.leftOf(product.id)}
            customerPrice={prices[product.id]}
            onQty={order.setQty}
          />
        )}
        head={
          <>
            <Progress step={1} />
            {order.name !== '' && <Text style={kit.heading}>{order.name}</Text>}
            {order.priceList && (
              <View style={kit.wrap}>
                <Pill label={t('mobile.prices.list_is', { name: order.priceList })} tone="blue" />
              </View>
            )}
            {warehouses.length > 1 && (
              <SelectField
                title={t('custpage.ret.warehouse')}
                icon="warehouse"
                options={warehouses.map(({ id, name }) => ({ id, label: name }))}
                selectedId={draft.warehouse}
                onSelect={(warehouse) => warehouse && order.change({ warehouse })}
              />
            )}
            <GoodsSearchBox
              inset
              placeholder={t('mobile.field.stock_search')}
              value={order.query}
              onChangeText={(query) => {
                order.setQuery(query);
                if (tab !== 'all') onTab('all'); // that is where the search looks
              }}
            />
            <FilterChips<Tab>
              value={tab}
              onChange={onTab}
              options={[
                { key: 'all', label: t('mobile.portal.all_products') },
                { key: 'order', label: t('mobile.portal.in_order', { count }) },
              ]}
            />
          </>
        }
        error={order.loadError}
        errorAbove={!failed}
        onRefresh={failed ? order.retry : undefined}
        empty={t('mgrdash.empty')}
      />
      <FootSum
        error={error}
        text={joined(t('mobile.mgmt.items_count', { count }), lines.length > 0 && qty(piecesOf(lines)))}
        total={amountsOf({ currency_code: draft.currency })(order.total)}
      />
      <FooterButton label={t('mobile.field.continue')} disabled={count === 0 || order.loading} onPress={onContinue} />
    </KeyboardRoom>
  );
}
