import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money, moneyPlain } from '@/ui/format';
import { MonthStepper, YearStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { type DeclarationsSummary, declarationsPath, fetchDeclarations } from '@/workspaces/tax/declarations';
import { OfficialFormButton } from '@/workspaces/tax/officialFormButton';
import { PeriodPage, useMonth, useYear } from '@/workspaces/tax/periodPage';
import { periodLabel } from '@/workspaces/tax/periods';

/** Property and land tax of a year, and the excise of a month. */
export default function Declarations() {
  const { t } = useTranslation();
  const [year, setYear] = useYear();
  const [month, setMonth] = useMonth((today) => `${year}${today.slice(4, 7)}`);
  const path = declarationsPath(year, month);
  const load = async () => ({ month, ...(await fetchDeclarations(year, month)) });
  const report = useFresh(load, { question: String(year), watch: month });
  const isOld = report.data !== null && report.data.month !== month; // the year's taxes stay, another month's excise goes
  const step = (to: number) => {
    setMonth(month); // stays as it is
    setYear(to);
  };
  return (
    <PeriodPage
      report={isOld ? { ...report, error: null } : report}
      stepper={<YearStepper year={year} onChange={step} />}
      files={{ path, name: `beyannameler-${year}` }}
      head={
        <View style={kit.wrap}>
          {['EV', 'TV'].map((form) => (
            <OfficialFormButton key={form} form={form} period={String(year)} />
          ))}
          {['AKSIZ', 'YV', 'MEDEN'].map((form) => (
            <OfficialFormButton key={form} form={form} period={month} />
          ))}
        </View>
      }
    >
      {({ enabled, property, land, excise }) => (
        <>
          <PropertyTax property={property} on={enabled.property_tax} />
          <LandTax land={land} on={enabled.land_tax} />
          <Panel title={joined(t('tax.code.excise'), periodLabel(month))}>
            <MonthStepper period={month} onChange={setMonth} />
            {isOld ? (
              <PageState inline error={report.error} onRetry={() => report.reload()} />
            ) : (
              <Excise excise={excise} on={enabled.excise} />
            )}
          </Panel>
          <Panel title={`${t('tax.code.road_tax')} / ${t('tax.code.mining_tax')}`}>
            {!enabled.road_tax && !enabled.mining_tax && <SwitchedOff />}
            <Text style={kit.text}>{t('tax.road_hint')}</Text>
          </Panel>
        </>
      )}
    </PeriodPage>
  );
}

/** Leads to where taxes are switched on. */
function SwitchedOff() {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Notice tone="grey" text={t('tax.switched_off')} onPress={() => router.navigate('/manage/finance/tax/settings')}>
      <Text style={kit.link}>{t('tax.settings_title')}</Text>
    </Notice>
  );
}

function PropertyTax({ property, on }: { property: DeclarationsSummary['property']; on?: boolean }) {
  const { t } = useTranslation();
  const { by_location, exempt, rate, annual_tax, advances } = property;
  const range = ({ start, end }: { start: Amount; end: Amount }) =>
    `${t('tax.value_start')}: ${money(start)}\n${t('tax.value_end')}: ${money(end)}`;
  return (
    <Panel title={t('tax.code.property_tax')}>
      {!on && <SwitchedOff />}
      {by_location.map((row) => (
        <Pair key={row.location} bold="value" label={row.location} sub={range(row)} value={money(row.average)} />
      ))}
      <Pair bold="value" label={t('tax.exempt')} sub={range(exempt)} value={money(exempt.average)} />
      <Pair
        line="above"
        bold="both"
        label={`${t('tax.annual_property_tax')} (${numberOf(rate)}%)`}
        value={money(annual_tax)}
      />
      <Text style={kit.strong}>{t('tax.current_payments')}</Text>
      {advances.map(({ period, due, amount, status }) => (
        <Pair
          key={period}
          label={joined(periodLabel(period), fmtDate(due))}
          sub={status === 'open' ? undefined : codeText('tax.status.', status)}
          value={money(amount)}
        />
      ))}
    </Panel>
  );
}

function LandTax({ land, on }: { land: DeclarationsSummary['land']; on?: boolean }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('tax.code.land_tax')}>
      {!on && <SwitchedOff />}
      {land.plots.map(({ id, name, area_m2, purpose, region, exempt, tax }) => (
        <Pair
          key={id}
          bold="value"
          label={name}
          sub={joined(
            `${moneyPlain(area_m2)} m²`,
            codeText('tax.land_purpose.', purpose),
            codeText('tax.land_region.', region),
          )}
          value={exempt ? t('tax.exempt') : money(tax)}
        />
      ))}
      <Pair line="above" bold="both" label={t('tax.total')} value={money(land.total)} />
      {land.payments.map(({ due, amount }) => (
        <Pair key={due} label={t('tax.payment_by', { date: fmtDate(due) })} value={money(amount)} />
      ))}
    </Panel>
  );
}

function Excise({ excise, on }: { excise: DeclarationsSummary['excise']; on?: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      {!on && <SwitchedOff />}
      <Text style={kit.muted}>{t('tax.excise_hint')}</Text>
      {excise.rows.map(({ excise_code, qty, rate_per_unit, tax }) => (
        <Pair
          key={excise_code}
          bold="value"
          label={joined(excise_code, `${moneyPlain(qty)} × ${rate_per_unit ?? '?'}`)}
          value={rate_per_unit === null ? t('tax.no_rate') : money(tax)}
          color={rate_per_unit === null ? colors.danger : undefined}
        />
      ))}
      <Pair line="above" bold="both" label={t('tax.total')} value={money(excise.total)} />
    </>
  );
}
