import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ToggleRow } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { YearStepper } from '@/ui/monthPicker';
import { ListRow, MenuGroup, MenuRow, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { nextOfEach, routeOf } from '@/workspaces/tax/centre';
import { centrePath, fetchTaxCentre, TAX_TONE, type TaxCentreRow } from '@/workspaces/tax/filings';
import { PeriodPage, useYear } from '@/workspaces/tax/periodPage';
import { periodLabel } from '@/workspaces/tax/periods';

const TAX = '/manage/finance/tax';
const LINKS = [
  ['tax.calendar_title', TAX, 'calendar-clock'],
  ['tax.vat_title', `${TAX}/vat`, 'percent-outline'],
  ['tax.eqaime_title', `${TAX}/eqaime`, 'file-compare'],
  ['tax.decl_title', `${TAX}/declarations`, 'home-city-outline'],
  ['tax.profit_title', `${TAX}/profit`, 'chart-areaspline'],
  ['tax.fs_title', `${TAX}/fs`, 'file-chart-outline'],
  ['tax.other_title', `${TAX}/other`, 'receipt-text-outline'],
  ['tax.nka_title', `${TAX}/nka`, 'cash-register'],
  ['tax.code.transfer_pricing', `${TAX}/related-parties`, 'account-switch-outline'],
  ['tax.counterparties_title', `${TAX}/counterparties`, 'card-account-details-outline'],
  ['tax.fixed_assets_title', `${TAX}/fixed-assets`, 'office-building-outline'],
  ['tax.land_title', `${TAX}/land-plots`, 'map-outline'],
  ['mobile.tax4.codes.tax_codes', '/manage/finance/tax-codes', 'percent-box-outline'],
  ['tax.settings_tab.lines', `${TAX}/lines`, 'format-list-numbered'],
  ['tax.settings_title', `${TAX}/settings`, 'cog-outline'],
] as const;

/** The way to every tax screen, and how each tax of the year stands. */
export default function TaxCentre() {
  const { t } = useTranslation();
  const router = useRouter();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const [year, setYear] = useYear();
  const [all, setAll] = useState(false);
  const report = useFresh(() => fetchTaxCentre(year), { question: String(year) });
  const open = (route: string) => () => router.navigate(route as Href);
  return (
    <PeriodPage
      report={report}
      above={
        <>
          <MenuGroup>
            {LINKS.map(([title, route, icon], i) => (
              <MenuRow
                key={route}
                first={i === 0}
                icon={icon}
                tint="purple"
                lines={2}
                title={t(title)}
                onPress={open(route)}
              />
            ))}
          </MenuGroup>
          <SectionLabel>{t('tax.col_report')}</SectionLabel>
        </>
      }
      stepper={<YearStepper year={year} onChange={setYear} />}
      files={{ path: centrePath(year), name: `vergi-hesabatlari-${year}` }}
      head={<ToggleRow title={t('tax.all_periods')} value={all} onChange={setAll} />}
      foot={<Text style={kit.muted}>{t('tax.centre_note')}</Text>}
    >
      {(rows) =>
        (all ? rows : nextOfEach(rows)).map((row) => {
          const route = routeOf(row, edits);
          return <TaxRow key={`${row.tax_code} ${row.period}`} row={row} onPress={route ? open(route) : undefined} />;
        })
      }
    </PeriodPage>
  );
}

function TaxRow({ row, onPress }: { row: TaxCentreRow; onPress?: () => void }) {
  const { t } = useTranslation();
  const { tax_code, frequency, period, due, status, locked, errors, amount } = row;
  return (
    <ListRow
      title={codeText('tax.code.', tax_code)}
      subtitle={joined(codeText('tax.freq.', frequency), periodLabel(period), fmtDate(due))}
      lines={3}
      subLines={4}
      value={money(amount)}
      onPress={onPress}
    >
      <View style={[kit.wrap, { alignItems: 'center' }]}>
        <Pill label={codeText('tax.status.', status)} tone={toneOf(TAX_TONE, status)} />
        {locked && <Icon name="lock" size={16} color={colors.textMuted} />}
        {errors > 0 && <Pill label={t('tax.n_errors', { count: errors })} tone="red" />}
      </View>
    </ListRow>
  );
}
