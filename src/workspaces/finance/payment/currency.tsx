/*
 * Finds the exchange rate for a currency and a day, and draws the field where a user sees that
 * rate or types another over it. `useDocRate` flattens the answer of `load` into one shape, which
 * the caller hands to `RateFields` as `table`. The caller also keeps the typed rate, which wins
 * over the table as soon as it is above zero.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ApiError } from '@/core/api';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { detailOf } from '@/ui/errors';
import { fmtDate, inCurrency, money } from '@/ui/format';
import { DecimalField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchDocRate, fmtRate } from '../rates';

async function load(currency: string, day: string) {
  try {
    const { rate, rate_date } = await fetchDocRate(currency, day);
    return { rate: numberOf(rate), from: rate_date, missing: null };
  } catch (e) {
    // Only the answer that no rate exists becomes data, because the user can mend that by entering
    // one. Any other failure is thrown on, so that it is not mistaken for a missing rate.
    if (!(e instanceof ApiError && e.code === 'fx_rate_missing')) throw e;
    return { rate: 0, from: '', missing: String(detailOf(e).message ?? '') };
  }
}

/** The rate that a document of a day takes; 0 without one. It is read again when the user returns, say from the rates. */
export function useDocRate(currency: string | null, day: string) {
  // Without a currency there is no rate to ask for, so null takes the place of the loader.
  const { data, error, reload } = useFresh(currency ? () => load(currency, day) : null, {
    question: `${currency} ${day}`,
  });
  // The order of the spread matters: the defaults hold until `data` arrives and overrides them. An
  // error is passed on only while there is no data, so a failed second read does not stand beside
  // a rate that is already there.
  return { rate: 0, from: '', missing: null, ...data, error: data ? null : error, reload };
}

type Props = {
  currency: string;
  table: ReturnType<typeof useDocRate>;
  /** A rate typed over that of the table. */
  typed: string;
  onType: (rate: string) => void;
  amount: number;
  manats: number;
};

/** At which rate money in another currency is taken, and what it comes to. */
export function RateFields({ currency, table, typed, onType, amount, manats }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const own = numberOf(typed) > 0;
  // Compared with null because an empty message still means that the rate is missing; the status
  // then falls back to the general text. Typing 1.72 makes `own` true, and the error text, the
  // retry and the button to the rates all go.
  const missing = !own && table.missing !== null;
  const status = own
    ? t('mobile.fin2.fx.rate_typed')
    : missing
      ? table.missing || t('mobile.fin2.fx.no_rate')
      : table.from && t('mobile.fin2.fx.rate_from_table', { date: fmtDate(table.from) });
  return (
    <>
      <DecimalField
        label={t('mobile.fin2.fx.doc_rate', { cur: currency })}
        value={typed}
        onChange={onType}
        comma="first"
        decimals={6}
        placeholder={table.rate > 0 ? fmtRate(table.rate) : ''}
        editable={hasPerm(claims, 'fx.rate.override')}
      />
      {status ? <Text style={missing ? kit.error : kit.muted}>{status}</Text> : null}
      {!own && table.error && <PageState inline error={table.error} onRetry={table.reload} />}
      {missing && hasPerm(claims, 'fx.rate.manage') && (
        <Button
          look="soft"
          size="s"
          icon="currency-usd"
          label={t('mobile.fin2.fx.banner_btn')}
          onPress={() => router.navigate('/manage/finance/currency-rates/today')}
        />
      )}
      {manats > 0 && (
        <Text style={kit.strong}>
          {t('mobile.fin2.fx.footer', { fc: inCurrency(amount, currency), azn: money(manats) })}
        </Text>
      )}
    </>
  );
}
