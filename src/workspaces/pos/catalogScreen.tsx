import { useNavigation, useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, ScrollView, StyleSheet, Text, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { findByBarcode, type LocalProduct, searchProducts } from '@/core/catalog';
import { refreshCatalog } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { FitText } from '@/ui/fitText';
import { SearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { PageState } from '@/ui/pageState';
import { ScanField } from '@/ui/scan';
import { returnScanFocus } from '@/ui/scanFocus';
import { useTextInput } from '@/ui/strayCodes';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { useCartStore, useSaleTotals } from './cart';
import { effectivePrice } from './pricing';
import { QuickItems } from './quickItems';

const MODES = ['scan', 'search'] as const;
const MOST = 50;
const MOMENT = 600; // ms between two taps that belong together

/** Products of the phone's own catalogue, scanned or searched into the basket. */
export function CatalogScreen() {
  const { t } = useTranslation();
  const { search } = useParams<{ search?: string }>();
  const [mode, setMode] = useState<(typeof MODES)[number]>(search === '1' ? 'search' : 'scan');
  const [text, setText] = useState('');
  const [missing, setMissing] = useState<string | null>(null);
  const addProduct = useCartStore((s) => s.addProduct);
  const box = useRef<TextInput>(null);
  const found = useLocalSearch(text);

  // Who taps twice means two pieces: the row stays under the finger, and what comes in its place takes no tap for a moment.
  const [taps, setTaps] = useState(0);
  const [resting, setResting] = useState(false);
  useEffect(() => {
    if (taps === 0) return;
    const timer = setTimeout(() => {
      setTaps(0);
      setText('');
      setResting(true);
    }, MOMENT);
    return () => clearTimeout(timer);
  }, [taps]);
  useEffect(() => {
    if (!resting) return;
    const timer = setTimeout(() => setResting(false), MOMENT);
    return () => clearTimeout(timer);
  }, [resting]);
  const type = (typed: string) => {
    setTaps(0);
    setText(taps > 0 && typed.startsWith(text) ? typed.slice(text.length) : typed); // the next search
  };

  const navigation = useNavigation();
  useEffect(() => {
    if (search !== '1') return;
    setMode('search');
    navigation.setParams({ search: undefined } as never); // the empty basket may ask for it again
  }, [search, navigation]);
  useEffect(() => {
    if (mode !== 'search') return;
    const timer = setTimeout(() => box.current?.focus(), 50);
    return () => clearTimeout(timer);
  }, [mode]);

  const add = (product: LocalProduct) => {
    addProduct(product);
    setMissing(null);
  };
  const scan = async (code: string) => {
    const product = await findByBarcode(code).catch(() => undefined);
    if (product) add(product);
    else if (product === null) setMissing(code);
  };
  // Who has found one product scans the next.
  const typing = useTextInput({ value: text, onChangeText: type, onSubmitEditing: returnScanFocus }, true);
  const searching = mode === 'search' && text.trim() !== '';
  const { bottom } = useSafeAreaInsets();
  return (
    <KeyboardRoom sink={bottom} style={kit.fill}>
      <View style={s.top}>
        <ChipSet
          options={MODES}
          value={mode}
          onChange={setMode}
          labelOf={(m) => t(m === 'scan' ? 'mobile.scan.mode_scanner' : 'mobile.pos.search_products')}
          iconOf={(m) => (m === 'scan' ? 'barcode-scan' : 'magnify')}
          look="segment"
          tabs
        />
        {mode === 'scan' ? (
          <ScanField hideToggle continuous onScan={scan} />
        ) : (
          <>
            <SearchBox
              ref={box}
              placeholder={t('mobile.pos.search_placeholder')}
              value={text}
              {...typing}
              autoCapitalize="none"
              autoCorrect={false}
              returnKeyType="search"
            />
            <ScanField unseen onScan={scan} />
          </>
        )}
        {missing !== null && <ErrorLine text={t('mobile.pos.not_in_catalog', { code: missing })} />}
      </View>
      <CatalogueState />
      {searching ? (
        <FlatList
          style={kit.fill}
          contentContainerStyle={s.results}
          data={found ?? []}
          keyExtractor={(product) => product.id}
          keyboardShouldPersistTaps="always"
          keyboardDismissMode="on-drag"
          onScrollEndDrag={returnScanFocus}
          renderItem={({ item, index }) => (
            <Result
              product={item}
              first={index === 0}
              onPick={() => {
                add(item);
                setTaps((n) => n + 1);
              }}
            />
          )}
          ListEmptyComponent={found ? <Text style={[kit.muted, s.none]}>{t('mobile.pos.no_matches')}</Text> : null}
        />
      ) : (
        <ScrollView style={kit.fill} keyboardShouldPersistTaps="handled" pointerEvents={resting ? 'none' : 'auto'}>
          <QuickItems onPick={add} />
        </ScrollView>
      )}
      <CartBar />
    </KeyboardRoom>
  );
}

/** A new phone has no products yet, and finds none before they have come. */
function CatalogueState() {
  const { t } = useTranslation();
  const none = useSyncStore((s) => s.productCount === 0);
  const syncing = useSyncStore((s) => s.syncing);
  const error = useSyncStore((s) => s.error);
  if (!none || (!syncing && !error)) return null;
  return (
    <>
      {syncing && <Text style={[kit.muted, s.none]}>{t('mobile.pos.catalog_loading')}</Text>}
      <PageState inline error={syncing ? null : error} onRetry={refreshCatalog} />
    </>
  );
}

const Result = ({ product, first, onPick }: { product: LocalProduct; first: boolean; onPick: () => void }) => (
  <InnerRow
    first={first}
    title={product.name_az}
    sub={product.barcode ?? undefined}
    value={money(effectivePrice(product))}
    right={<Icon name="plus-circle" size={26} color={colors.primary} />}
    onPress={onPick}
  />
);

/** What the phone finds for the text; null until the first answer. One search runs at a time, then the newest text. */
function useLocalSearch(text: string): LocalProduct[] | null {
  const [found, setFound] = useState<LocalProduct[] | null>(null);
  const newest = useRef('');
  const running = useRef(false);
  const catalogue = useSyncStore((s) => s.productCount); // on a new phone it arrives a moment later
  const typed = text.trim();
  const question = typed && `${catalogue} ${typed}`;
  useEffect(() => {
    newest.current = question;
    if (question === '') return setFound(null);
    if (running.current) return;
    running.current = true;
    (async () => {
      for (let asked = ''; newest.current !== '' && asked !== newest.current; ) {
        asked = newest.current;
        const products = await searchProducts(asked.slice(asked.indexOf(' ') + 1), MOST).catch(() => null);
        if (products && asked === newest.current) setFound(products);
      }
      running.current = false;
    })();
  }, [question]);
  return found;
}

function CartBar() {
  const { t } = useTranslation();
  const router = useRouter();
  const filled = useCartStore((s) => s.lines.length > 0);
  const { itemCount: count, grandTotal } = useSaleTotals();
  const { bottom } = useSafeAreaInsets();
  if (!filled) return null;
  return (
    <View style={[s.bar, { paddingBottom: 10 + bottom }]}>
      <View>
        <Icon name="cart-outline" size={28} color={colors.text} />
        <View style={s.badge}>
          <Text style={s.count}>{count}</Text>
        </View>
      </View>
      <View style={kit.fill}>
        <Text style={kit.muted}>{t('mobile.pos.items_count', { count })}</Text>
        <FitText style={s.total}>{money(grandTotal)}</FitText>
      </View>
      <Button size="l" label={t('mobile.pos.view_cart')} onPress={() => router.navigate('/pos/cart')} />
    </View>
  );
}

const s = StyleSheet.create({
  top: { gap: 10, paddingHorizontal: 16, paddingBottom: 12 },
  results: { paddingHorizontal: 16, paddingBottom: 16 },
  none: { textAlign: 'center', paddingTop: 32 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingTop: 10,
    borderTopWidth: 1,
    borderTopColor: colors.border,
    backgroundColor: colors.footer,
  },
  badge: {
    position: 'absolute',
    top: -7,
    right: -10,
    minWidth: 20,
    height: 20,
    borderRadius: 10,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  count: { ...fonts.bodyBold, fontSize: 12, color: colors.primaryText },
  total: { ...kit.amount, fontSize: 19 },
});
