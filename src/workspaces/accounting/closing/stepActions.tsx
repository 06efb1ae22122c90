import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { type ClosingStep, isBlocked, isFinished, type StepAction } from '../closingSteps';

type Props = {
  step: ClosingStep;
  /** A step runs now, here or elsewhere. */
  off: boolean;
  isRunning: (action: StepAction) => boolean;
  onAct: (action: StepAction, body?: object) => Promise<unknown>;
};

export function StepActions({ step, off, isRunning, onAct }: Props) {
  const { t } = useTranslation();
  const [note, setNote] = useState('');
  const [reason, setReason] = useState('');
  const { code, kind, status } = step;
  const locks = code === 'period_lock';
  const closes = code === 'pnl_close';
  const blocked = isBlocked(step);
  if (isFinished(step))
    return locks ? null : (
      <Panel title={t('mobile.acc3.close.actions')}>
        <Button
          tone="orange"
          label={t('mobile.acc3.close.reset')}
          busy={isRunning('reset')}
          disabled={off}
          onPress={() => onAct('reset')}
        />
        <Text style={kit.muted}>{t(closes ? 'mobile.acc3.close.reset_pnl_hint' : 'mobile.acc3.close.reset_hint')}</Text>
      </Panel>
    );
  const again = status === 'warning' ? 'mobile.acc3.close.rerun' : 'mobile.acc3.close.run';
  return (
    <Panel title={t('mobile.acc3.close.actions')}>
      {kind === 'confirm' ? (
        <>
          <Field
            multiline
            label={t('mobile.acc3.close.confirm_note')}
            value={note}
            onChangeText={setNote}
            editable={!off}
          />
          <Button
            label={t('mobile.acc3.close.confirm_done')}
            busy={isRunning('confirm')}
            disabled={blocked || off}
            onPress={() => onAct('confirm', { note })}
          />
        </>
      ) : (
        <>
          <Button
            label={t(locks ? 'mobile.acc3.close.lock_now' : again)}
            icon={locks ? 'lock-outline' : 'play'}
            busy={isRunning('run')}
            disabled={blocked || off}
            onPress={() => onAct('run')}
          />
          {locks && <Text style={kit.muted}>{t('mobile.acc3.close.lock_hint')}</Text>}
          {closes && <Text style={kit.muted}>{t('mobile.acc3.close.pnl_hint')}</Text>}
        </>
      )}
      {kind !== 'action' && (
        <>
          <Field label={t('mobile.acc3.close.waive_reason')} value={reason} onChangeText={setReason} editable={!off} />
          <Button
            tone="blue"
            label={t('mobile.acc3.close.waive')}
            busy={isRunning('waive')}
            disabled={reason.trim().length < 3 || off}
            onPress={() => onAct('waive', { reason: reason.trim() })}
          />
          <Text style={kit.muted}>{t('mobile.acc3.close.waive_hint')}</Text>
        </>
      )}
    </Panel>
  );
}
