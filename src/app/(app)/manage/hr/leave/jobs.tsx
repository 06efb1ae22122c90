import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper, YearStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { accrueLeave, closeLeaveYear, type LeaveJobResult, tryYearEnd } from '@/workspaces/hr/leaveBalances';

const JOBS = ['accrual', 'year_end'] as const;
type Job = (typeof JOBS)[number];

/** What adds and carries over leave for everybody, each also as a trial that writes nothing. */
export default function LeaveJobs() {
  const { t } = useTranslation();
  const now = useToday();
  const [chosenMonth, setMonth] = useState<string | null>(null); // null: this one
  const [chosenYear, setYear] = useState<number | null>(null); // null: the last one
  const [result, setResult] = useState<(LeaveJobResult & { job: Job; of: string }) | null>(null);
  const { busy, refusal, act } = useRecord<null>(null, { errorText: hrErr });
  const month = chosenMonth ?? now.slice(0, 7);
  const year = chosenYear ?? Number(now.slice(0, 4)) - 1;
  const periods = { accrual: month, year_end: String(year) };

  const run = async (job: Job, dry: boolean) => {
    const yes = t('mobile.hr2.w.run');
    if (!dry && !(await ask({ title: yes, message: t('mobile.hr2.w.confirm_run'), yes }))) return;
    const close = dry ? tryYearEnd : closeLeaveYear;
    await act(
      `${job} ${dry}`,
      () => (job === 'accrual' ? accrueLeave(month, dry) : close(year)),
      (answer) => setResult({ ...answer, job, of: periods[job] }),
    );
  };
  const shown = result && result.of === periods[result.job] ? result : null; // another month's trial says nothing of this
  const columns = Object.keys(shown?.rows[0] ?? {}).filter((name) => name !== 'employee_id');
  const section = (job: Job) => (
    <FormSection key={job} title={t(`mobile.hr2.w.${job}`)} subtitle={t(`mobile.hr2.w.${job}_hint`)}>
      {job === 'accrual' ? (
        <MonthStepper period={month} onChange={setMonth} />
      ) : (
        <YearStepper year={year} onChange={setYear} />
      )}
      <View style={kit.row}>
        {[true, false].map((dry) => (
          <Button
            key={String(dry)}
            look={dry ? 'soft' : 'fill'}
            label={t(dry ? 'mobile.hr2.w.dry_run' : 'mobile.hr2.w.run')}
            busy={busy === `${job} ${dry}`}
            onPress={() => run(job, dry)}
            style={kit.fill}
          />
        ))}
      </View>
    </FormSection>
  );
  return (
    <ListFrame
      items={shown?.rows ?? []}
      keyOf={(_, i) => String(i)}
      row={(one) => (
        <Panel>
          {columns.map((name) => (
            <Pair
              key={name}
              none="—"
              label={codeText('mobile.hr2.w.job_cols.', name)}
              value={one[name] == null ? null : String(one[name])}
            />
          ))}
        </Panel>
      )}
      head={
        <>
          {JOBS.map(section)}
          {refusal && <Notice tone="red" text={refusal} />}
          {shown && (
            <Text style={kit.strong} accessibilityLiveRegion="polite">
              {`${t(`mobile.hr2.w.${shown.job}`)}: ${t(shown.dry_run ? 'mobile.hr2.w.dry_run' : 'mobile.hr2.w.done')} (${shown.rows.length})`}
            </Text>
          )}
        </>
      }
      empty={shown ? t('mobile.hr2.x.empty') : ''}
    />
  );
}
