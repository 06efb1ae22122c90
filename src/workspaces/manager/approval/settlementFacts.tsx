import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openInMaps, toLatLng } from '@/core/position';
import { codeText } from '@/i18n/codeText';
import { FormSection } from '@/ui/form';
import { fmtDate, fmtDateTime, joined, money, NONE, qty } from '@/ui/format';
import { numberOf, sumQty } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { AuthImage } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { attachmentFilePath, type SettlementDetail } from '@/workspaces/distribution/settlements';
import type { amountsOf } from './rules';

type Props = { settlement: SettlementDetail; amounts: ReturnType<typeof amountsOf> };

/** Who counted where, and what the customer pays. */
export function SettlementFacts({ settlement: s, amounts: { amount, paid, rest } }: Props) {
  const { t } = useTranslation();
  const at = toLatLng(s.latitude, s.longitude);
  const returned = sumQty(s.lines.map((line) => line.returned_qty));
  const refilled = s.lines.some((line) => numberOf(line.extra_qty) > 0);
  const method = (code: string | null) => code && codeText('dist.method.', code);
  const made = [
    s.sales_order_no && t('dist.count.doc_so', { no: s.sales_order_no }),
    s.return_transfer_no && t('dist.count.doc_return', { no: s.return_transfer_no }),
    s.extra_placement_no && t('dist.refill.doc', { no: s.extra_placement_no }),
  ].filter(Boolean);
  const fact = (label: string, value: string | false | null | undefined, onPress?: () => void) => (
    <Pair none="hide" label={label} value={value || null} onPress={onPress} color={onPress && colors.primary} />
  );
  return (
    <FormSection icon="store-outline" title={s.customer_name || NONE} subtitle={s.location_name ?? undefined}>
      <View>
        {fact(t('mobile.mgr.ap_requested'), joined(s.submitted_by_name, s.submitted_at && fmtDateTime(s.submitted_at)))}
        {fact(
          t('mobile.dist.counted_at'),
          s.counted_at &&
            joined(`📍 ${at ? t('dist.capture.at_point') : t('dist.capture.no_gps')}`, fmtDateTime(s.counted_at)),
          at ? () => openInMaps(at, s.location_name ?? undefined) : undefined,
        )}
        {fact(t('mgrdash.amount'), money(amount))}
        {fact(
          t('dist.count.paid_now'),
          joined(
            t('dist.sa.money', { paid: money(paid), rest: money(rest) }),
            rest > 0 && s.due_date && t('dist.sa.due', { due: fmtDate(s.due_date) }),
          ),
        )}
        {paid > 0 &&
          fact(t('dist.count.desk'), joined(method(s.paid_method), s.cash_location_name || t('dist.count.desk_auto')))}
        {rest > 0 && fact(t('dist.count.expected_method'), method(s.expected_method))}
        {returned > 0 && fact(t('dist.count.returned'), `${qty(returned)} → ${s.return_location_name || NONE}`)}
        {refilled && fact(t('cons.settle.extra_wh'), s.extra_source_location_name || NONE)}
        {refilled && fact(t('cons.sa.extra'), money(s.extra_total))}
        {s.status === 'posted' && <Pair stacked none="hide" label={t('mobile.dist.docs')} value={made.join('\n')} />}
      </View>
    </FormSection>
  );
}

/** The customer's signature and the picture of the shelf. */
export function Proofs({ settlement: { id, attachments } }: Pick<Props, 'settlement'>) {
  const { t } = useTranslation();
  const [signature, photo] = (['signature', 'shelf_photo'] as const).map((kind) =>
    attachments?.find((one) => one.kind === kind),
  );
  if (!signature && !photo) return null;
  const path = (file: { id: string }) => attachmentFilePath({ settlement: id }, file.id);
  return (
    <FormSection icon="draw" title={t('mobile.dist.sign_title')}>
      {signature && (
        <>
          <Text style={kit.muted}>{t('dist.capture.signed', { name: signature.signed_by_name ?? '' })}</Text>
          <AuthImage path={path(signature)} style={styles.signature} contain />
        </>
      )}
      {photo && <AuthImage path={path(photo)} style={styles.photo} />}
    </FormSection>
  );
}

const styles = StyleSheet.create({
  signature: { height: 120, borderRadius: 10, backgroundColor: colors.surface },
  photo: { height: 200, borderRadius: 10 },
});
