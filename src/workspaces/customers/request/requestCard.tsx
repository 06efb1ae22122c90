import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openInMaps, toLatLng } from '@/core/position';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDateTime, joined, NONE } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Pill } from '@/ui/rows';
import { kit, ONE_LINE } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import type { CustomerRequest, Duplicate } from '../requests';

const TONES = { pending: 'orange', approved: 'green', rejected: 'red' } as const;

type Props = {
  request: CustomerRequest;
  open: boolean;
  onToggle: () => void;
  onCustomer: (id: string) => void;
  busy: boolean;
  /** Missing when the user may not decide. */
  onReject?: () => void;
  onApprove: () => void;
};

export function RequestCard({ request: r, open, onToggle, onCustomer, busy, onReject, onApprove }: Props) {
  const { t } = useTranslation();
  const duplicates = r.possible_duplicates ?? [];
  const at = toLatLng(r.latitude, r.longitude);
  return (
    <View style={[kit.card, styles.card]}>
      <Tap onPress={onToggle} style={styles.head}>
        <View style={[kit.fill, styles.texts]}>
          <Text style={kit.title} numberOfLines={open ? 3 : ONE_LINE}>
            {r.name}
          </Text>
          <Text style={kit.muted}>
            {joined(
              r.doc_no,
              t('custreq.requested_by', { name: r.requested_by_name || NONE }),
              fmtDateTime(r.requested_at),
            )}
          </Text>
        </View>
        <Pill tone={TONES[r.status]} label={t(`custreq.status.${r.status}`)} />
      </Tap>
      {duplicates.length > 0 && (
        <View style={styles.duplicates}>
          <Text style={styles.warning}>{t('custreq.dup_warning')}</Text>
          {(open ? duplicates : duplicates.slice(0, 1)).map((one) => (
            <Tap key={one.id} onPress={open ? () => onCustomer(one.id) : onToggle} style={open && styles.duplicate}>
              <Text style={[kit.text, open && styles.link]}>{duplicateText(one)}</Text>
            </Tap>
          ))}
        </View>
      )}
      <Tap onPress={onToggle}>
        {open ? (
          <>
            <Pair none="hide" label={t('custreq.f.phone')} value={r.phone} />
            <Pair none="hide" label={t('custreq.f.contact_person')} value={r.contact_person} />
            <Pair none="hide" label={t('custreq.f.tax_id')} value={r.tax_id} />
            <Pair none="hide" label={t('customers.district')} value={r.district} />
            <Pair none="hide" label={t('custreq.f.address')} value={r.address} />
            <Pair none="hide" label={t('custreq.note')} value={r.note} />
          </>
        ) : (
          <Text style={kit.muted}>{joined(r.phone, r.district, r.address)}</Text>
        )}
      </Tap>
      {open && at && <Link text={t('custreq.map')} onPress={() => openInMaps(at, r.name)} />}
      {r.status !== 'pending' && (
        <Text style={kit.muted}>
          {t('custreq.decided', { name: r.decided_by_name || NONE, at: fmtDateTime(r.decided_at) })}
        </Text>
      )}
      {r.status !== 'pending' && r.reject_reason && (
        <Text style={kit.error}>{[t('custreq.reject_reason'), r.reject_reason].join(': ')}</Text>
      )}
      {r.status !== 'pending' && r.customer_id && (
        <Link text={t('custreq.open_customer')} onPress={() => onCustomer(r.customer_id as string)} />
      )}
      {r.status === 'pending' && onReject && (
        <View style={styles.actions}>
          <Button label={t('custreq.reject')} look="line" tone="red" disabled={busy} onPress={onReject} />
          <View style={kit.fill}>
            <Button label={t('mobile.cust3.req.review_approve')} disabled={busy} onPress={onApprove} />
          </View>
        </View>
      )}
    </View>
  );
}

const duplicateText = ({ name, phone, vat_code, reasons }: Duplicate) => {
  const why = reasons.map((code) => codeText('custreq.reason.', code)).join(', ');
  return [joined(name || NONE, phone, vat_code), why].filter(Boolean).join(' — ');
};

const Link = ({ text, onPress }: { text: string; onPress: () => void }) => (
  <Tap role="link" onPress={onPress} style={styles.linkLine}>
    <Text style={kit.link}>{text}</Text>
  </Tap>
);

const styles = StyleSheet.create({
  card: { gap: 10, padding: 14 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  texts: { gap: 2 },
  duplicates: { gap: 4, padding: 10, borderRadius: 12, backgroundColor: TINT.orange.bg },
  warning: { ...fonts.bodyBold, fontSize: 14, color: colors.warning },
  duplicate: { minHeight: 44, justifyContent: 'center' },
  link: { color: colors.primary },
  linkLine: { alignSelf: 'flex-start', minHeight: 32, justifyContent: 'center' },
  actions: { flexDirection: 'row', gap: 10 },
});
