import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, money, undivided } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, type Tone, toneOf } from '@/ui/theme';
import { type InboxItem, type InboxKind, needsFix } from '../inbox';

const STATUS_TONE: Record<InboxItem['status'], Tone> = {
  draft: 'grey',
  pending: 'orange',
  approved: 'green',
  rejected: 'red',
  cancelled: 'grey',
};
const KIND_ICON: Record<InboxKind, { icon: IconName; tint: Tone }> = {
  order: { icon: 'cart-outline', tint: 'purple' },
  settlement: { icon: 'clipboard-check-outline', tint: 'blue' },
  return: { icon: 'undo-variant', tint: 'orange' },
  customer: { icon: 'account-plus-outline', tint: 'green' },
};

export const StatusChip = ({ status }: { status: string }) => (
  <Pill label={codeText('mobile.field.st_', status)} tone={toneOf(STATUS_TONE, status)} />
);

/** One request to the office. One that has come back and waits to be corrected stands out. */
export function InboxRow({ item }: { item: InboxItem }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { kind, id, doc_no, customer_name, at, status, amount, reject_reason, resubmitted_by_doc_no } = item;
  return (
    <Tap
      onPress={() => router.navigate(`/field/request?kind=${kind}&id=${encodeURIComponent(id)}`)}
      style={[s.row, needsFix(item) && s.toFix]}
    >
      <IconTile {...KIND_ICON[kind]} size={38} />
      <View style={kit.fill}>
        <Text style={kit.title}>
          {[t(`mobile.field.kind_${kind}`), undivided(doc_no ?? '')].filter(Boolean).join(' ')}
        </Text>
        <Text style={kit.muted} numberOfLines={2}>
          {joined(customer_name, fmtDateTime(at))}
        </Text>
        {status === 'rejected' && reject_reason && (
          <Text style={kit.error} numberOfLines={2}>
            {reject_reason}
          </Text>
        )}
        {resubmitted_by_doc_no && (
          <Text style={kit.muted}>{t('mobile.field.tl_resent', { doc: resubmitted_by_doc_no })}</Text>
        )}
      </View>
      <View style={s.end}>
        {amount != null && <Text style={kit.amount}>{money(amount)}</Text>}
        <StatusChip status={status} />
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.card, ...kit.row, alignItems: 'flex-start', borderRadius: 14, padding: 12 },
  toFix: { borderWidth: 1.5, borderColor: colors.danger },
  end: { alignItems: 'flex-end', maxWidth: '42%' },
});
