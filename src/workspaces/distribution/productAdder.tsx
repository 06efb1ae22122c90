import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { findByBarcode, lookupByBarcode, searchProducts } from '@/core/catalog';
import { useSyncStore } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { money } from '@/ui/format';
import { numberOf, type Typed } from '@/ui/numbers';
import { ScanField } from '@/ui/scan';
import { useScanQueue } from '@/ui/scanQueue';
import { Square } from '@/ui/square';
import { ProductFinder } from '@/workspaces/catalog/productSearch';
import { MissedCodes } from '@/workspaces/inventory/missedCodes';

export type PickedProduct = { id: string; name: string; barcode: string | null; unit: string; price: number };
type Known = { id: string; name_az: string; barcode?: unknown; unit?: unknown; sale_price?: unknown };

const MOST = 20;
const WAIT = 5000;

const picked = ({ id, name_az, barcode, unit, sale_price }: Known): PickedProduct => ({
  id,
  name: name_az,
  barcode: (barcode as string | null) ?? null,
  unit: (unit as string | null) ?? '',
  price: numberOf(sale_price as Typed),
});

/** The phone's own catalogue answers at once; the server is asked only for what that lacks. */
async function byCode(code: string): Promise<Known | null> {
  const local = await findByBarcode(code).catch(() => null);
  return local ?? timeLimit(WAIT, (signal) => lookupByBarcode(code, signal)).catch(() => null);
}

type Props = {
  /** Called for each pick and each scan, also when the product has come before. */
  onAdd: (product: PickedProduct) => void;
  /** How many scans are still being looked up, for a button that must not miss them. */
  onWaiting?: (scans: number) => void;
  /** Called for a scan that no product has. */
  onMissing?: (code: string) => void;
  disabled?: boolean;
};

/** Finds products for a document's lines by typing or scanning. */
export function ProductAdder({ onAdd, onWaiting, onMissing, disabled }: Props) {
  const { t } = useTranslation();
  const catalogue = useSyncStore((s) => s.productCount); // on a new phone it arrives a moment later
  const syncing = useSyncStore((s) => s.syncing);
  const [scans, setScans] = useState(false);
  const [missed, setMissed] = useState<readonly string[]>([]);
  const form = useRef({ onAdd, onMissing }); // a slow look-up is over when the form has other lines already
  useLayoutEffect(() => {
    form.current = { onAdd, onMissing };
  });
  const { waiting, take } = useScanQueue(async (code) => {
    const product = await byCode(code);
    if (product) return form.current.onAdd(picked(product));
    setMissed((codes) => [...codes, code]);
    form.current.onMissing?.(code);
  });
  useEffect(() => onWaiting?.(waiting.length), [onWaiting, waiting.length]);
  return (
    <>
      <ProductFinder
        search={(query) => searchProducts(query, MOST)}
        wait={0}
        keep
        again={catalogue}
        none={catalogue === 0 && syncing ? t('mobile.pos.catalog_loading') : undefined}
        placeholder={t('mobile.product_search.placeholder')}
        subOf={(hit) => hit.barcode ?? ''}
        priceOf={(hit) => money(hit.sale_price)}
        onPick={(hit) => onAdd(picked(hit))}
        onCode={(code, isScanned) => {
          if (isScanned) setScans(true); // who scans into the search scans on, also after a product was picked by its name
          take(code);
        }}
        disabled={disabled}
        beside={
          <Square
            icon={scans ? 'close' : 'barcode-scan'}
            name={t('mobile.inventory.scan_short')}
            on={scans}
            onPress={() => setScans(!scans)}
          />
        }
      />
      {scans && <ScanField onScan={take} paused={disabled} />}
      <MissedCodes
        title={t('mobile.inv2.lines.missed')}
        codes={missed}
        onDrop={(at) => setMissed((codes) => codes.filter((_, i) => i !== at))}
        onRetry={() => {
          take(...missed);
          setMissed([]);
        }}
        disabled={disabled}
      />
    </>
  );
}
