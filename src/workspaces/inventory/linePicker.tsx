import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Icon } from '@/ui/icon';
import { ScanField } from '@/ui/scan';
import { useScanQueue } from '@/ui/scanQueue';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { ProductSearch } from '@/workspaces/catalog/productSearch';
import { productByCode, type ScannedProduct } from '@/workspaces/catalog/scanned';
import { MissedCodes } from './missedCodes';

export type PickedProduct = ScannedProduct;
/** How many are being looked up, and of how many the product is not known. */
export type Scans = { waiting: number; missed: number };
export const NO_SCANS: Scans = { waiting: 0, missed: 0 };
export type OnPick = (product: PickedProduct) => boolean;
type Props = {
  /** Tells whether the document has taken it. Else a scanned one stays listed: its message goes with the next scan. */
  onPick: OnPick;
  disabled?: boolean;
  /** For buttons that must not miss a scan. */
  onScans: (scans: Scans) => void;
};

/** Puts products on a document of the stock: searched for, or scanned one after another. */
export function LinePicker({ onPick, disabled = false, onScans }: Props) {
  const { t } = useTranslation();
  const [typing, setTyping] = useState(false);
  const [open, setOpen] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const [missed, setMissed] = useState<readonly string[]>([]);
  const scans = useScanQueue(async (code) => {
    setMessage(null);
    const found = await productByCode(code).then(
      (product) => product ?? t('mobile.inv2.lines.not_found', { code }),
      (e) => errorText(e, { none: () => t('mobile.inv2.lines.lookup_failed', { code }) }),
    );
    if (typeof found === 'string') setMessage(found);
    else if (onPick(found)) return;
    setMissed((codes) => [...codes, code]);
  }, disabled);
  const waiting = scans.waiting.length;
  const { length } = missed;
  useEffect(() => onScans({ waiting, missed: length }), [onScans, waiting, length]);
  return (
    <View style={s.column}>
      <ProductSearch
        onPick={(hit) => {
          setMessage(null);
          onPick(hit);
        }}
        onCode={(code, isScanned) => {
          if (isScanned) setOpen(true); // who scans into the search scans on, also after a product was picked by its name
          scans.take(code);
        }}
        onActiveChange={setTyping}
        disabled={disabled}
        beside={
          <Tap
            name={t('mobile.inv2.lines.scan')}
            on={open}
            disabled={disabled}
            onPress={() => setOpen(!open)}
            style={s.scan}
          >
            <Icon name={open ? 'close' : 'barcode-scan'} size={22} color={colors.primary} />
          </Tap>
        }
      />
      {open && <ScanField onScan={scans.take} paused={typing || disabled} />}
      {message && <ErrorLine text={message} />}
      <MissedCodes
        title={t('mobile.inv2.lines.missed')}
        codes={missed}
        onDrop={(at) => {
          setMessage(null);
          setMissed((codes) => codes.filter((_, i) => i !== at));
        }}
        onRetry={() => {
          scans.take(...missed);
          setMissed([]);
        }}
        disabled={disabled}
      />
    </View>
  );
}

const s = StyleSheet.create({
  column: { gap: 10 },
  scan: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.headerPill,
    borderRadius: 12,
  },
});
