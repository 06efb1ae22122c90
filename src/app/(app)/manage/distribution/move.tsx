import { useDeferredValue, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fetchLocations } from '@/core/company/places';
import { FormSection, GoodsSearchBox } from '@/ui/form';
import { joined, serverQty } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { LineForm } from '@/ui/lineForm';
import { PageState } from '@/ui/pageState';
import { type PickerOption, SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { movedLines, searchedStock, type Typed, tooMuch } from '@/workspaces/distribution/move/lines';
import { MovedRow } from '@/workspaces/distribution/move/row';
import { useManagesDeposits } from '@/workspaces/distribution/rights';
import { createTransfer, fetchStockAt, fetchStores } from '@/workspaces/distribution/stores';

const SEARCH_ABOVE = 6;

async function load(store: string) {
  const [stores, places, stock] = await Promise.all([fetchStores(), fetchLocations(), fetchStockAt(store)]);
  return {
    stock,
    store: stores.find(({ id }) => id === store),
    places: places.filter((place) => place.active && !place.is_damaged_bucket),
    others: stores.filter(({ id, active }) => active && id !== store),
  };
}

export default function MoveStockScreen() {
  const { store } = useParams<{ store?: string }>();
  return <MoveStock key={store} from={store} />;
}

function MoveStock({ from }: { from: string | undefined }) {
  const { t } = useTranslation();
  const close = useClose(
    from ? { pathname: '/manage/distribution/store/[id]', params: { id: from } } : '/manage/distribution/stores',
  );
  const manages = useManagesDeposits();
  const record = useRecord(from ? () => load(from) : null, { focus: false, stays: true });
  const { data, error: loadError, reload, refuse } = record;
  const [to, setTo] = useState<string | null>(null);
  const [typed, setTyped] = useState<Typed>({});
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  useEffect(() => {
    if (from && manages) createTransfer.prepare(from);
  }, [from, manages]);

  const stock = data?.stock ?? [];
  const lines = movedLines(stock, typed);
  useAskBack(() => lines.length > 0);
  const save = () => {
    if (!from) return;
    if (!to) return refuse(t('cons.move.err_dest'));
    if (lines.length === 0) return refuse(t('cons.place.err_lines'));
    const more = tooMuch(lines)?.row;
    if (more) {
      return refuse(t('mobile.dist.more_than_on_hand', { name: more.product_name, qty: serverQty(more.qty_on_hand) }));
    }
    const transfer = {
      from_location_id: from,
      to_location_id: to,
      lines: lines.map(({ row: { product_id, product_name }, qty }) => ({ product_id, product_name, qty })),
    };
    return record.act('move', () => createTransfer(transfer), close);
  };

  const places: PickerOption[] = (data?.places ?? []).map(({ id, name }) => ({
    id,
    label: joined(name, t('cons.move.warehouses')),
    icon: 'warehouse',
  }));
  const stores: PickerOption[] = (data?.others ?? []).map(({ id, name }) => ({
    id,
    label: joined(name, t('cons.move.stores')),
    icon: 'storefront-outline',
    tint: 'green',
  }));
  return (
    <LineForm
      lines={
        from && !data && !loadError
          ? null
          : searchedStock(stock, shownQuery).map((row) => ({ key: row.product_id, row }))
      }
      row={({ key, row }) => (
        <MovedRow
          row={row}
          value={typed[key] ?? ''}
          onChange={(product, text) => setTyped((now) => ({ ...now, [product]: text }))}
          disabled={record.sending}
        />
      )}
      head={
        <FormSection
          icon="swap-horizontal"
          title={data?.store?.name ?? t('cons.store.title')}
          subtitle={data?.store?.customer_name ?? undefined}
        >
          <SelectField
            title={t('cons.move.dest')}
            captioned
            required
            icon="map-marker-outline"
            placeholder={t('cons.move.err_dest')}
            options={[...places, ...stores]}
            selectedId={to ?? undefined}
            onSelect={setTo}
            disabled={record.sending}
          />
        </FormSection>
      }
      add={
        <>
          <SectionLabel>{t('mobile.dist.on_shelves')}</SectionLabel>
          {stock.length > SEARCH_ABOVE && (
            <GoodsSearchBox inset placeholder={t('mobile.mgmt.catalog_search')} value={query} onChangeText={setQuery} />
          )}
        </>
      }
      empty={
        loadError && !data ? (
          <PageState inline error={loadError} onRetry={() => reload()} />
        ) : (
          t(stock.length > 0 ? 'mobile.ui.nothing_found' : 'mobile.dist.no_stock')
        )
      }
      error={record.refusal}
      button={
        <FooterButton
          label={joined(
            t('cons.move.submit'),
            lines.length > 0 && t('mobile.mgmt.items_count', { count: lines.length }),
          )}
          onPress={save}
          busy={record.busy !== null}
          disabled={!manages}
        />
      }
    />
  );
}
