import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { DayField } from '@/ui/dayField';
import { dmy } from '@/ui/days';
import { Across } from '@/ui/form';
import { money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { DecimalField, DigitField, MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import { useBusinessToday } from '@/ui/useDay';
import { type CreditQuoteLine, fetchCreditSettings, fetchInternalQuote, type InternalCreditQuote } from './calls';
import { QuoteBox } from './sale/quoteBox';
import { useQuote } from './sale/useQuote';
import { coversAll, type InternalCreditInput, refusalText, withDefaults } from './saleCredit';

type Props = {
  total: number;
  lines: readonly CreditQuoteLine[];
  value: InternalCreditInput;
  onChange: (value: InternalCreditInput) => void;
  /** Gets the newest quote, and null whenever none is valid. */
  onQuote: (quote: InternalCreditQuote | null) => void;
  /** Null while the sale has no customer. */
  customerName: string | null;
};

/** The terms of an instalment contract between the store and the customer. */
export function InternalCreditPanel({ total, lines, value, onChange, onQuote, customerName }: Props) {
  const { t } = useTranslation();
  const today = useBusinessToday();
  const set = (change: Partial<InternalCreditInput>) => onChange({ ...value, ...change });

  const newest = useRef({ value, onChange });
  useLayoutEffect(() => {
    newest.current = { value, onChange };
  });
  useEffect(() => {
    let gone = false;
    fetchCreditSettings()
      .then((settings) => {
        const { value, onChange } = newest.current; // what was typed meanwhile stays
        const filled = withDefaults(value, settings);
        if (!gone && filled !== value) onChange(filled);
      })
      .catch(() => {}); // the seller types the terms
    return () => {
      gone = true;
    };
  }, []);

  const [down_payment, months, rate_pct] = [value.down_payment, value.months, value.rate_pct].map((one) =>
    numberOf(one),
  );
  const { quote, waiting, retry } = useQuote(
    fetchInternalQuote,
    months > 0 && total > 0 && down_payment < total
      ? { total, down_payment, months, rate_pct, first_due: value.first_due || null, lines }
      : null,
    onQuote,
  );
  return (
    <View style={{ gap: 12 }}>
      {customerName === null && <Notice tone="orange" text={t('mobile.sales2.cr.need_customer')} />}
      <Pair label={t('mobile.sales2.cr.customer')} value={customerName ?? '—'} none="hide" />
      <Across>
        <MoneyField
          label={t('mobile.sales2.cr.down_payment')}
          comma="first"
          placeholder="0,00"
          value={value.down_payment}
          onChange={(paid) => set({ down_payment: paid })}
        />
        <DigitField
          label={t('mobile.sales2.cr.months_label')}
          most={2}
          value={value.months}
          onChange={(count) => set({ months: count })}
        />
      </Across>
      <Across>
        <DecimalField
          label={t('mobile.sales2.cr.rate')}
          comma="first"
          placeholder="0"
          value={value.rate_pct}
          onChange={(rate) => set({ rate_pct: rate })}
        />
        <DayField
          label={t('mobile.sales2.cr.first_due')}
          sheet
          clear
          after={today}
          until="2100-12-31"
          value={value.first_due}
          opens={quote?.first_due}
          placeholder={dmy(quote?.first_due) || undefined}
          onChange={(first_due) => set({ first_due })}
        />
      </Across>
      {coversAll(total, value.down_payment) && <Notice tone="red" text={t('mobile.sales2.cr.down_too_big')} />}
      <QuoteBox waiting={waiting} retry={retry} refused={quote && !quote.ok ? refusalText(quote) : null}>
        {quote && (
          <>
            {down_payment > 0 && <Pair label={t('mobile.sales2.cr.cash_today')} value={money(down_payment)} />}
            <Pair label={t('mobile.sales2.cr.int_credit')} value={money(quote.principal)} />
            <Pair label={t('mobile.sales2.cr.interest', { count: months })} value={money(quote.interest_total)} />
            <Pair bold="both" label={t('mobile.sales2.cr.monthly')} value={money(quote.monthly_payment)} />
            {quote.profit !== null && quote.profit !== undefined && (
              <Pair
                bold="both"
                label={t('mobile.sales2.cr.profit_sale')}
                value={money(quote.profit)}
                color={TINT.orange.fg}
              />
            )}
            <Plan lines={quote.lines} />
          </>
        )}
      </QuoteBox>
    </View>
  );
}

function Plan({ lines }: Pick<InternalCreditQuote, 'lines'>) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Tap onPress={() => setOpen(!open)} style={{ paddingVertical: 8 }}>
        <Text style={kit.link}>{t(open ? 'mobile.sales2.cr.hide_plan' : 'mobile.sales2.cr.show_plan')}</Text>
      </Tap>
      {open &&
        lines.map((line) => (
          <Pair key={line.n} label={`${line.n}. ${dmy(line.due_date)}`} value={money(line.payment)} />
        ))}
    </>
  );
}
