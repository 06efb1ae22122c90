import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDateTime, money, qty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf, sumMoney, sumQty } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { SettlementDetail } from '../settlements';
import type { Shown } from './figures';
import { dueText } from './form';

export const useUnits = () => {
  const { t } = useTranslation();
  return (n: number) => t('mobile.dist.units', { count: n, qty: qty(n) });
};

type ResultProps = { settlement: SettlementDetail; shown: Shown; refills: boolean };

/** What the customer owes and what stands in the shop once the count is booked. */
export function ResultCard({ settlement, shown, refills }: ResultProps) {
  const { t } = useTranslation();
  const units = useUnits();
  const { debt, credit_limit: limit } = shown;
  const after = sumMoney([debt, shown.rest]);
  return (
    <>
      <SectionLabel>
        {settlement.approval_required === false ? t('dist.count.after_title') : t('mobile.dist.result_title')}
      </SectionLabel>
      <Panel>
        <Pair label={t('mobile.dist.res_so')} value={money(shown.billed)} bold="both" />
        <Pair label={t('mobile.dist.res_paid')} value={money(shown.paid)} bold="both" />
        <Pair
          label={t('mobile.dist.res_debt')}
          value={`${money(debt)} → ${money(after)}`}
          bold="both"
          color={after > debt ? colors.danger : undefined}
        />
        {shown.returned > 0 && (
          <Pair label={t('mobile.dist.res_returned')} value={units(shown.returned)} bold="both" none="hide" />
        )}
        <Pair
          label={t('mobile.dist.res_deposit')}
          value={`${qty(shown.before)} → ${units(shown.shelf)} · ${money(shown.shelfValue)}`}
          bold="both"
        />
        {refills && shown.refilled > 0 && (
          <>
            <Pair
              label={t('mobile.dist.res_after_refill')}
              value={`${qty(shown.shelf)} → ${units(sumQty([shown.shelf, shown.refilled]))} · ${money(sumMoney([shown.shelfValue, shown.refillValue]))}`}
              bold="both"
              color={colors.primary}
            />
            <Pill label={t('mobile.dist.transit_chip')} tone="blue" />
            <Text style={kit.muted}>{t('mobile.dist.transit_note')}</Text>
          </>
        )}
        {limit !== null && after > limit && (
          <Text style={{ color: colors.warning }}>{t('dist.count.over_credit', { limit: money(limit) })}</Text>
        )}
      </Panel>
    </>
  );
}

type BannerProps = {
  settlement: SettlementDetail;
  editable: boolean;
  printing: boolean;
  onPrint: () => Promise<unknown>;
};

/** How the settlement stands, and what it has made. */
export function StatusBanner({ settlement: s, editable, printing, onPrint }: BannerProps) {
  const { t } = useTranslation();
  if (s.status === 'pending_approval') {
    return <Notice tone="orange" icon="clock-outline" text={t('cons.settle.pending_note')} />;
  }
  if (s.status === 'rejected') {
    return <Notice tone="red" text={t('cons.settle.rejected_note', { reason: s.reject_reason || '—' })} />;
  }
  if (s.status === 'cancelled') {
    return <Notice tone="red" text={t('dist.count.cancelled_note', { reason: s.cancel_reason || '—' })} />;
  }
  if (s.status !== 'posted') {
    return editable && s.approval_required === false ? (
      <Notice tone="blue" text={t('dist.count.no_approval_note')} />
    ) : null;
  }
  const [paid, left] = [numberOf(s.paid_effective), numberOf(s.remaining)];
  const desk = s.cash_location_name ?? t('dist.count.desk_auto');
  const made = [
    s.sales_order_no && t('dist.count.doc_so', { no: s.sales_order_no }),
    s.return_transfer_no && t('dist.count.doc_return', { no: s.return_transfer_no }),
    paid > 0 && t('dist.count.doc_receipt', { amount: money(paid), desk }),
    left > 0 && t('dist.count.doc_debt', { amount: money(left), due: dueText(s.due_date) }),
    s.extra_placement_no && t('dist.refill.doc', { no: s.extra_placement_no }),
  ].filter((text) => typeof text === 'string' && text !== '');
  const title = t('mobile.dist.posted_title');
  return (
    <Notice tone="green" icon="check-circle-outline">
      <Text style={kit.strong}>{s.decided_at ? `${title} · ${fmtDateTime(s.decided_at)}` : title}</Text>
      {made.map((text) => (
        <Text key={String(text)} style={kit.text}>
          {text}
        </Text>
      ))}
      {s.sales_order_id && (
        <Button
          look="line"
          icon="printer-outline"
          label={t('mobile.dist.print_share')}
          busy={printing}
          onPress={onPrint}
        />
      )}
    </Notice>
  );
}
