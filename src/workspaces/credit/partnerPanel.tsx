import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Across, Field } from '@/ui/form';
import { minus, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import {
  type CreditPartner,
  type CreditQuoteLine,
  fetchCreditPartners,
  fetchCreditQuote,
  type PartnerCreditQuote,
} from './calls';
import { QuoteBox } from './sale/quoteBox';
import { useQuote } from './sale/useQuote';
import { coversAll, creditPart, type PartnerCreditInput, pctText, settlePartner } from './saleCredit';

type Props = {
  /** With the part that is paid at once. */
  total: number;
  lines: readonly CreditQuoteLine[];
  value: PartnerCreditInput;
  onChange: (value: PartnerCreditInput) => void;
  /** Gets the newest quote, and null whenever none is valid. */
  onQuote: (quote: PartnerCreditQuote | null) => void;
};

/** The terms on which a partner finances a sale. */
export function PartnerCreditPanel(props: Props) {
  const { t } = useTranslation();
  const { data: partners, error, reload } = useFresh(fetchCreditPartners, { focus: false });
  if (!partners) return <PageState inline error={error} onRetry={() => reload()} />;
  if (partners.length === 0) return <Notice tone="orange" text={t('mobile.sales2.cr.no_partners')} />;
  return <Terms {...props} partners={partners} />;
}

function Terms({ total, lines, value, onChange, onQuote, partners }: Props & { partners: CreditPartner[] }) {
  const { t } = useTranslation();
  const settled = settlePartner(value, partners);
  useEffect(() => {
    if (settled !== value) onChange(settled);
  }, [settled, value, onChange]);

  const partner = partners.find((one) => one.id === value.partner_id);
  const { term_months } = value;
  const credit_amount = creditPart(total, value.cash_part);
  const asks = value.partner_id !== '' && term_months && credit_amount > 0 && lines.length > 0;
  const { quote, waiting, retry } = useQuote(
    fetchCreditQuote,
    asks ? { partner_id: value.partner_id, term_months, credit_amount, lines } : null,
    onQuote,
  );
  const noTariff = quote?.code === 'credit_no_tariff' && partner && term_months;
  const refused = noTariff
    ? t('mobile.sales2.cr.no_tariff', { partner: partner.name, count: term_months })
    : (quote?.message ?? '');
  return (
    <View style={{ gap: 12 }}>
      <SelectField
        captioned
        title={t('mobile.sales2.cr.partner')}
        icon="bank-outline"
        placeholder={t('mobile.sales2.cr.pick')}
        options={partners.map(({ id, name }) => ({ id, label: name }))}
        selectedId={value.partner_id}
        onSelect={(id) => onChange({ ...value, partner_id: id ?? '', term_months: null })}
      />
      {partner?.terms.length === 0 && <Notice tone="orange" text={t('mobile.kredit4.tariffs.empty')} />}
      {partner && partner.terms.length > 0 && (
        <SelectField
          captioned
          title={t('mobile.sales2.cr.term')}
          icon="calendar-month-outline"
          placeholder={t('mobile.sales2.cr.pick_term')}
          options={partner.terms.map((count) => ({
            id: String(count),
            label: t('mobile.sales2.cr.months', { count }),
          }))}
          selectedId={String(term_months)}
          onSelect={(id) => onChange({ ...value, term_months: Number(id) })}
        />
      )}
      <Across>
        <MoneyField
          label={t('mobile.sales2.cr.down_payment')}
          comma="first"
          placeholder="0,00"
          value={value.cash_part}
          onChange={(cash_part) => onChange({ ...value, cash_part })}
        />
        <Field
          label={t('mobile.sales2.cr.contract_no')}
          autoCorrect={false}
          maxLength={60}
          value={value.contract_no}
          onChangeText={(contract_no) => onChange({ ...value, contract_no })}
        />
      </Across>
      {coversAll(total, value.cash_part) && <Notice tone="red" text={t('mobile.sales2.cr.cash_too_big')} />}
      <QuoteBox waiting={waiting} retry={retry} refused={quote && !quote.ok ? refused : null}>
        {quote && (
          <>
            <Pair label={t('mobile.sales2.cr.sale')} value={money(quote.sale_total)} />
            {numberOf(value.cash_part) > 0 && (
              <Pair label={t('mobile.sales2.cr.cash_today')} value={money(quote.cash_part)} />
            )}
            <Pair label={t('mobile.sales2.cr.credit_part')} value={money(quote.credit_amount)} />
            <Earnings of={quote} />
          </>
        )}
      </QuoteBox>
    </View>
  );
}

type Earned = Pick<
  PartnerCreditQuote,
  'partner_name' | 'commission_pct' | 'commission_amount' | 'net_amount' | 'cost_amount' | 'profit'
>;

/** What the store keeps of the sale; nothing for those who may not see it. */
export function Earnings({ of: credit }: { of: Earned }) {
  const { t } = useTranslation();
  if (credit.commission_amount === null || credit.commission_amount === undefined) return null;
  return (
    <>
      <Pair
        label={t('mobile.sales2.cr.commission', { pct: pctText(credit.commission_pct) })}
        value={minus(credit.commission_amount)}
      />
      <Pair
        bold="both"
        label={t('mobile.sales2.cr.net', { partner: credit.partner_name ?? '' })}
        value={money(credit.net_amount)}
      />
      <Pair label={t('mobile.sales2.cr.cost')} value={minus(credit.cost_amount)} />
      <Pair bold="both" label={t('mobile.sales2.cr.profit')} value={money(credit.profit)} color={TINT.orange.fg} />
    </>
  );
}
