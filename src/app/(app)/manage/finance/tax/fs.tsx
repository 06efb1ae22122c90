import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { sameFields } from '@/core/sameFields';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { YearStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useLink } from '@/ui/useLink';
import { useTaxLists } from '@/workspaces/tax/lists';
import { PeriodPage, useYear } from '@/workspaces/tax/periodPage';
import {
  CASH_FIGURES,
  EQUITY_FIGURES,
  type FinancialStatements,
  type FsLine,
  fetchFinancialStatements,
  fsPath,
  PL_FIGURES,
} from '@/workspaces/tax/statements';
import { TaxLock } from '@/workspaces/tax/taxLock';

const TABS = ['balance', 'pl', 'cash', 'equity', 'notes'] as const;

/** The year's balance sheet and the other statements, each beside the year before. */
export default function FinancialStatementsScreen() {
  const { t } = useTranslation();
  const [year, setYear] = useYear();
  const [standard, setStandard] = useState('ifrs');
  const [tab, setTab] = useState<(typeof TABS)[number]>('balance');
  const codes = useTaxLists();
  const report = useFresh(() => fetchFinancialStatements(year, standard), { question: `${year} ${standard}` });
  return (
    <PeriodPage
      report={report}
      stepper={
        <>
          <YearStepper year={year} onChange={setYear} />
          <ChipSet
            options={codes('standards')}
            value={standard}
            onChange={setStandard}
            labelOf={(code) => codeText('tax.std.', code)}
          />
        </>
      }
      files={{ path: fsPath(year, standard), name: `maliyye-${year}` }}
    >
      {(data) => (
        <>
          <TaxLock
            tax="annual_fs"
            period={String(year)}
            report={data}
            reload={report.reload}
            still={async () => {
              const { balance, pl } = data;
              return sameFields(await fetchFinancialStatements(year, standard), { balance, pl });
            }}
          />
          <ChipSet
            tabs
            scroll
            look="pill"
            options={TABS}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`tax.fs_tab.${one}`)}
          />
          {tab === 'balance' && <Balance data={data} />}
          {tab === 'pl' && (
            <Figures
              title={t('tax.fs_tab.pl')}
              names={PL_FIGURES}
              labels="tax.fsl."
              of={data.pl}
              bold={['gross_profit', 'profit_before_tax', 'net_profit']}
              hint={data.pl.income_tax_from_report && t('tax.tax_from_report')}
            />
          )}
          {tab === 'cash' && (
            <Figures
              title={t('tax.fs_tab.cash')}
              names={CASH_FIGURES}
              labels="tax.cf."
              of={data.cash_flow}
              bold={['opening_cash', 'closing_cash']}
              hint={t('tax.cf_hint')}
            />
          )}
          {tab === 'equity' && (
            <Figures
              title={t('tax.fs_tab.equity')}
              names={EQUITY_FIGURES}
              labels="tax.eqc."
              of={data.equity_changes}
              bold={['closing']}
            />
          )}
          {tab === 'notes' && <Notes notes={data.notes} year={year} />}
          <Checks checks={data.checks} />
        </>
      )}
    </PeriodPage>
  );
}

const nameOf = (line: string) => codeText('tax.fsl.', line);

function Balance({ data }: { data: FinancialStatements }) {
  const { t } = useTranslation();
  const { assets, equity, liabilities, ...totals } = data.balance;
  const lines = (some: FsLine[]) =>
    some.map(({ line, current, prior }) => (
      <Pair key={line} bold="value" label={nameOf(line)} sub={money(prior)} value={money(current)} />
    ));
  const total = (label: string, { current, prior }: Omit<FsLine, 'line'>) => (
    <Pair line="above" bold="both" label={label} sub={money(prior)} value={money(current)} />
  );
  return (
    <>
      <Text style={kit.muted}>{`${fmtDate(data.as_of)} · (${fmtDate(data.prior_as_of)})`}</Text>
      <Panel title={t('mobile.fin2.gl.assets')}>
        {lines(assets)}
        {total(t('mobile.fin2.gl.assets_total'), totals.assets_total)}
      </Panel>
      <Panel title={t('tax.liabilities_equity')}>
        {lines(equity)}
        {total(t('mobile.fin2.gl.equity_total'), totals.equity_total)}
        {lines(liabilities)}
        {total(t('mobile.fin2.gl.liabilities_total'), totals.liabilities_total)}
      </Panel>
    </>
  );
}

type FiguresProps<K extends string> = {
  title: string;
  names: readonly K[];
  /** The beginning of the keys of their texts. */
  labels: string;
  of: Record<K, Amount>;
  bold: K[];
  hint?: string | false;
};

function Figures<K extends string>({ title, names, labels, of, bold, hint }: FiguresProps<K>) {
  return (
    <Panel title={title}>
      {names.map((name) => (
        <Pair
          key={name}
          bold={bold.includes(name) ? 'both' : undefined}
          label={codeText(labels, name)}
          value={money(of[name])}
        />
      ))}
      {hint && <Text style={kit.muted}>{hint}</Text>}
    </Panel>
  );
}

/** What each line is made of: accounts, whose cards open for the year. */
function Notes({ notes, year }: { notes: FinancialStatements['notes']; year: number }) {
  const link = useLink();
  const open = (id: string) =>
    link({
      pathname: '/manage/finance/accounting/account/[id]',
      params: { id, from: `${year}-01-01`, to: `${year}-12-31` },
    });
  return notes.map(({ line, current, accounts }) => (
    <Panel key={line} title={unbroken(joined(nameOf(line), money(current)))}>
      {accounts.map((row) => {
        const { account_id: id } = row;
        return (
          <Pair
            key={row.code}
            bold="value"
            label={`${row.code} ${row.name}`}
            sub={money(row.prior)}
            value={money(row.current)}
            onPress={id ? open(id) : undefined}
          />
        );
      })}
    </Panel>
  ));
}

/** Whether the statements agree with themselves, and the way to what they leave out. */
function Checks({ checks }: { checks: FinancialStatements['checks'] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { balance_ok, balance_difference, profit_ok, unmapped_accounts: unmapped } = checks;
  const text = joined(
    `${t('tax.checks')}: ${t('tax.check_balance')} ${balance_ok ? '✓' : `✗ (${money(balance_difference)})`}`,
    `${t('tax.check_profit')} ${profit_ok ? '✓' : '✗'}`,
    unmapped.length > 0 && `${t('tax.unmapped_n', { count: unmapped.length })} (${unmapped.join(', ')})`,
  );
  if (unmapped.length === 0) return <Notice tone={balance_ok && profit_ok ? 'green' : 'orange'} text={text} />;
  return (
    <Notice tone="orange" text={text} onPress={() => router.navigate('/manage/finance/tax/mapping')}>
      <Text style={kit.link}>{t('tax.account_mapping_title')}</Text>
    </Notice>
  );
}
