import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, toneOf } from '@/ui/theme';
import { type ClosingStep, isBlocked, isFinished, STEP_TONE, stepNote, stepTitle } from '../closingSteps';
import { mobileRoute } from '../serverLinks';

type Props = { step: ClosingStep; runs: boolean; busy: boolean; off: boolean; onOpen: Press; onRun: Press };

/** `runs`: whether this user may run steps of this month; `off`: one runs now. */
export function StepCard({ step, runs, busy, off, onOpen, onRun }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { no, status, kind, live, blocked_by, ran_by, ran_at, link } = step;
  const fresh = status === 'not_started';
  const attention = fresh && live?.ok === false;
  const waits = fresh && isBlocked(step) && t('mobile.acc3.close.after_steps', { steps: blocked_by.join(', ') });
  const note = stepNote(step) || waits;
  const route = mobileRoute(link);
  const canRun = runs && kind !== 'confirm' && !isFinished(step) && !isBlocked(step);
  return (
    <Panel fill={status === 'warning' ? 'orange' : undefined}>
      <Tap onPress={onOpen} style={{ gap: 8 }}>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{`${no}. ${stepTitle(step)}`}</Text>
          <Icon name="chevron-right" size={22} color={colors.textMuted} />
        </View>
        <View style={[kit.row, { flexWrap: 'wrap' }]}>
          <Pill label={codeText('mobile.acc3.close.st.', status)} tone={toneOf(STEP_TONE, status)} />
          {attention && <Pill label={t('mobile.acc3.close.st.attention')} tone="orange" />}
        </View>
        {note && (
          <Text style={[kit.muted, (attention || status === 'warning') && { color: colors.warning }]}>{note}</Text>
        )}
        {ran_by && !fresh && <Text style={kit.muted}>{joined(ran_by, fmtDate(ran_at))}</Text>}
      </Tap>
      {(route || canRun) && (
        <View style={[kit.row, { flexWrap: 'wrap' }]}>
          {canRun && (
            <Button
              size="s"
              icon="play"
              label={t(status === 'warning' ? 'mobile.acc3.close.rerun' : 'mobile.acc3.close.run')}
              busy={busy}
              disabled={off}
              onPress={onRun}
            />
          )}
          {route && (
            <Button
              leads
              size="s"
              look="soft"
              label={t('mobile.acc3.close.open')}
              onPress={() => router.navigate(route as Href)}
            />
          )}
        </View>
      )}
    </Panel>
  );
}
