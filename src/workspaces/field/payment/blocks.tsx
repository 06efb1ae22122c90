/*
 * Draws the read-only blocks that describe one payment or one requested change of it. They all
 * take the same row and hold no state, so what appears depends on the row's fields alone. Optional
 * parts vanish when their field is empty, and two of the blocks render nothing at all when they
 * have nothing to show. Labels for methods, statuses and actions come from shared helpers, so the
 * same codes read alike in every block.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtDateTime, joined, money } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { AuthImage } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type PaymentRow, payTone, signaturePath } from '../payments';
import { methodLabel } from './editPaymentForm';
import { paymentAction, paymentStatus } from './texts';

/** What is asked to become of a payment. */
export function ChangeHead({ row }: { row: PaymentRow }) {
  const { t } = useTranslation();
  // Any kind other than cancel is drawn as an edit. A cancel shows one sum, the old amount or else
  // the row's own; an edit shows old → new, with a missing old amount counted as 0.
  const cancels = row.change_kind === 'cancel';
  // The arrow between methods needs a known old method that differs from the new one. A cancel
  // never shows it, even if the row carries two different methods.
  const moved = !cancels && row.old_method && row.old_method !== row.method;
  return (
    <Panel>
      <Text style={kit.heading}>{row.customer_name}</Text>
      <Text style={s.amount}>
        {cancels ? money(row.old_amount ?? row.amount) : `${money(row.old_amount ?? 0)} → ${money(row.amount)}`}
      </Text>
      <Text style={kit.muted}>
        {joined(
          moved
            ? `${methodLabel(row.old_method)} → ${methodLabel(row.method)}`
            : methodLabel(row.old_method ?? row.method),
          fmtDateTime(row.taken_at),
          row.collector_name,
        )}
      </Text>
      <View style={kit.wrap}>
        <Pill
          tone={cancels ? 'red' : 'orange'}
          label={t(cancels ? 'mobile.pay.change_cancel' : 'mobile.pay.change_edit')}
        />
        <Pill tone={payTone(row.status)} label={paymentStatus(row.status)} />
      </View>
      {row.note && <Text style={kit.text}>{t('mobile.pay.change_reason', { reason: row.note })}</Text>}
      {row.payment_no && <Text style={kit.muted}>{t('mobile.pay.receipt_no', { no: row.payment_no })}</Text>}
      {row.reject_reason && (
        <Text style={kit.error}>{t('mobile.pay.reject_reason', { reason: row.reject_reason })}</Text>
      )}
      {row.status === 'pending' && <Text style={kit.muted}>{t('mobile.pay.old_valid')}</Text>}
    </Panel>
  );
}

/**
 * The day-closed tag gives way while a change is pending, and a rejected change shows its own
 * reason apart from the payment's reject reason.
 */
export function PaymentHead({ row }: { row: PaymentRow }) {
  const { t } = useTranslation();
  const change = row.pending_change;
  // This is false or a ready text, never a number. The loose null check lets a debt of 0 through,
  // so a payment that settles everything still shows its line. A negative value such as -12.50 is
  // shown as 0, and a pending payment shows no debt.
  const debt = row.debt_after != null && row.status !== 'pending' && money(Math.max(0, Number(row.debt_after)));
  return (
    <Panel>
      <Text style={kit.heading}>{row.customer_name}</Text>
      <Text style={s.amount}>{money(row.amount)}</Text>
      <Text style={kit.muted}>
        {joined(
          methodLabel(row.method),
          fmtDateTime(row.taken_at),
          debt && t('mobile.pay.debt_short', { amount: debt }),
        )}
      </Text>
      {row.collector_name && <Text style={kit.muted}>{row.collector_name}</Text>}
      <View style={kit.wrap}>
        <Pill tone={payTone(row.status)} label={paymentStatus(row.status)} />
        {row.edited && <Pill tone="blue" label={t('mobile.pay.edited')} />}
        {row.day_closed && change?.status !== 'pending' && (
          <Pill tone="purple" label={t('mobile.pay.day_closed_tag')} />
        )}
      </View>
      {row.reject_reason && (
        <Text style={kit.error}>{t('mobile.pay.reject_reason', { reason: row.reject_reason })}</Text>
      )}
      {change?.status === 'rejected' && (
        <Text style={kit.error}>{t('mobile.pay.change_rejected', { reason: change.reject_reason ?? '' })}</Text>
      )}
      {row.payment_no && <Text style={kit.muted}>{t('mobile.pay.payment_no', { no: row.payment_no })}</Text>}
      {row.note && <Text style={kit.text}>{row.note}</Text>}
    </Panel>
  );
}

/**
 * A payment without a signature says so in red, with the reason if one was given.
 */
export function SignatureCard({ row }: { row: PaymentRow }) {
  const { t } = useTranslation();
  const isChange = row.kind === 'change';
  // An unsigned change gets no card, because a change may be sent without a new signature, for
  // example when only the method or note differs.
  if (isChange && !row.signed) return null;
  return (
    <Panel title={t(isChange ? 'mobile.pay.new_signature' : 'mobile.pay.signature')}>
      {row.signed ? (
        <>
          <AuthImage path={signaturePath(row)} style={s.signature} contain />
          {row.signer_name && <Text style={kit.muted}>{t('mobile.pay.signed_by', { name: row.signer_name })}</Text>}
        </>
      ) : (
        <Text style={kit.error}>{[t('mobile.pay.unsigned'), row.unsigned_reason].filter(Boolean).join(' — ')}</Text>
      )}
    </Panel>
  );
}

/**
 * Shows the newest event first, given that the history is stored oldest first. The list is copied
 * before it is turned round, since reverse works in place and would otherwise reorder the row's
 * own array on each render. An event shows its sums only if both the old and the new amount are
 * there.
 */
export function PaymentHistory({ row }: { row: PaymentRow }) {
  const { t } = useTranslation();
  if (row.history.length === 0) return null;
  return (
    <Panel title={t('mobile.pay.history')}>
      {[...row.history].reverse().map((event) => (
        <View key={`${event.at} ${event.action}`}>
          <Text style={kit.muted}>{joined(fmtDateTime(event.at), event.by_name)}</Text>
          <Text style={kit.text}>
            {joined(
              paymentAction(event.action),
              event.old?.amount != null &&
                event.new?.amount != null &&
                `${money(event.old.amount)} → ${money(event.new.amount)}`,
              event.reason,
            )}
          </Text>
        </View>
      ))}
    </Panel>
  );
}

/**
 * The signature needs a fixed height here; the image is fitted inside it.
 */
const s = StyleSheet.create({
  amount: { ...kit.amount, fontSize: 24, color: colors.text },
  signature: { height: 140, borderRadius: 12, backgroundColor: colors.surface },
});
