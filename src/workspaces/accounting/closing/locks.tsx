import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sameFields } from '@/core/sameFields';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, toneOf } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { closeErr } from '../errors';
import {
  fetchMonthLocks,
  LOCK_LEVELS,
  LOCK_TONE,
  type LockLevel,
  levelLabel,
  lockReason,
  type MonthLocks,
  moduleLabel,
  type PeriodLock,
  setPeriodLock,
} from '../periods';

export const LockLegend = () => (
  <View style={{ gap: 6 }}>
    {LOCK_LEVELS.map((level) => (
      <View key={level} style={[kit.row, { alignItems: 'flex-start' }]}>
        <View
          style={{ width: 10, height: 10, borderRadius: 5, marginTop: 5, backgroundColor: TINT[LOCK_TONE[level]].fg }}
        />
        <Text style={[kit.muted, kit.fill]}>
          <Text style={kit.strong}>{levelLabel(level)}</Text>
          {` — ${codeText('mobile.acc3.close.lock_help.', level)}`}
        </Text>
      </View>
    ))}
  </View>
);

type Props = {
  year: number;
  month: number;
  lock: PeriodLock;
  onSaved: (locks: MonthLocks) => void;
  reload: () => unknown;
};

/** The lock of one module, and for those who may another level for it. */
export function LockRow({ year, month, lock, onSaved, reload }: Props) {
  const { t } = useTranslation();
  const { busy, sending, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: closeErr,
    row: lock,
    still: async (signal) => (await fetchMonthLocks(year, month, signal)).modules.some((one) => sameFields(one, lock)),
  });
  const claims = useAuthStore((session) => session.claims);
  const [level, setLevel] = useState(lock.status);
  const [reason, setReason] = useState('');
  const save = () =>
    act(
      'save',
      () => setPeriodLock(year, month, lock.module, level as LockLevel, reason),
      (locks) => {
        onSaved(locks);
        tell(t('common.saved'));
      },
    );
  const hard = lock.status === 'hard';
  const reopens = hasPerm(claims, 'accounting.period_reopen');
  const edits = hasPerm(claims, 'accounting.close') && (!hard || reopens);
  return (
    <Panel
      title={moduleLabel(lock.module)}
      right={<Pill label={levelLabel(lock.status)} tone={toneOf(LOCK_TONE, lock.status)} />}
    >
      {lock.changed_by && (
        <Text style={kit.muted}>{joined(lock.changed_by, fmtDate(lock.changed_at), lockReason(lock.reason))}</Text>
      )}
      {edits && (
        <ChipSet
          options={LOCK_LEVELS}
          value={level as LockLevel}
          onChange={setLevel}
          labelOf={levelLabel}
          look="segment"
          disabled={busy !== null}
        />
      )}
      {hard && !reopens && <Text style={kit.muted}>{t('mobile.acc3.close.reopen_chief_only')}</Text>}
      {edits && level !== lock.status && (
        <>
          <Field
            label={t(hard ? 'mobile.acc3.close.reopen_reason' : 'mobile.acc3.close.reason_optional')}
            required={hard}
            value={reason}
            onChangeText={setReason}
            editable={!sending}
          />
          {hard && <Text style={[kit.muted, { color: colors.danger }]}>{t('mobile.acc3.close.reopen_warning')}</Text>}
          <Button
            label={t('common.save')}
            busy={busy !== null}
            disabled={hard && reason.trim().length < 3}
            onPress={save}
          />
        </>
      )}
    </Panel>
  );
}
