import { type Href, Redirect, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { fmtDate } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { StepActions } from '@/workspaces/accounting/closing/stepActions';
import { StepDetails } from '@/workspaces/accounting/closing/stepDetails';
import { useClosing } from '@/workspaces/accounting/closing/useClosing';
import { isBlocked, STEP_TONE, type StepAction, stepNote, stepTitle } from '@/workspaces/accounting/closingSteps';
import { readPeriod } from '@/workspaces/accounting/periods';
import { mobileRoute } from '@/workspaces/accounting/serverLinks';

/** One step of a month's close: what it has found, and what can be done about it. */
export default function ClosingStepScreen() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const params = useParams<{ period?: string; no?: string }>();
  const month = readPeriod(params.period, useToday());
  const { period } = month;
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.close'));
  const { data, error, refreshing, reload, sending, run, off, isRunning } = useClosing(month);
  const [round, setRound] = useState(0); // each success empties the fields
  const step = data?.steps.find(({ no }) => no === Number(params.no));
  useHeader({ title: step ? `${step.no}. ${stepTitle(step)}` : t('mobile.acc3.close.nav') });
  if (data && !step) return <Redirect href={{ pathname: '/manage/finance/closing', params: { period } }} />;
  if (!data || !step) return <PageState error={error} onRetry={reload} />;

  const act = (action: StepAction, body?: object) =>
    run(step, action, body, () => {
      setRound(round + 1);
      tell(t('common.saved'));
    });
  const go = (no: number) => router.replace({ pathname: '/manage/finance/closing/step', params: { period, no } });
  const route = mobileRoute(step.link);
  const note = stepNote(step) || (step.status === 'not_started' ? t('mobile.acc3.close.nothing_yet') : '');
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      <Text style={kit.muted}>
        {t('mobile.acc3.close.title', { month: monthLabel(`${period}-01`, i18n.language) })}
      </Text>
      <Text style={kit.muted}>{codeText('mobile.acc3.close.help.', step.code, '')}</Text>
      <View style={[kit.row, { flexWrap: 'wrap' }]}>
        <Pill label={codeText('mobile.acc3.close.st.', step.status)} tone={toneOf(STEP_TONE, step.status)} />
        {route && (
          <Button
            leads
            size="s"
            look="soft"
            label={t('mobile.acc3.close.open_screen')}
            onPress={() => router.navigate(route as Href)}
          />
        )}
      </View>
      {isBlocked(step) && (
        <>
          <Notice tone="orange" text={t('mobile.acc3.close.blocked', { steps: step.blocked_by.join(', ') })} />
          {data.steps
            .filter(({ no }) => step.blocked_by.includes(no))
            .map((one) => (
              <Button
                key={one.no}
                leads
                look="soft"
                label={`${one.no}. ${stepTitle(one)}`}
                onPress={() => go(one.no)}
              />
            ))}
        </>
      )}
      <Panel title={t('mobile.acc3.close.result')}>
        {note !== '' && <Text style={kit.muted}>{note}</Text>}
        <StepDetails step={step} />
        {step.documents.length > 0 && <Text style={kit.strong}>{`${t('mobile.acc3.close.documents')}:`}</Text>}
        {step.documents.map(({ id, doc_no }) => (
          <Button
            key={id}
            leads
            size="s"
            look="soft"
            label={doc_no || id.slice(0, 8)}
            onPress={() => router.navigate({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } })}
          />
        ))}
        {step.ran_by && step.status !== 'not_started' && (
          <Text style={kit.muted}>{t('mobile.acc3.close.ran_by', { who: step.ran_by, at: fmtDate(step.ran_at) })}</Text>
        )}
      </Panel>
      {may && data.status !== 'closed' && (
        <StepActions
          key={`${step.no} ${round}`}
          step={step}
          off={off}
          isRunning={(action) => isRunning(step, action)}
          onAct={act}
        />
      )}
      <View style={kit.row}>
        {step.no > 1 && (
          <Button
            leads
            look="soft"
            tone="grey"
            style={kit.fill}
            label={`‹ ${t('mobile.acc3.close.prev_step')}`}
            disabled={sending}
            onPress={() => go(step.no - 1)}
          />
        )}
        {step.no < data.steps.length && (
          <Button
            leads
            look="soft"
            tone="grey"
            style={kit.fill}
            label={`${t('mobile.acc3.close.next_step')} ›`}
            disabled={sending}
            onPress={() => go(step.no + 1)}
          />
        )}
      </View>
    </PageScroll>
  );
}
