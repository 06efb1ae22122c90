import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sameFields } from '@/core/sameFields';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, money } from '@/ui/format';
import { YearStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useLink } from '@/ui/useLink';
import { useWorking } from '@/ui/working';
import { filingRoute } from '@/workspaces/tax/centre';
import { OfficialFormButton } from '@/workspaces/tax/officialFormButton';
import { PeriodPage, useYearOrQuarter } from '@/workspaces/tax/periodPage';
import { isQuarter, quarterLabel, yearOf } from '@/workspaces/tax/periods';
import { fetchProfitTax, type ProfitTaxReport, profitTaxPath } from '@/workspaces/tax/profit';
import { TaxLock } from '@/workspaces/tax/taxLock';

const TAX = '/manage/finance/tax';
const MARKS: Partial<Record<string, string>> = { deductible: '✓', limited: '~', non_deductible: '✕' };
const shortLabel = (period: string) => (isQuarter(period) ? quarterLabel(Number(period.slice(6))) : period);
const statusLabel = (status: string) => `${MARKS[status] ?? ''} ${codeText('tax.pts.', status)}`.trim();

/** The profit tax of a year or a quarter: what came in, what is taken off, and what is paid ahead. */
export default function ProfitTax() {
  const { t } = useTranslation();
  const router = useRouter();
  const [period, setPeriod] = useYearOrQuarter();
  const year = yearOf(period);
  const whole = !isQuarter(period);
  const working = useWorking();
  const report = useFresh(() => fetchProfitTax(period), { question: period });
  return (
    <PeriodPage
      report={report}
      stepper={
        <>
          <YearStepper year={year} onChange={(to) => setPeriod(to + period.slice(4))} />
          <ChipSet
            options={[String(year), ...[1, 2, 3, 4].map((n) => `${year}-Q${n}`)]}
            value={period}
            onChange={setPeriod}
            labelOf={shortLabel}
            disabled={working}
          />
          <Text style={kit.muted}>{t('tax.profit_period_hint')}</Text>
        </>
      }
      files={{ path: profitTaxPath(period), name: `menfeet-${period}` }}
      head={
        <>
          {whole && <OfficialFormButton form="MV" period={period} />}
          <MenuGroup>
            <MenuRow
              first
              icon="file-tree-outline"
              tint="purple"
              lines={2}
              title={t('tax.account_mapping_title')}
              onPress={() => router.navigate(`${TAX}/mapping`)}
            />
          </MenuGroup>
        </>
      }
    >
      {(data) => (
        <>
          {whole && (
            <TaxLock
              tax="profit_tax"
              period={period}
              report={data}
              reload={report.reload}
              still={async () => {
                const { income_sales, income_other, taxable_profit, profit_tax } = data;
                return sameFields(await fetchProfitTax(period), {
                  income_sales,
                  income_other,
                  taxable_profit,
                  profit_tax,
                });
              }}
            />
          )}
          {data.warnings.unmapped_accounts.length > 0 && (
            <Notice tone="orange" text={`${t('tax.warn_unmapped')}: ${data.warnings.unmapped_accounts.join(', ')}`} />
          )}
          <Reckoning data={data} year={year} />
          <Advances quarters={data.quarters} />
          <Panel title={t('tax.tax_depreciation')}>
            {data.depreciation_groups.map(({ group, amount }) => (
              <Pair key={group} label={codeText('tax.depr.', group)} value={money(amount)} />
            ))}
            <Pair line="above" bold="both" label={t('tax.total')} value={money(data.tax_depreciation)} />
          </Panel>
        </>
      )}
    </PeriodPage>
  );
}

function Reckoning({ data, year }: { data: ProfitTaxReport; year: number }) {
  const { t } = useTranslation();
  const link = useLink();
  const open = (id: string | null) =>
    link(
      id
        ? {
            pathname: '/manage/finance/accounting/account/[id]',
            params: { id, from: `${year}-01-01`, to: `${year}-12-31` },
          }
        : `${TAX}/declarations?year=${year}`,
    );
  return (
    <>
      <Panel title={t('mobile.fin2.gl.revenue')}>
        <Pair bold="value" label={t('tax.fsl.revenue')} value={money(data.income_sales)} />
        <Pair bold="value" label={t('tax.fsl.other_income')} value={money(data.income_other)} />
        <View style={{ paddingLeft: 18, gap: 8 }}>
          {data.income_rows.map(({ account_id, code, name, amount }) => (
            <Pair key={account_id} label={`${code} ${name}`} value={money(amount)} onPress={open(account_id)} />
          ))}
        </View>
      </Panel>
      <Panel title={t('mobile.fin2.gl.expense')}>
        {data.expense_rows.map(({ account_id, code, name, mapped, status, amount }) => (
          <Pair
            key={`${code} ${name}`}
            label={`${code} ${name}${mapped ? '' : ' *'}`}
            sub={statusLabel(status)}
            value={money(amount)}
            onPress={open(account_id)}
          />
        ))}
        <Pair label={t('tax.tax_depreciation')} sub={statusLabel('deductible')} value={money(data.tax_depreciation)} />
        <Pair line="above" bold="both" label={t('tax.taxable_profit')} value={money(data.taxable_profit)} />
        <Pair
          bold="both"
          label={`${t('tax.code.profit_tax')} (${numberOf(data.rate)}%)`}
          value={money(data.profit_tax)}
        />
      </Panel>
    </>
  );
}

/** What is paid ahead each quarter; those who may change it open its filing. */
function Advances({ quarters }: Pick<ProfitTaxReport, 'quarters'>) {
  const { t } = useTranslation();
  const router = useRouter();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  return (
    <Panel title={t('tax.current_payments')}>
      {quarters.map(({ period, status, due, paid_amount, calculated }) => (
        <Pair
          key={period}
          bold="value"
          label={shortLabel(period)}
          sub={status === 'open' ? fmtDate(due) : codeText('tax.status.', status)}
          value={money(paid_amount ?? calculated)}
          onPress={
            edits ? () => router.navigate(filingRoute({ tax_code: 'profit_tax_advance', period }) as Href) : undefined
          }
        />
      ))}
    </Panel>
  );
}
