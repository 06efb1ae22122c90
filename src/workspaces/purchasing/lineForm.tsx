import { type ReactElement, type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ProductHit } from '@/core/catalog';
import { KeyboardRoom } from '@/platform/keyboard';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { ScanField } from '@/ui/scan';
import { useScanQueue } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { ProductSearch } from '../catalog/productSearch';

/** What has come of the last scan or choice. */
export type Banner = { text: string; bad?: boolean } | null;

type AddGoodsProps = {
  title: string;
  subtitle: string;
  scanLabel: string;
  onPick: (product: ProductHit) => void;
  /** Puts what was scanned on the form; it handles its own failures. */
  onScan: (code: string) => Promise<unknown>;
  /** How many scans are still being looked up, for a button that must not miss them. */
  onWaiting: (scans: number) => void;
  /** The products of the scales are on their way. */
  loadingScales: boolean;
  locked: boolean;
  /** What was scanned before waits, too. A save that needs those scans only locks. */
  held: boolean;
  children?: ReactNode;
};

/** How products get onto a form: searched for, or scanned one after another. */
export function AddGoods({ title, subtitle, scanLabel, onPick, onScan, onWaiting, locked, held, ...p }: AddGoodsProps) {
  const { t } = useTranslation();
  const [typing, setTyping] = useState(false);
  const scans = useScanQueue(onScan, held);
  const waiting = scans.waiting.length;
  useEffect(() => onWaiting(waiting), [onWaiting, waiting]);
  return (
    <FormSection icon="barcode-scan" title={title} subtitle={subtitle}>
      <ProductSearch onPick={onPick} onActiveChange={setTyping} disabled={locked} />
      <ScanField label={scanLabel} onScan={scans.take} paused={typing || locked} />
      {waiting > 0 && (
        <Text style={kit.muted}>
          {p.loadingScales ? t('mobile.purchasing.loading_scales') : t('mobile.count.looking_up', { count: waiting })}
        </Text>
      )}
      {p.children}
    </FormSection>
  );
}

type Props<L> = {
  lines: readonly L[];
  row: (line: L) => ReactElement;
  /** Above what adds goods. */
  head: ReactNode;
  add: ReactNode;
  banner: Banner;
  /** Above the lines. */
  tally?: ReactNode;
  empty: string;
  /** Below the lines. */
  end?: ReactNode;
  error: string | null;
  /** The bar at the bottom of the page. */
  button: ReactNode;
};

/** The frame of a form with many lines, the newest on top. What was scanned comes into view. */
export function LineForm<L extends { key: string }>({ lines, row, head, add, banner, ...p }: Props<L>) {
  const { bottom } = useSafeAreaInsets();
  const list = useRef<FlatList>(null);
  const top = useRef(0);
  useEffect(() => {
    if (banner) list.current?.scrollToOffset({ offset: top.current + 10 });
  }, [banner]);
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.page}>
      <ListFrame
        ref={list}
        keepsFocus
        items={lines}
        keyOf={({ key }) => key}
        row={row}
        head={
          <>
            <View style={s.column} onLayout={(e) => (top.current = e.nativeEvent.layout.height)}>
              {head}
            </View>
            {add}
            {banner && <Notice tone={banner.bad ? 'red' : 'green'} text={banner.text} />}
            {p.tally}
          </>
        }
        empty={p.empty}
        foot={p.end}
      />
      {p.error && (
        <View style={s.error}>
          <ErrorLine text={p.error} />
        </View>
      )}
      {p.button}
    </KeyboardRoom>
  );
}

const s = StyleSheet.create({
  column: { gap: 10 },
  error: { paddingHorizontal: 16, paddingVertical: 8 },
});
