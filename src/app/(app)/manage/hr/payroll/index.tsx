import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { useRunRights } from '@/workspaces/payroll/run/actions';
import { RunRow } from '@/workspaces/payroll/run/parts';
import { fetchRuns } from '@/workspaces/payroll/runs';

/** The pay of each month, and how far it is. */
export default function PayrollRuns() {
  const { t } = useTranslation();
  const router = useRouter();
  const { runs } = useRunRights();
  const list = useFresh(() => fetchRuns(), { errorText: hrErr });
  return (
    <ListFrame
      items={list.data}
      keyOf={(run) => run.id}
      row={(run) => <RunRow run={run} />}
      head={
        <>
          {runs && <AddButton label={t('mobile.hr2.w.pr.new_run')} to="/manage/hr/payroll/new" />}
          <MenuGroup>
            <MenuRow
              first
              lines={2}
              icon="cash-plus"
              tint="purple"
              title={t('mobile.hr2.w.pr.inputs_loans_retro')}
              onPress={() => router.navigate('/manage/hr/payroll/inputs')}
            />
            <MenuRow
              icon="chart-box-outline"
              tint="blue"
              title={t('mobile.hr2.w.pr.reports')}
              onPress={() => router.navigate('/manage/hr/payroll/reports')}
            />
          </MenuGroup>
        </>
      }
      error={list.error}
      errorAbove
      empty={t('mobile.hr2.x.empty_runs')}
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
    />
  );
}
