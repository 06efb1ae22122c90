import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Field } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, toneOf } from '@/ui/theme';
import {
  LOCK_LEVELS,
  LOCK_TONE,
  type LockLevel,
  levelLabel,
  lockReason,
  moduleLabel,
  type PeriodLock,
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

type Props = { lock: PeriodLock; busy: boolean; onSave: (level: LockLevel, reason: string) => void };

/** The lock of one module, and for those who may another level for it. */
export function LockRow({ lock, busy, onSave }: Props) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const [level, setLevel] = useState(lock.status);
  const [reason, setReason] = useState('');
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
          disabled={busy}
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
            editable={!busy}
          />
          {hard && <Text style={[kit.muted, { color: colors.danger }]}>{t('mobile.acc3.close.reopen_warning')}</Text>}
          <Button
            label={t('common.save')}
            busy={busy}
            disabled={hard && reason.trim().length < 3}
            onPress={() => onSave(level as LockLevel, reason)}
          />
        </>
      )}
    </Panel>
  );
}
