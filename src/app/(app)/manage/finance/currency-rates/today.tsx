import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { anyError } from '@/ui/errors';
import { fmtDate, joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { num } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { rateError } from '@/workspaces/finance/rate/errors';
import { ratesToSend, rateText, type TypedRates } from '@/workspaces/finance/rate/todayRates';
import { fetchTodayRates, fmtRate, saveTodayRates, type TodayRates } from '@/workspaces/finance/rates';

const NONE: TypedRates = {};
const SAVE_FAILED = 'mobile.fin2.cr.save_failed';

/** The rates of a day, all currencies at once: the latest ones stand there, to be confirmed or corrected. */
export default function TodayRatesScreen() {
  const { t } = useTranslation();
  const now = useToday();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fx.rate.manage'));
  const [picked, setPicked] = useState<string | null>(null); // null: today
  const [typed, setTyped] = useState({ day: '', rates: NONE }); // they stay with their day when midnight passes
  const [saved, setSaved] = useState<string | null>(null);
  const day = picked ?? (typed.day || now);
  const record = useRecord(() => fetchTodayRates(day), {
    question: day,
    errorText: (e, action) => {
      const isUsed = e instanceof ApiError && e.code === 'fx_rate_used';
      return !action ? anyError(e) : isUsed ? rateError(e, SAVE_FAILED) : t(SAVE_FAILED);
    },
    terms: () => 'newest', // what a colleague has changed meanwhile is saved as he has left it
    steady: () => 'newest', // also when an earlier press has changed it, whose answer was lost
  });
  const { data, error, refusal, refreshing, reload, sending } = record;
  const busy = record.busy !== null;
  const can = manages && data !== null && ratesToSend(data.rows, typed.rates) !== null;

  const forget = () => setTyped({ day: '', rates: NONE });
  const pick = (chosen: string) => {
    if (chosen === day) return;
    setPicked(chosen);
    forget();
    setSaved(null);
  };
  const save = async ({ rate_date, rows: shown }: TodayRates) => {
    setSaved(null);
    await record.act(
      'save',
      async ({ rows }) => {
        // One that has just been locked goes along, so that the server says so.
        const locked = new Set(shown.flatMap((row) => (row.used ? [row.currency_code] : [])));
        const rates = ratesToSend(
          rows.map((row) => ({ ...row, used: locked.has(row.currency_code) })),
          typed.rates,
        );
        return { rows, rates: rates ?? [], answer: await saveTodayRates(rate_date, rates ?? []) };
      },
      ({ rows, rates, answer: { created, updated, unchanged } }) => {
        const counts = { created: created.length, updated: updated.length, unchanged: unchanged.length };
        setSaved(t('mobile.fin2.cr.saved', counts));
        const sent = new Map(rates.map(({ currency_code, rate }) => [currency_code, rate]));
        const now = rows.map((row) => ({ ...row, rate: sent.get(row.currency_code) ?? row.rate }));
        record.setData({ rate_date, rows: now }, day);
        forget();
      },
    );
  };

  return (
    <PageScroll
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      error={refusal ?? (data && error)}
      foot={
        <FooterButton
          label={t('common.save')}
          onPress={() => (data ? save(data) : undefined)}
          busy={busy}
          disabled={!can}
        />
      }
    >
      <Text style={kit.muted}>{t('mobile.fin2.cr.today_intro')}</Text>
      <DateField sheet required label={t('mobile.fin2.cr.date')} value={day} onChange={pick} disabled={busy} />
      {saved && <Text style={[kit.text, { color: TINT.green.fg }]}>{saved}</Text>}
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.rows.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.cr.no_currencies')}</Text>}
      {data && data.rows.length > 0 && (
        <Panel gap={0}>
          {data.rows.map((row, i) => (
            <RateRow
              key={row.currency_code}
              first={i === 0}
              row={row}
              text={rateText(row, typed.rates)}
              onType={(text) => setTyped(({ rates }) => ({ day, rates: { ...rates, [row.currency_code]: text } }))}
              editable={manages && !row.used && !sending}
            />
          ))}
        </Panel>
      )}
      {data?.rows.some((row) => row.used) && <Text style={kit.muted}>{t('mobile.fin2.cr.used_hint')}</Text>}
    </PageScroll>
  );
}

type RowProps = {
  row: TodayRates['rows'][number];
  text: string;
  onType: (text: string) => void;
  first: boolean;
  editable: boolean;
};

function RateRow({ row, text, onType, first, editable }: RowProps) {
  const { t } = useTranslation();
  const { currency_code, last_rate, last_date, used } = row;
  return (
    <View style={[kit.row, s.row, !first && kit.divided]}>
      <View style={kit.fill}>
        <Text style={kit.title}>{currency_code}</Text>
        <Text style={kit.muted}>
          {last_rate !== null && last_date
            ? `${t('mobile.fin2.cr.col_last')}: ${joined(fmtRate(last_rate), fmtDate(last_date))}`
            : t('mobile.fin2.cr.never')}
        </Text>
        {used && <Text style={[kit.muted, { color: colors.warning }]}>{t('mobile.fin2.cr.used')}</Text>}
      </View>
      <DecimalField
        accessibilityLabel={currency_code}
        comma="first"
        value={text}
        onChange={onType}
        fault={text !== '' && !(num(text) > 0) ? '' : undefined}
        editable={editable}
        style={[s.rate, !editable && s.off]}
      />
    </View>
  );
}

const s = StyleSheet.create({
  row: { paddingVertical: 10 },
  rate: { width: 112, textAlign: 'right', fontVariant: ['tabular-nums'] },
  off: { opacity: 0.55 },
});
