import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { fmtDate, joined } from '@/ui/format';
import { MonthStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { StepCard } from '@/workspaces/accounting/closing/stepCard';
import { useClosing } from '@/workspaces/accounting/closing/useClosing';
import { type ClosingStep, isBlocked, isFinished } from '@/workspaces/accounting/closingSteps';
import {
  LOCK_MODULES,
  LOCK_TONE,
  levelLabel,
  moduleLabel,
  periodOf,
  readPeriod,
} from '@/workspaces/accounting/periods';

export default function ClosingScreen() {
  const { period } = useParams<{ period?: string }>();
  return <Closing key={period} asked={period} />;
}

/** The steps that close the books of a month. */
function Closing({ asked }: { asked: string | undefined }) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const [picked, setPicked] = useState(() => readPeriod(asked, now).period);
  const month = readPeriod(picked, now);
  const { period, year } = month;
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.close'));
  const { data, error, refreshing, reload, run, off, isRunning } = useClosing(month);

  const open = ({ no }: ClosingStep) =>
    router.navigate({ pathname: '/manage/finance/closing/step', params: { period, no } });
  const runs = may && data !== null && data.status !== 'closed';
  const next = runs ? data.steps.find((step) => !isFinished(step)) : undefined;
  const byHand = next && (next.kind === 'confirm' || next.status === 'warning' || isBlocked(next));
  const locksOf = (of: string) =>
    router.navigate({ pathname: '/manage/finance/closing/locks/[period]', params: { period: of } });

  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <MonthStepper anytime period={period} onChange={setPicked} />
      {!data && <PageState inline error={error} onRetry={reload} />}
      {data && (
        <>
          <Text style={kit.strong}>
            {joined(
              t('mobile.acc3.close.progress', { done: data.done, total: data.total }),
              data.warnings > 0 && t('mobile.acc3.close.warnings', { count: data.warnings }),
              data.status === 'closed' &&
                data.completed_at &&
                t('mobile.acc3.close.closed_on', { at: fmtDate(data.completed_at) }),
            )}
          </Text>
          <View style={{ height: 8, borderRadius: 4, backgroundColor: colors.border, overflow: 'hidden' }}>
            <View
              style={{
                height: 8,
                width: `${data.total > 0 ? (100 * data.done) / data.total : 0}%`,
                backgroundColor: colors.primary,
              }}
            />
          </View>
          {next && (
            <Button
              key={next.no} // each step has its own, so that a second tap doesn't run the one after it
              label={t('mobile.acc3.close.run_next')}
              icon="play"
              busy={isRunning(next, 'run')}
              disabled={off}
              onPress={() => (byHand ? open(next) : run(next, 'run'))}
            />
          )}
          <SectionLabel>{t('mobile.acc3.close.steps')}</SectionLabel>
          {data.steps.map((step) => (
            <StepCard
              key={step.no}
              step={step}
              runs={runs}
              busy={isRunning(step, 'run')}
              off={off}
              onOpen={() => open(step)}
              onRun={() => run(step, 'run')}
            />
          ))}
          <SectionLabel>{t('mobile.acc3.close.locks_title')}</SectionLabel>
          <Text style={kit.muted}>{t('mobile.acc3.close.soft_hint')}</Text>
          {data.locks.map((locks) => {
            const of = periodOf(locks.year, locks.month);
            return (
              <Panel key={of} title={monthLabel(`${of}-01`, i18n.language)}>
                {LOCK_MODULES.map((module) => {
                  const lock = locks.modules.find((one) => one.module === module);
                  return (
                    lock && (
                      <Pair
                        key={module}
                        label={moduleLabel(module)}
                        value={<Pill label={levelLabel(lock.status)} tone={toneOf(LOCK_TONE, lock.status)} />}
                      />
                    )
                  );
                })}
                <Button leads look="soft" label={t('mobile.acc3.close.locks_nav')} onPress={() => locksOf(of)} />
              </Panel>
            );
          })}
        </>
      )}
      <Button
        leads
        look="soft"
        label={t('mobile.acc3.close.all_locks')}
        onPress={() => router.navigate({ pathname: '/manage/finance/closing/locks', params: { year } })}
      />
    </PageScroll>
  );
}
