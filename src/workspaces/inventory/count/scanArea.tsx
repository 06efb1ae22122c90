import { useRouter } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { errorText } from '@/ui/errors';
import { qty } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { codeEnd, ScanField } from '@/ui/scan';
import { useScanQueue } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { ProductSearch } from '@/workspaces/catalog/productSearch';
import { productByCode, type ScannedProduct } from '@/workspaces/catalog/scanned';
import { MissedCodes } from '../missedCodes';
import { parseNum } from './rows';
import { type Prompt, PromptSheet, UnknownSheet } from './scanSheets';
import type { CountItem, CountSession } from './session';
import { createUnknown } from './unknown';

const MODES = ['increment', 'prompt'] as const;

export type Banner = { text: string; bad?: boolean } | null;
type Props = {
  session: CountSession;
  autoUnknown: boolean;
  onBanner: (banner: Banner) => void;
  /** Scans that are not in the count yet: being looked up, or with an open question. */
  onWaiting: (waiting: number) => void;
  /** An action runs, or the options are open. */
  locked: boolean;
  /** What the last scan has done, close to the field. */
  children?: ReactNode;
};

const failure = (e: unknown) => errorText(e, { none: 'mobile.ui.lookup_failed' });

/** How products get into a count: by the scanner, the camera or the search. */
export function ScanArea({ session, autoUnknown, onBanner, onWaiting, locked, children }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const [mode, setMode] = useState<(typeof MODES)[number]>('increment');
  const [prompt, setPrompt] = useState<Prompt | null>(null);
  const [unknown, setUnknown] = useState<string | null>(null);
  const [creating, setCreating] = useState(false);
  const [searching, setSearching] = useState(false);
  const [missed, setMissed] = useState(session.store.getState().codes);
  const found = useRef(new Map<string, ScannedProduct>()); // the same code again needs no question
  const made = useRef(new Set<string>()); // missed codes whose product is being made: the piece is scanned again

  const fail = (code: string | null, text: string) => {
    if (code) setMissed((codes) => [...codes, code]);
    onBanner({ text, bad: true });
  };

  const add = (item: CountItem, delta: number) => {
    const total = session.addToCount(item, delta);
    if (total === null) return false;
    const { name, barcode } = item;
    if (made.current.delete(barcode)) setMissed((codes) => codes.filter((_, i) => i !== codes.indexOf(barcode)));
    onBanner({
      text:
        delta === 1 && mode === 'increment'
          ? t('mobile.count.added_qty', { name, qty: qty(total) })
          : t('mobile.count.added_delta', { name, delta: qty(delta), total: qty(total) }),
    });
    return true;
  };

  const pickProduct = (product: ScannedProduct, code: string | null) => {
    onBanner(null);
    const item = {
      product_id: product.id,
      name: product.name_az,
      unit: product.unit ?? '',
      barcode: code ?? product.barcode ?? '',
    };
    const unreadable = () => fail(code, t('mobile.count.unreadable', { name: item.name }));
    if (session.isUnreadable(item.product_id)) return unreadable();
    if (mode === 'increment') add(item, 1);
    else setPrompt({ item, code, current: parseNum(session.rowOf(item.product_id)?.qty ?? '') });
  };

  const createUnknownProduct = async (code: string) => {
    setCreating(true);
    try {
      const product = await createUnknown(code);
      found.current.set(code, product);
      add({ product_id: product.id, name: product.name_az, unit: product.unit ?? '', barcode: code }, 1);
    } catch (e) {
      fail(code, failure(e));
    } finally {
      setCreating(false);
    }
  };

  const handleScan = async (code: string) => {
    onBanner(null);
    try {
      const product = found.current.get(code) ?? (await productByCode(code));
      if (!product || mode !== 'increment') await codeEnd(); // a question follows
      if (product) {
        found.current.set(code, product);
        pickProduct(product, code);
      } else if (autoUnknown) await createUnknownProduct(code);
      else setUnknown(code);
    } catch (e) {
      const row = session.rows().find(({ barcode }) => barcode === code); // it stands in the count already
      if (row) pickProduct({ id: row.product_id, name_az: row.name, unit: row.unit, barcode: code }, code);
      else fail(code, failure(e));
    }
  };

  const cancelPrompt = () => setPrompt(null);
  const confirmPrompt = (delta: number) => {
    if (prompt && delta > 0) add(prompt.item, delta);
    setPrompt(null);
  };

  const asking = prompt !== null || unknown !== null;
  const scans = useScanQueue(handleScan, asking || creating || searching || locked);
  const { waiting } = scans;
  const open = waiting.length + (asking ? 1 : 0);
  useEffect(() => onWaiting(open), [onWaiting, open]);
  const asked = unknown ?? prompt?.code;
  useEffect(
    () => session.setCodes([...missed, ...(asked ? [asked] : []), ...waiting]),
    [session, missed, asked, waiting],
  );

  const miss = () => {
    if (unknown) setMissed((codes) => [...codes, unknown]);
    setUnknown(null);
  };
  const openAddProduct = () => {
    if (!unknown) return;
    miss(); // it is counted once its product is there
    made.current.add(unknown);
    router.navigate(`/manage/inventory/catalog/new?barcode=${encodeURIComponent(unknown)}`);
  };
  const countAsUnknown = async () => {
    if (!unknown) return;
    await createUnknownProduct(unknown);
    setUnknown(null);
  };

  return (
    <>
      <ChipSet
        options={MODES}
        value={mode}
        onChange={setMode}
        labelOf={(one) => t(`mobile.count.mode_${one}`)}
        look="segment"
        tabs
        disabled={locked}
      />
      <ProductSearch
        onPick={(product) => pickProduct(product, null)}
        onCode={(code) => scans.take(code)}
        onActiveChange={setSearching}
        disabled={asking || creating || locked}
      />
      <ScanField label={t('mobile.count.scan_label')} onScan={scans.take} paused={asking || searching || locked} />
      {autoUnknown && <Pill tone="orange" label={t('mobile.stock_counts.auto_unknown_badge')} />}
      {waiting.length > 0 && <Text style={kit.muted}>{t('mobile.count.looking_up', { count: waiting.length })}</Text>}
      {children}
      <MissedCodes
        title={t('mobile.count.missed')}
        codes={missed}
        onDrop={(at) => setMissed((codes) => codes.filter((_, i) => i !== at))}
        onRetry={() => {
          scans.take(...missed);
          setMissed([]);
        }}
        disabled={locked}
      />
      <PromptSheet prompt={prompt} onScan={scans.take} onConfirm={confirmPrompt} onClose={cancelPrompt} />
      <UnknownSheet
        code={unknown}
        busy={creating}
        onScan={scans.take}
        onAdd={openAddProduct}
        onCount={countAsUnknown}
        onSkip={() => setUnknown(null)}
        onClose={miss}
      />
    </>
  );
}
