import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { CustomersTab } from '@/workspaces/customers/priceList/customersTab';
import { createPriceEdits, hasNewPrice, type PriceEdits, typedSince } from '@/workspaces/customers/priceList/edits';
import { ProductsTab } from '@/workspaces/customers/priceList/productsTab';
import { ListSettingsSheet } from '@/workspaces/customers/priceList/settingsSheet';
import { fetchPriceLists } from '@/workspaces/customers/priceLists';

const TABS = ['products', 'customers'] as const;

function PriceListPage({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/customers/price-lists');
  const claims = useAuthStore((session) => session.claims);
  const editsPrices = hasPerm(claims, 'catalog.write');
  const { data: lists, reload } = useFresh(fetchPriceLists, { focus: false });
  const list = lists?.find((one) => one.id === id);
  const [tab, setTab] = useState<(typeof TABS)[number]>('products');
  const [edits] = useState(createPriceEdits); // here, so that a look at the customers loses no typed price
  useAskBack(() => hasNewPrice(edits));
  const [imports, setImports] = useState(0);
  const [settings, setSettings] = useState(false);
  const [before, setBefore] = useState<PriceEdits>({}); // what had been typed when the settings were opened
  const name = list?.name;
  useHeader({
    title: name ?? t('mobile.prices.lists_title'),
    headerBackTitle: t('mobile.common.back'), // short, to leave the name its room
    headerRight: () =>
      editsPrices &&
      name !== undefined && (
        <HeaderActions>
          <HeaderSquare
            icon="cog-outline"
            label={t('mobile.sales2.pl.settings')}
            onPress={() => {
              setBefore(edits.getState());
              setSettings(true);
            }}
          />
        </HeaderActions>
      ),
  });
  const readAgain = () => {
    setImports((n) => n + 1);
    reload();
  };
  const imported = () => {
    edits.setState(typedSince(before, edits.getState()), true);
    readAgain();
  };
  const deleted = () => {
    setSettings(false);
    close();
  };
  return (
    <View style={kit.page}>
      <View style={{ paddingHorizontal: 16, paddingVertical: 8 }}>
        <ChipSet
          options={TABS}
          value={tab}
          onChange={setTab}
          labelOf={(one) =>
            one === 'products'
              ? t('mobile.prices.tab_products', { n: list?.item_count ?? 0 })
              : t('mobile.prices.tab_customers', { n: list?.customer_count ?? 0 })
          }
          look="segment"
          tabs
        />
      </View>
      {tab === 'products' ? (
        <ProductsTab key={imports} listId={id} editable={editsPrices} edits={edits} reloadLists={reload} />
      ) : (
        <CustomersTab
          listId={id}
          lists={lists ?? []}
          editable={hasPerm(claims, 'customers.write')}
          reloadLists={reload}
        />
      )}
      {list && (
        <ListSettingsSheet
          visible={settings}
          list={list}
          onClose={() => setSettings(false)}
          onChanged={reload}
          onImported={imported}
          onUnsure={readAgain}
          onDeleted={deleted}
        />
      )}
    </View>
  );
}

export default function PriceListScreen() {
  const { id } = useParams<{ id: string }>();
  return id ? <PriceListPage key={id} id={id} /> : null;
}
