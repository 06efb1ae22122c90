import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { ask, tell } from '@/ui/dialog';
import { fmtDate } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import {
  createFiscalYear,
  FISCAL_TONE,
  fetchFiscalPeriods,
  monthsOf,
  periodOf,
  turnFiscalMonth,
} from '@/workspaces/accounting/closing/periods';
import { errorIn, YearStepper } from '@/workspaces/finance/kit';

const periodErr = errorIn('mobile.acc3.finmenu.err');

/** The months of a year: which are open to entries, and which are closed. */
export default function FiscalPeriods() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const closes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.close'));
  const [year, setYear] = useState(Number(now.slice(0, 4)));
  const { data, error, refreshing, reload } = useFresh(fetchFiscalPeriods);
  const { busy, run } = useAction();
  useStay(busy !== null);
  if (!data) return <PageState error={error} onRetry={reload} />;

  const months = monthsOf(data, year);
  const closed = months.filter(({ status }) => status === 'closed');
  const act = (name: string, work: () => Promise<unknown>) =>
    run(name, async () => {
      await work().catch((e) => tell(t('mobile.acc3.ui.error'), periodErr(e, name)));
      await reload();
    });
  const create = async () => {
    const title = t('mobile.acc3.fiscal.create_btn', { year });
    if (await ask({ title, message: t('mobile.acc3.fiscal.confirm_create', { year }), yes: t('common.yes') }))
      await act('init', () => createFiscalYear(year));
  };
  const openAll = async () => {
    const title = t('mobile.acc3.fiscal.open_all_btn');
    if (await ask({ title, message: t('mobile.acc3.fiscal.confirm_open_all', { year }), yes: t('common.yes') }))
      await act('all', async () => {
        for (const { month } of closed) await turnFiscalMonth({ year, month: Number(month), action: 'reopen' });
      });
  };
  const close = async (month: number, period: string) => {
    const title = t('mobile.acc3.fiscal.close_btn');
    if (await ask({ title, message: t('mobile.acc3.fiscal.confirm_close', { period }), yes: title }))
      await act(String(month), () => turnFiscalMonth({ year, month, action: 'close' }));
  };

  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      <Text style={kit.muted}>{t('mobile.acc3.fiscal.subtitle')}</Text>
      <YearStepper year={year} onChange={setYear} />
      {closes && months.length < 12 && (
        <Button
          label={t('mobile.acc3.fiscal.create_btn', { year })}
          icon="calendar-plus"
          busy={busy === 'init'}
          onPress={create}
        />
      )}
      {closes && months.length === 12 && closed.length > 0 && (
        <Button label={t('mobile.acc3.fiscal.open_all_btn')} tone="green" busy={busy === 'all'} onPress={openAll} />
      )}
      {months.length === 0 && (
        <Panel title={t('mobile.acc3.fiscal.no_periods', { year })}>
          <Text style={kit.muted}>{t('mobile.acc3.fiscal.no_periods_hint')}</Text>
        </Panel>
      )}
      {months.map(({ month: text, status, closed_at }) => {
        const month = Number(text);
        const period = periodOf(year, month);
        const label = monthLabel(`${period}-01`, i18n.language);
        const running = busy === String(month);
        return (
          <Panel
            key={period}
            title={label}
            right={
              <Pill
                label={running ? '…' : codeText('mobile.acc3.fiscal.status_', status)}
                tone={toneOf(FISCAL_TONE, status)}
              />
            }
          >
            {status === 'closed' && closed_at && <Text style={kit.muted}>{fmtDate(closed_at)}</Text>}
            {status === 'locked' && <Text style={kit.muted}>{t('mobile.acc3.fiscal.locked_note')}</Text>}
            <View style={[kit.row, { flexWrap: 'wrap' }]}>
              <Button
                leads
                size="s"
                look="soft"
                label={t('mobile.acc3.close.locks_nav')}
                onPress={() =>
                  router.navigate({ pathname: '/manage/finance/closing/locks/[period]', params: { period } })
                }
              />
              <Button
                leads
                size="s"
                look="soft"
                label={t('mobile.acc3.close.nav')}
                onPress={() => router.navigate({ pathname: '/manage/finance/closing', params: { period } })}
              />
              {closes && status === 'closed' && (
                <Button
                  size="s"
                  tone="green"
                  label={t('mobile.acc3.fiscal.open_btn')}
                  busy={running}
                  onPress={() => act(String(month), () => turnFiscalMonth({ year, month, action: 'reopen' }))}
                />
              )}
              {closes && status === 'open' && (
                <Button
                  size="s"
                  look="soft"
                  tone="grey"
                  label={t('mobile.acc3.fiscal.close_btn')}
                  busy={running}
                  onPress={() => close(month, label)}
                />
              )}
            </View>
          </Panel>
        );
      })}
      {months.length > 0 && months.length < 12 && (
        <Text style={kit.muted}>
          {t('mobile.acc3.fiscal.partial_hint', { created: months.length, remaining: 12 - months.length, year })}
        </Text>
      )}
    </PageScroll>
  );
}
