import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { decimal, fmtDate, joined, serverQty } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { colors, TINT, toneOf } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { LEAVE_TONE, type LeaveAction, type LeaveRequest, reviewLeave } from '../leaveRequests';

type Props = {
  of: LeaveRequest;
  /** Loads the list again. */
  reload: () => unknown;
  /** In the list of all employees: whose request it is, and from which years the days come. */
  showEmployee?: boolean;
  canReview?: boolean;
};

/** One request for leave, and what can be decided about it. */
export function LeaveCard({ of, reload, showEmployee = false, canReview = false }: Props) {
  const { t } = useTranslation();
  // The status for which a note is asked: once it is another, what the note was for can no longer be done.
  const [asked, ask] = useState<string | null>(null);
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  const { status } = of;
  const review = async (action: LeaveAction, note?: string) => {
    let done = false;
    await act(
      action,
      () => reviewLeave(of, action, note),
      () => {
        done = true;
        ask(null);
      },
    );
    return done;
  };
  const days = (n: LeaveRequest['total_days']) => decimal(serverQty(n ?? 0));
  const years = (of.allocations ?? [])
    .filter((one) => one.status !== 'RELEASED')
    .map((one) => `${one.entitlement_year}: ${days(one.days)}`);
  const lines = [
    showEmployee && joined(of.leave_type_name, of.request_no),
    !showEmployee && of.request_no,
    joined(
      `${fmtDate(of.start_date)} → ${fmtDate(of.end_date)}${of.half_day ? ' (½)' : ''}`,
      t('mobile.hr2.leave.n_days', { days: days(of.total_days) }),
    ),
    showEmployee && years.length > 0 && t('mobile.hr2.leave.from_years', { years: years.join(', ') }),
    of.reason && `“${of.reason}”`,
    of.reviewer_notes && t('mobile.hr2.leave.reviewer_note', { note: of.reviewer_notes }),
    of.cancel_reason && t('mobile.hr2.leave.cancel_reason', { note: of.cancel_reason }),
  ];
  const decided = canReview && status === 'approved';
  const name = decided ? t('mobile.hr2.leave.cancel_approved') : t('mobile.hr2.reject');

  return (
    <Panel edge={status === 'pending' ? TINT.orange.fg : undefined}>
      <View style={kit.row}>
        <View style={[styles.dot, { backgroundColor: of.leave_type_color || colors.textMuted }]} />
        <Text style={[kit.heading, kit.fill]}>{showEmployee ? of.employee_name : of.leave_type_name}</Text>
        <Pill label={codeText('mobile.hr2.leave.status_', status)} tone={toneOf(LEAVE_TONE, status)} />
      </View>
      {lines.map((line, i) =>
        line ? (
          <Text key={i} style={kit.muted}>
            {line}
          </Text>
        ) : null,
      )}
      {status === 'pending' && (canReview || !showEmployee) && (
        <View style={kit.wrap}>
          <Button
            size="s"
            look="line"
            tone="grey"
            label={t('mobile.hr2.leave.cancel')}
            busy={busy === 'cancel'}
            disabled={busy !== null}
            onPress={() => review('cancel')}
          />
          {canReview && (
            <>
              <Button
                size="s"
                look="soft"
                tone="red"
                label={name}
                disabled={busy !== null}
                onPress={() => ask(status)}
              />
              <Button
                size="s"
                tone="green"
                label={t('mobile.hr2.approve')}
                busy={busy === 'approve'}
                disabled={busy !== null}
                onPress={() => review('approve')}
              />
            </>
          )}
        </View>
      )}
      {decided && (
        <View style={kit.wrap}>
          <Button size="s" look="soft" tone="red" label={name} disabled={busy !== null} onPress={() => ask(status)} />
        </View>
      )}
      {canReview && (
        <TextSheet
          key={status}
          visible={asked === status}
          title={name}
          label={decided ? t('mobile.hr2.leave.cancel_reason_ph') : t('mobile.hr2.leave.reject_note')}
          confirm={name}
          danger
          keep
          min={decided ? 1 : 0}
          busy={busy !== null}
          onSubmit={(note) => review(decided ? 'cancel-approved' : 'reject', note)}
          onClose={() => ask(null)}
        />
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({ dot: { width: 10, height: 10, borderRadius: 5 } });
