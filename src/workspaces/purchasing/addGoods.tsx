import { type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { ProductHit } from '@/core/catalog';
import { FormSection } from '@/ui/form';
import { ScanField } from '@/ui/scan';
import { useScanQueue } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { ProductSearch } from '@/workspaces/catalog/productSearch';
import { MissedCodes } from '@/workspaces/inventory/missedCodes';

type AddGoodsProps = {
  title: string;
  subtitle: string;
  scanLabel: string;
  onPick: (product: ProductHit) => void;
  /** Puts what was scanned on the form and tells whether it is there; it handles its own failures. */
  onScan: (code: string) => Promise<boolean>;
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
  const [missed, setMissed] = useState<readonly string[]>([]); // the message of each goes with the next scan
  const scans = useScanQueue(async (code) => {
    if (!(await onScan(code))) setMissed((codes) => [...codes, code]);
  }, held);
  const waiting = scans.waiting.length;
  useEffect(() => onWaiting(waiting), [onWaiting, waiting]);
  return (
    <FormSection icon="barcode-scan" title={title} subtitle={subtitle}>
      <ProductSearch onPick={onPick} onCode={(code) => scans.take(code)} onActiveChange={setTyping} disabled={locked} />
      <ScanField label={scanLabel} onScan={scans.take} paused={typing || locked} />
      {waiting > 0 && (
        <Text style={kit.muted}>
          {p.loadingScales ? t('mobile.purchasing.loading_scales') : t('mobile.count.looking_up', { count: waiting })}
        </Text>
      )}
      <MissedCodes
        title={t('mobile.inv2.lines.missed')}
        codes={missed}
        onDrop={(at) => setMissed((codes) => codes.filter((_, i) => i !== at))}
        onRetry={() => {
          scans.take(...missed);
          setMissed([]);
        }}
        disabled={locked}
      />
      {p.children}
    </FormSection>
  );
}
