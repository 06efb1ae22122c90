import { useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import type { useRecord } from '@/ui/useRecord';
import { calculateRun, moveRun, type PayrollRun, type RunCard, type RunStep, reopenRun } from '../runs';
import { lookOf, type RunAction, stepsOf } from './steps';

const LABELS: Record<RunAction, ParseKeys> = {
  calculate: 'mobile.hr2.w.pr.calculate',
  submit: 'mobile.hr2.w.pr.submit_review',
  cancel: 'mobile.hr2.x.cancel_run',
  approve: 'mobile.hr2.approve',
  pay: 'mobile.hr2.w.pr.mark_paid',
  reopen: 'mobile.hr2.w.ts.reopen',
  close: 'mobile.hr2.w.pr.close',
};
const LOOKS = { next: {}, other: { look: 'line' }, danger: { look: 'line', tone: 'red' } } as const;
const QUESTIONS: Partial<Record<RunAction, ParseKeys>> = {
  cancel: 'mobile.hr2.w.pr.confirm_cancel',
  approve: 'mobile.hr2.w.pr.confirm_approve',
};

export const useRunRights = () => ({
  runs: useAuthStore(({ claims }) => hasPerm(claims, 'payroll.run')),
  approves: useAuthStore(({ claims }) => hasPerm(claims, 'payroll.approve')),
});

/** What the user can do with the run as it stands. */
export function RunActions({ run, record }: { run: PayrollRun; record: ReturnType<typeof useRecord<RunCard>> }) {
  const { t } = useTranslation();
  const router = useRouter();
  const [reopens, setReopens] = useState(false);
  const may = useRunRights();
  const { id, status } = run;
  const { busy, act } = record;

  const press = async (action: RunAction) => {
    if (action === 'pay') return router.navigate({ pathname: '/manage/hr/payroll/mark-paid', params: { run: id } });
    if (action === 'reopen') return setReopens(true);
    if (action === 'calculate') return act(action, () => calculateRun(id));
    const question = QUESTIONS[action];
    const danger = action === 'cancel';
    const yes = t(danger ? 'common.yes' : LABELS[action]);
    if (!question || (await ask({ title: t(LABELS[action]), message: t(question), yes, danger })))
      await act(action, () => moveRun(id, action satisfies RunStep));
  };
  const reopen = async (reason: string) => {
    let done = false;
    await act(
      'reopen',
      () => reopenRun(id, reason),
      () => {
        done = true;
        setReopens(false);
      },
    );
    return done;
  };
  const steps = stepsOf(status, may);
  return (
    <>
      {steps.length > 0 && (
        <View style={kit.wrap}>
          {steps.map((action) => (
            <Button
              key={action}
              {...LOOKS[lookOf(action, status)]}
              label={t(LABELS[action])}
              busy={busy === action}
              onPress={() => press(action)}
              style={{ flexGrow: 1, flexBasis: '45%' }}
            />
          ))}
        </View>
      )}
      <TextSheet
        visible={reopens}
        title={t('mobile.hr2.w.pr.reopen_run')}
        hint={t('mobile.hr2.w.pr.reopen_hint')}
        label={t('mobile.hr2.w.reason')}
        confirm={t('mobile.hr2.w.ts.reopen')}
        keep
        busy={busy === 'reopen'}
        onSubmit={reopen}
        onClose={() => setReopens(false)}
      />
    </>
  );
}
