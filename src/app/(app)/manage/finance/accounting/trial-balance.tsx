import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { ExcelSquare } from '@/ui/excelSquare';
import { ToggleRow } from '@/ui/form';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { BalanceGrid } from '@/workspaces/accounting/balances';
import { fetchTurnoverBalance, turnoverExportPath } from '@/workspaces/accounting/reports';
import { type Opened, TurnoverCard } from '@/workspaces/accounting/turnoverCard';
import { finErr } from '@/workspaces/finance/errors';

/** The balances and turnovers of all accounts; an account opens by its analytic values. */
export default function TrialBalance() {
  const { t } = useTranslation();
  const [range, setRange] = useRange();
  const [groups, setGroups] = useState(true);
  const [opened, setOpened] = useState<Opened>({}); // another period leaves open what is open
  const { from, to } = range;
  const { data, error, refreshing, reload } = useFresh(() => fetchTurnoverBalance(from, to, groups), {
    question: `${from} ${to}`,
    watch: String(groups),
    errorText: finErr,
  });
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={turnoverExportPath(from, to, groups)} name="turnover-balance" errorText={finErr} />
      </HeaderActions>
    ),
  });
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => `${row.account_id} ${row.is_rollup}`}
      row={(row) => (
        <TurnoverCard
          row={row}
          from={from}
          to={to}
          opened={opened}
          onOpen={(below, value) => setOpened((all) => ({ ...all, [below]: value }))}
        />
      )}
      head={
        <>
          <DateRangeBar value={range} onChange={setRange} />
          <ToggleRow title={t('mobile.fin2.gl.group_totals')} value={groups} onChange={setGroups} />
          <Text style={kit.muted}>{t('mobile.fin2.gl.tb_hint')}</Text>
        </>
      }
      foot={
        !!data?.rows.length && (
          <Panel title={t('mobile.fin2.gl.total')}>
            <BalanceGrid row={data.totals} />
          </Panel>
        )
      }
      error={error}
      errorAbove
      empty={t('mobile.fin2.gl.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
