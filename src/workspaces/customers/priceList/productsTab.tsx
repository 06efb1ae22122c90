import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';
import type { Amount } from '@/core/amount';
import { searchProducts } from '@/core/catalog';
import { lookNow, ToldError } from '@/core/sendOnce';
import { useSyncStore } from '@/core/syncStore';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { GoodsSearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { MineAgain } from '@/ui/mineAgain';
import { MoneyField } from '@/ui/numberField';
import { isNoPrice } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { useRecord } from '@/ui/useRecord';
import { fetchPriceListItems, type PriceListItem, savePriceListItems } from '../priceLists';
import {
  changesOf,
  difference,
  isValid,
  type PriceEditStore,
  type PriceEdits,
  priceOf,
  typedSince,
  writtenPrice,
  yieldTo,
} from './edits';

const MOST = 80;
type ProductRow = { id: string; name: string; code: string | null; base: number };
type Props = { listId: string; editable: boolean; edits: PriceEditStore; reloadLists: () => void };

/** The prices of a list; a search shows all products, and a typed price puts one on the list. */
export function ProductsTab({ listId, editable, edits, reloadLists }: Props) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const saved = useRef<PriceEdits>(null); // until the prices are here, the typed ones are the only true ones
  const [mine, setMine] = useState<PriceEdits>({}); // typed, but a colleague's newer price shows
  const givesWay = (items: readonly PriceListItem[], sent?: PriceEdits) => {
    const yielded = yieldTo(items, edits, sent);
    if (Object.keys(yielded).length === 0) return false;
    setMine((last) => ({ ...last, ...yielded }));
    return true;
  };
  const load = async () => {
    const sent = saved.current;
    const items = await fetchPriceListItems(listId);
    if (sent) edits.setState(typedSince(sent, edits.getState()), true);
    saved.current = null;
    givesWay(items, sent ?? undefined);
    return items;
  };
  const { data: items, ...record } = useRecord(load, { focus: false });
  const [query, setQuery] = useState('');
  const typed = query.trim();
  const search = async () =>
    (await searchProducts(typed, MOST).catch(() => [])).map(
      (p): ProductRow => ({ id: p.id, name: p.name_az, code: p.barcode, base: p.sale_price }),
    );
  const catalogue = useSyncStore((s) => s.productCount); // on a new phone it arrives a moment later
  const found = useAnswer(search, typed ? `${catalogue} ${typed}` : null, { wait: 200, keep: true });
  const edited = useStore(edits, (all) => Object.keys(all).length);
  const valid = useStore(edits, (all) => Object.values(all).every(isValid));

  const stored = new Map(items?.map((item) => [item.product_id, item.price]));
  const own = items?.map(
    (p): ProductRow => ({ id: p.product_id, name: p.name, code: p.code, base: +(p.base_price ?? 0) }),
  );
  const rows = (own && found.data) ?? own ?? null;
  const save = () => {
    const sent = edits.getState();
    return record.act(
      'save',
      async () => {
        if (givesWay(await lookNow(() => fetchPriceListItems(listId)))) throw new ToldError(t('mobile.common.changed'));
        return savePriceListItems(listId, changesOf(sent));
      },
      () => {
        saved.current = sent;
        setMine({});
        reloadLists();
      },
    );
  };
  const showMine = () => {
    edits.setState({ ...mine, ...edits.getState() });
    setMine({});
  };
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.fill}>
      <ListFrame
        items={rows}
        keyOf={(row) => row.id}
        row={(row) => <PriceRow {...row} price={stored.get(row.id)} edits={edits} editable={editable} />}
        head={
          <>
            <GoodsSearchBox
              inset
              placeholder={t('mobile.prices.product_search')}
              value={query}
              onChangeText={setQuery}
            />
            {editable && <PriceForAll rows={rows ?? []} ready={!found.busy} edits={edits} />}
          </>
        }
        error={record.refusal ?? record.error}
        errorAbove={rows !== null}
        empty={t(typed ? 'mobile.prices.no_products' : 'mobile.prices.list_empty')}
        refreshing={record.refreshing}
        onRefresh={() => {
          reloadLists();
          return record.reload(true);
        }}
        foot={rows && <Text style={kit.muted}>{t('mobile.prices.products_hint')}</Text>}
      />
      <MineAgain inset record={{ showMine: Object.keys(mine).length > 0 ? showMine : null }} />
      {editable && edited > 0 && (
        <FooterButton
          label={t('mobile.prices.save_items', { n: edited })}
          disabled={!valid}
          busy={record.busy !== null}
          onPress={save}
        />
      )}
    </KeyboardRoom>
  );
}

/** Fills the same price into every row that is shown. */
function PriceForAll({ rows, ready, edits }: { rows: readonly ProductRow[]; ready: boolean; edits: PriceEditStore }) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const price = priceOf(text);
  return (
    <View style={kit.row}>
      <Text style={[kit.text, kit.fill]}>{t('mobile.prices.all_price')}</Text>
      <MoneyField
        accessibilityLabel={t('mobile.prices.all_price')}
        terse
        isBad={isNoPrice}
        placeholder="0,00"
        value={text}
        onChange={setText}
        style={styles.price}
      />
      <Button
        label={t('mobile.prices.apply', { n: rows.length })}
        look="soft"
        disabled={!(price >= 0) || rows.length === 0 || !ready}
        onPress={() => edits.setState(Object.fromEntries(rows.map(({ id }) => [id, writtenPrice(price)])))}
      />
    </View>
  );
}

type PriceRowProps = ProductRow & { price: Amount | undefined; edits: PriceEditStore; editable: boolean };

function PriceRow({ id, name, code, base, price, edits, editable }: PriceRowProps) {
  const { t } = useTranslation();
  const edit = useStore(edits, (all) => all[id]);
  const text = edit ?? String(price ?? '');
  const gap = difference(text, base);
  return (
    <View style={[styles.row, edit !== undefined && styles.edited]}>
      <View style={styles.texts}>
        <Text style={kit.strong} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>
          {[t('mobile.prices.base_short', { price: money(base) }), code].filter(Boolean).join(' · ')}
          {gap && (
            <>
              {' · '}
              <Text style={{ color: TINT[gap.lower ? 'red' : 'green'].fg }}>{gap.text}</Text>
            </>
          )}
        </Text>
      </View>
      <MoneyField
        accessibilityLabel={name}
        terse
        isBad={isNoPrice}
        placeholder="—"
        editable={editable}
        value={text}
        onChange={(next) => edits.setState({ [id]: next })}
        style={styles.price}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { ...kit.card, ...kit.row, borderRadius: 14, paddingHorizontal: 12, paddingVertical: 9 },
  edited: { borderColor: TINT.orange.fg },
  texts: { flex: 1, gap: 2 },
  price: { width: 92, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
