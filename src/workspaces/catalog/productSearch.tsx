import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Keyboard, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { type ProductHit, searchProducts, searchProductsOnline } from '@/core/catalog';
import { SearchBox } from '@/ui/form';
import { uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';

export type ProductSearchHit = ProductHit;
type Found = { hits: ProductHit[]; message: string | null };

const MOST = 20;
const WAIT = 300;

/** The server's products; without an answer, those on the phone. */
async function find(query: string): Promise<Found> {
  try {
    return { hits: await searchProductsOnline(query, MOST), message: null };
  } catch (e) {
    if (e instanceof ApiError) return { hits: [], message: e.message };
  }
  const local = await searchProducts(query, MOST).catch(() => []);
  return { hits: local.map((p) => ({ ...p, unit: p.unit || null, cost_price: null })), message: null };
}

type Props = {
  onPick: (hit: ProductHit) => void;
  onActiveChange?: (active: boolean) => void;
  disabled?: boolean;
  /** Stands beside the box; what is found takes the whole width. */
  beside?: ReactNode;
};

/** Finds one product by name or barcode. */
export function ProductSearch({ onPick, onActiveChange, disabled, beside }: Props) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [found, setFound] = useState<Found | null>(null);
  const asked = useRef(0); // only the search of the newest text is shown
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const typed = text.trim();
  const searches = typed.length >= 2;

  const active = typed !== '';
  const report = useRef(onActiveChange);
  useEffect(() => {
    report.current = onActiveChange;
  });
  useEffect(() => report.current?.(active), [active]);
  useEffect(() => () => clearTimeout(timer.current), []);

  const change = (next: string) => {
    const mine = ++asked.current;
    clearTimeout(timer.current);
    setText(next);
    setFound(null);
    if (next.trim().length < 2) return;
    timer.current = setTimeout(async () => {
      const result = await find(next.trim());
      if (mine === asked.current) setFound(result);
    }, WAIT);
  };
  const pick = (hit: ProductHit) => {
    change('');
    Keyboard.dismiss();
    onPick(hit);
  };

  return (
    <>
      <View style={kit.row}>
        <View style={kit.fill}>
          <SearchBox
            placeholder={t('mobile.product_search.placeholder')}
            accessibilityLabel={t('mobile.product_search.placeholder')}
            value={text}
            onChangeText={change}
            editable={!disabled}
          />
        </View>
        {beside}
      </View>
      {searches && !found && <ActivityIndicator color={colors.primary} />}
      {found?.message && <Notice tone="red" text={found.message} />}
      {found && !found.message && found.hits.length === 0 && (
        <Text style={kit.muted}>{t('mobile.product_search.nothing')}</Text>
      )}
      {found && found.hits.length > 0 && (
        <Panel pad={0} gap={0} style={{ paddingHorizontal: 14 }}>
          {found.hits.map((hit, i) => (
            <InnerRow
              key={hit.id}
              first={i === 0}
              title={hit.name_az}
              sub={[hit.barcode, hit.unit && uom(hit.unit)].filter(Boolean).join(' · ')}
              right={<Icon name="plus-circle" size={24} color={colors.primary} />}
              onPress={() => pick(hit)}
            />
          ))}
        </Panel>
      )}
    </>
  );
}
