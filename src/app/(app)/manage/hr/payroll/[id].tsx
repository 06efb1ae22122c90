/*
 * Shows one payroll run as a single list: a heading and a card for each result, then a heading and
 * a row for each person left out. The fetched run card supplies all of it, flattened by itemsOf.
 * Above the list stand the run's summary and its actions, which work on the same record as the
 * list, and the file exports appear once the run's status counts as settled.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { ExcelButton } from '@/ui/serverFiles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { payErr } from '@/workspaces/payroll/calculation';
import { RunActions, useRunRights } from '@/workspaces/payroll/run/actions';
import { LeftOut, ResultCard, RunHead } from '@/workspaces/payroll/run/parts';
import { isSettled } from '@/workspaces/payroll/run/steps';
import {
  fetchRun,
  monthOfRun,
  type PayrollExclusion,
  type PayrollResult,
  type PayrollRun,
  type RunCard,
  registerPath,
  runTerms,
} from '@/workspaces/payroll/runs';

/**
 * The kinds are told apart by which property is present, both in keyOf and in the row renderer.
 * Each treats an item with neither title nor out as a result, so a further kind needs a branch in
 * both.
 */
type Item = { result: PayrollResult } | { out: PayrollExclusion } | { title: 'employees' | 'pr.not_in_run' };
/**
 * A heading is added only when its group has entries. Two results and one exclusion give five
 * items: heading, two results, heading, one exclusion. A run with neither gives an empty list.
 */
const itemsOf = ({ results, exclusions }: RunCard): Item[] => [
  ...(results.length > 0 ? [{ title: 'employees' } as const] : []),
  ...results.map((result) => ({ result })),
  ...(exclusions.length > 0 ? [{ title: 'pr.not_in_run' } as const] : []),
  ...exclusions.map((out) => ({ out })),
];
/**
 * List keys must be unique across the kinds. The prefix keeps an exclusion apart from a result of
 * the same employee: id 7 gives "7" as a result and "out 7" as an exclusion.
 */
const keyOf = (item: Item) =>
  'title' in item ? item.title : 'out' in item ? `out ${item.out.employee_id}` : item.result.employee_id;

/** A month's pay: what everybody gets, who is left out, and the way from the calculation to the payment. */
export default function RunScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const record = useRecord(() => fetchRun(id), {
    question: id,
    title: t('mobile.hr2.action_failed'),
    errorText: payErr,
    // Actions other than "calculate" get terms taken from the run as it was loaded, so they depend
    // on what the user has on screen. Calculating gets none.
    terms: ({ run }, action) => (action === 'calculate' ? undefined : runTerms(run)),
  });
  const run = record.data?.run;
  // Until the run is there, the header shows a general label instead of the number and month.
  useHeader({ title: run ? joined(run.run_no, monthOfRun(run)) : t('mobile.hr2.w.pr.run_no') });
  // Casting run in the row is sound because rows exist only when record.data is set, and run comes
  // from that same data. The head waits for run in the same way, so its parts never have to handle
  // a missing one.
  return (
    <ListFrame
      items={record.data && itemsOf(record.data)}
      keyOf={keyOf}
      row={(item) =>
        'title' in item ? (
          <SectionLabel>{t(`mobile.hr2.w.${item.title}`)}</SectionLabel>
        ) : 'out' in item ? (
          <LeftOut of={item.out} />
        ) : (
          <ResultCard run={run as PayrollRun} result={item.result} />
        )
      }
      head={
        run && (
          <>
            <RunHead run={run} />
            <RunActions run={run} record={record} />
            {isSettled(run.status) && <Files run={run} />}
          </>
        )
      }
      error={record.error}
      errorAbove
      refreshing={record.refreshing}
      onRefresh={() => record.reload(true)}
    />
  );
}

/**
 * The register is offered to everybody who gets this panel, while the bank file needs the right to
 * approve and opens a screen of its own with the run's id. The run number goes into the file name,
 * so number 12 gives "payroll_12".
 */
function Files({ run: { id, run_no } }: { run: PayrollRun }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { approves } = useRunRights();
  return (
    <Panel>
      <ExcelButton path={registerPath(id)} name={`payroll_${run_no}`} label={t('mobile.hr2.w.pr.register_xlsx')} />
      {approves && (
        <Button
          leads
          size="s"
          look="line"
          icon="bank-outline"
          label={t('mobile.hr2.w.pr.bank_file')}
          onPress={() => router.navigate({ pathname: '/manage/hr/payroll/bank', params: { run: id } })}
          style={{ alignSelf: 'flex-start' }}
        />
      )}
    </Panel>
  );
}
