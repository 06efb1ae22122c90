import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined, money, NONE } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { Track } from '@/ui/track';
import { useFresh } from '@/ui/useFresh';
import { OfficialFormButton } from '@/workspaces/tax/officialFormButton';
import { PeriodPage, QuarterStepper, useQuarter } from '@/workspaces/tax/periodPage';
import { yearOf } from '@/workspaces/tax/periods';
import { fetchOtherTax, type OtherTaxSummary, otherTaxPath, thresholdOf } from '@/workspaces/tax/profit';

const TAX = '/manage/finance/tax';

/** What else is paid for a quarter: simplified tax, tax kept back from vendors, and what property tax is reckoned from. */
export default function OtherTaxes() {
  const { t } = useTranslation();
  const router = useRouter();
  const [quarter, setQuarter] = useQuarter();
  const report = useFresh(() => fetchOtherTax(quarter), { question: quarter });
  return (
    <PeriodPage
      report={report}
      stepper={<QuarterStepper period={quarter} onChange={setQuarter} />}
      files={{ path: otherTaxPath(quarter), name: `diger-${quarter}` }}
      head={
        <View style={kit.wrap}>
          <OfficialFormButton form="OMV" period={quarter} />
          <OfficialFormButton form="SV" period={quarter} />
        </View>
      }
      foot={
        <MenuGroup>
          <MenuRow
            first
            icon="cash-register"
            tint="teal"
            lines={2}
            title={t('tax.nka_title')}
            onPress={() => router.navigate(`${TAX}/nka`)}
          />
        </MenuGroup>
      }
    >
      {({ simplified, withholding, property }) => (
        <>
          <SimplifiedTax tax={simplified} />
          <Panel title={t('tax.code.wht_other')}>
            {withholding.rows.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
            {withholding.rows.map(({ supplier_id, name, party_type, rate, withheld, paid }) => (
              <Pair
                key={supplier_id}
                bold="value"
                label={name}
                sub={joined(
                  `${codeText('tax.party.', party_type)} (${numberOf(rate)}%)`,
                  `${t('mobile.tax4.withheld')}: ${money(withheld)}`,
                )}
                value={money(paid)}
              />
            ))}
            <Pair line="above" bold="both" label={t('tax.withheld_total')} value={money(withholding.total)} />
            <Link label={t('tax.counterparties_title')} to={`${TAX}/counterparties`} />
          </Panel>
          <Panel title={t('tax.property_base')}>
            <Pair label={t('tax.value_start')} value={money(property.start)} />
            <Pair label={t('tax.value_end')} value={money(property.end)} />
            <Pair line="above" bold="both" label={t('tax.average')} value={money(property.average)} />
            <Link label={t('tax.fixed_assets_title')} to={`${TAX}/fixed-assets?year=${yearOf(quarter)}`} />
          </Panel>
        </>
      )}
    </PeriodPage>
  );
}

function Link({ label, to }: { label: string; to: string }) {
  const router = useRouter();
  return (
    <Tap role="link" onPress={() => router.navigate(to as Href)}>
      <Text style={kit.link}>{label}</Text>
    </Tap>
  );
}

/** With how near the company is to having to pay VAT instead. */
function SimplifiedTax({ tax }: { tax: OtherTaxSummary['simplified'] }) {
  const { t } = useTranslation();
  const { percent, tone, note } = thresholdOf(tax);
  return (
    <Panel title={t('tax.code.simplified_tax')}>
      <Pair label={t('tax.quarter_turnover')} value={money(tax.turnover)} />
      <Pair label={t('tax.turnover_12m')} value={money(tax.turnover_12m)} />
      <Pair
        line="above"
        bold="both"
        label={`${t('tax.code.simplified_tax')} (${numberOf(tax.rate)}%)`}
        value={money(tax.tax)}
      />
      <Text style={kit.muted}>{t('tax.vat_threshold', { amount: money(tax.threshold) })}</Text>
      <Track share={percent / 100} color={TINT[tone].fg} />
      <Text style={[kit.strong, { color: note ? TINT[tone].fg : colors.textMuted }]}>
        {joined(`${percent}%`, note && t(note))}
      </Text>
    </Panel>
  );
}
