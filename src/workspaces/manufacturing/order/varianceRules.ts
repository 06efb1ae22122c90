import type { Amount } from '@/core/amount';
import { i18n } from '@/i18n/i18n';
import { joined, NONE, serverQty, writeNumber } from '@/ui/format';
import type { PoVarianceReport } from '../productionOrders';

/** A share above or below something else. */
export const signedPct = (share: Amount | null | undefined): string => {
  if (share === null || share === undefined || share === '') return NONE;
  return `${Number(share) > 0 ? '+' : ''}${writeNumber(Number(share), { decimals: 1 })}%`;
};

type Units = Pick<PoVarianceReport, 'planned_unit_cost' | 'actual_unit_cost'>;
/** By how much a unit costs more than planned; null while one of the two is not known. */
export function unitDifference({ planned_unit_cost, actual_unit_cost }: Units) {
  if (planned_unit_cost === null || actual_unit_cost === null) return { diff: null, share: null };
  const planned = Number(planned_unit_cost);
  const diff = Number(actual_unit_cost) - planned;
  return { diff, share: planned > 0 ? (diff / planned) * 100 : null };
}

/** Why a kind of cost differs from its plan; null when nothing is known of it, or nothing differs. */
export function reasonFor(type: string, diff: Amount, reasons: PoVarianceReport['reasons']): string | null {
  if (Math.abs(Number(diff)) < 0.005) return null;
  const { t } = i18n;
  const { material, labor } = reasons;
  const stop = (min: Amount | undefined) =>
    Number(min ?? 0) > 0 && t('mobile.mfg2.ord.var.reason_downtime', { min: serverQty(min) });
  if (type === 'material' && material) {
    const parts = material.parts.map(({ k, pct }) => t(`mobile.mfg2.ord.var.reason_${k}`, { pct: signedPct(pct) }));
    return [material.product, parts.join(', ')].filter(Boolean).join(': ') || null;
  }
  if (type === 'labor' || type === 'machine') {
    if (!labor) return stop(reasons.downtime_min) || null;
    const [actual, planned] = [labor.actual_min, labor.planned_min].map(serverQty);
    const work = t('mobile.mfg2.ord.var.reason_labor', { op: labor.operation, actual, planned });
    return [work, stop(labor.downtime_min)].filter(Boolean).join(', ');
  }
  if (type === 'overhead') return t('mobile.mfg2.ord.var.reason_overhead', { pct: serverQty(reasons.overhead_pct) });
  return type === 'subcontract' ? t('mobile.mfg2.ord.var.reason_subcontract') : null;
}

/** What stands below the difference of a unit: its share, and that of the whole order. */
export const differenceText = (report: PoVarianceReport): string => {
  const { share } = unitDifference(report);
  const { diff_total, diff_pct } = report;
  const amount = writeNumber(Number(diff_total), { decimals: 2 });
  return joined(
    share !== null && signedPct(share),
    diff_pct !== null && i18n.t('mobile.mfg2.ord.var.total_diff', { amount, pct: signedPct(diff_pct) }),
  );
};
