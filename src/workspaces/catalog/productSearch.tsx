import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Keyboard, Text, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { type ProductHit, searchProducts, searchProductsOnline } from '@/core/catalog';
import { timeLimit } from '@/core/timeLimit';
import { GoodsSearchBox } from '@/ui/form';
import { uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';

export type ProductSearchHit = ProductHit;
type Row = { id: string; name_az: string; barcode: string | null };

type FinderProps<T extends Row> = {
  search: (query: string) => Promise<T[]>;
  onPick: (hit: T) => void;
  /** Takes a code that was scanned or typed into the box; else it is only looked for. */
  onCode?: (code: string, isScanned: boolean) => void;
  placeholder: string;
  /** Nothing is looked for below so many letters. */
  least?: number;
  wait?: number;
  /** What was found stays until the next answer. */
  keep?: boolean;
  /** Looks again when this changes. */
  again?: number;
  /** Said when nothing was found. */
  none?: string;
  subOf: (hit: T) => string;
  priceOf?: (hit: T) => string;
  onActiveChange?: (active: boolean) => void;
  disabled?: boolean;
  /** Stands beside the box; what is found takes the whole width. */
  beside?: ReactNode;
};

/** Finds one product, wherever `search` looks. */
export function ProductFinder<T extends Row>({
  search,
  onPick,
  onCode,
  placeholder,
  least = 1,
  wait,
  keep,
  again = 0,
  none,
  subOf,
  priceOf,
  onActiveChange,
  disabled,
  beside,
}: FinderProps<T>) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const typed = text.trim();
  const found = useAnswer(() => search(typed), typed.length >= least ? `${again} ${typed}` : null, { wait, keep });

  const active = typed !== '';
  const report = useRef(onActiveChange);
  useEffect(() => {
    report.current = onActiveChange;
  });
  useEffect(() => report.current?.(active), [active]);

  const pick = (hit: T) => {
    setText('');
    Keyboard.dismiss();
    onPick(hit);
  };
  const hits = found.data ?? [];
  return (
    <>
      <View style={kit.row}>
        <View style={kit.fill}>
          <GoodsSearchBox
            placeholder={placeholder}
            accessibilityLabel={placeholder}
            value={text}
            onChangeText={setText}
            onCode={
              onCode &&
              ((code, isScanned) => {
                setText('');
                onCode(code, isScanned);
              })
            }
            editable={!disabled}
          />
        </View>
        {beside}
      </View>
      {found.busy && !found.data && <ActivityIndicator color={colors.primary} />}
      {found.error && <Notice tone="red" text={found.error} />}
      {found.data?.length === 0 && !found.busy && (
        <Text style={kit.muted}>{none ?? t('mobile.product_search.nothing')}</Text>
      )}
      {hits.length > 0 && (
        <Panel pad={0} gap={0} style={{ paddingHorizontal: 14 }}>
          {hits.map((hit, i) => (
            <InnerRow
              key={hit.id}
              first={i === 0}
              title={hit.name_az}
              sub={subOf(hit)}
              value={priceOf?.(hit)}
              right={<Icon name="plus-circle" size={24} color={colors.primary} />}
              onPress={() => pick(hit)}
            />
          ))}
        </Panel>
      )}
    </>
  );
}

const MOST = 20;
const WAIT = 5000; // for the server

/** The server's products; without an answer, those on the phone. */
async function find(query: string): Promise<ProductHit[]> {
  try {
    return await timeLimit(WAIT, (signal) => searchProductsOnline(query, MOST, signal));
  } catch (e) {
    if (isRefusal(e)) throw e;
  }
  const local = await searchProducts(query, MOST).catch(() => []);
  return local.map((p) => ({ ...p, unit: p.unit || null, cost_price: null }));
}

type Props = Pick<FinderProps<ProductHit>, 'onPick' | 'onCode' | 'onActiveChange' | 'disabled' | 'beside'>;

/** Finds one product by name or barcode. */
export function ProductSearch(props: Props) {
  const { t } = useTranslation();
  return (
    <ProductFinder
      {...props}
      search={find}
      least={2}
      placeholder={t('mobile.product_search.placeholder')}
      subOf={(hit) => [hit.barcode, hit.unit && uom(hit.unit)].filter(Boolean).join(' · ')}
    />
  );
}
