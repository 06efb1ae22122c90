import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { dmy } from '@/ui/days';
import { errorText } from '@/ui/errors';
import { joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { collRange, TURNOVER_MONTHS, type TurnoverMonth } from '@/workspaces/field/collections';
import { fetchMyTurnover } from '@/workspaces/field/reports';

const notLoaded = (e: unknown) => errorText(e, { none: 'mobile.field.turnover_error' });

/** What the agent has sold and collected in a month. */
export default function Turnover() {
  const { t } = useTranslation();
  const router = useRouter();
  const [month, setMonth] = useState<TurnoverMonth>('this_month');
  const { from, to } = collRange(month, useToday());
  const { data, error, busy, reload } = useFresh(() => fetchMyTurnover(from, to), {
    question: `${from} ${to}`,
    focus: false,
    errorText: notLoaded,
  });

  return (
    <PageScroll>
      <ChipSet
        look="segment"
        tabs
        options={TURNOVER_MONTHS}
        value={month}
        onChange={setMonth}
        labelOf={(one) => t(`mobile.field.${one}`)}
      />
      {data ? (
        <>
          <Text style={kit.muted}>
            {dmy(data.date_from)} - {dmy(data.date_to)}
          </Text>
          <Panel gap={4}>
            <Text style={kit.muted}>{t('mobile.field.net_sales')}</Text>
            <Text style={s.figure}>{money(data.net_sales)}</Text>
            <Text style={kit.muted}>
              {joined(
                `${t('mobile.field.gross_sales')} ${money(data.gross_sales)}`,
                `${t('mobile.field.returns')} ${money(data.sales_returns)}`,
              )}
            </Text>
          </Panel>
          <Panel
            gap={4}
            title={t('mobile.field.collections')}
            right={<Text style={kit.link}>{t('mobile.field.coll_show')}</Text>}
            onPress={() => router.navigate(`/field/collections?period=${month}`)}
          >
            <Text style={s.figure}>{money(data.collections)}</Text>
          </Panel>
          <Text style={kit.text}>
            {t('mobile.field.customers_count')}: {data.customer_count}
          </Text>
        </>
      ) : error ? (
        <Notice tone="red" icon="alert-circle-outline">
          <Text style={[kit.strong, s.error]}>{error}</Text>
          <Text style={[kit.muted, s.error]}>{t('mobile.field.turnover_no_permission')}</Text>
          <View style={s.retry}>
            <Button
              label={t('common.retry')}
              icon="refresh"
              size="s"
              look="line"
              tone="red"
              busy={busy}
              onPress={reload}
            />
          </View>
        </Notice>
      ) : (
        <PageState inline />
      )}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  figure: { ...fonts.display, fontSize: 26, color: colors.text },
  error: { color: TINT.red.fg },
  retry: { flexDirection: 'row' },
});
