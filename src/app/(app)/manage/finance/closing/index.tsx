import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { fmtDate, joined } from '@/ui/format';
import { MonthStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { StepCard } from '@/workspaces/accounting/closing/stepCard';
import {
  type ClosingStep,
  closingStepAction,
  fetchClosing,
  isBlocked,
  isFinished,
} from '@/workspaces/accounting/closingSteps';
import {
  LOCK_MODULES,
  LOCK_TONE,
  levelLabel,
  moduleLabel,
  periodOf,
  readPeriod,
} from '@/workspaces/accounting/periods';

const closeErr = errorIn('mobile.acc3.close.err');

/** The steps that close the books of a month. */
export default function Closing() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const asked = useParams<{ period?: string }>().period;
  const [picked, setPicked] = useState(() => readPeriod(asked, now).period);
  const { period, year, month } = readPeriod(picked, now);
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.close'));
  const { data, error, refreshing, reload, setData } = useFresh(() => fetchClosing({ year, month }), {
    question: period,
  });
  const { busy, run } = useAction();
  useStay(busy !== null);

  const open = ({ no }: ClosingStep) =>
    router.navigate({ pathname: '/manage/finance/closing/step', params: { period, no } });
  const start = (step: ClosingStep) =>
    run(String(step.no), async () => {
      try {
        setData(await closingStepAction({ year, month, step, action: 'run' }));
      } catch (e) {
        tell(t('mobile.acc3.ui.error'), closeErr(e, 'run'));
      }
    });
  const runs = may && data !== null && data.status !== 'closed';
  const next = runs ? data.steps.find((step) => !isFinished(step)) : undefined;
  const byHand = next && (next.kind === 'confirm' || next.status === 'warning' || isBlocked(next));
  const locksOf = (of: string) =>
    router.navigate({ pathname: '/manage/finance/closing/locks/[period]', params: { period: of } });

  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      {/* While a step runs, its answer belongs to this month. */}
      <MonthStepper period={period} onChange={(month) => busy === null && setPicked(month)} />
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
              label={t('mobile.acc3.close.run_next')}
              icon="play"
              busy={busy !== null}
              onPress={() => (byHand ? open(next) : start(next))}
            />
          )}
          <SectionLabel>{t('mobile.acc3.close.steps')}</SectionLabel>
          {data.steps.map((step) => (
            <StepCard
              key={step.no}
              step={step}
              runs={runs}
              busy={busy === String(step.no)}
              onOpen={() => open(step)}
              onRun={() => start(step)}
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
