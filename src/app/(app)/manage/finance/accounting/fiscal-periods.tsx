import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { fmtDate } from '@/ui/format';
import { YearStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useRecord, useRowAction } from '@/ui/useRecord';
import {
  createFiscalYear,
  FISCAL_TONE,
  type FiscalPeriod,
  fetchFiscalPeriods,
  monthsOf,
  periodOf,
  turnFiscalMonth,
} from '@/workspaces/accounting/periods';

const periodErr = errorIn('mobile.acc3.finmenu.err');

/** The months of a year: which are open to entries, and which are closed. */
export default function FiscalPeriods() {
  const { t } = useTranslation();
  const now = useToday();
  const closes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.close'));
  const [year, setYear] = useState(Number(now.slice(0, 4)));
  const { data, error, refreshing, reload, busy, act } = useRecord(fetchFiscalPeriods, {
    errorText: periodErr,
    title: t('mobile.acc3.ui.error'),
    isWanted: () => true, // pressed again after a lost answer, it goes on with the months that are left
  });
  if (!data) return <PageState error={error} onRetry={reload} />;

  const months = monthsOf(data, year);
  const closedIn = (periods: readonly FiscalPeriod[]) =>
    monthsOf(periods, year).filter(({ status }) => status === 'closed');
  const create = async () => {
    const title = t('mobile.acc3.fiscal.create_btn', { year });
    if (await ask({ title, message: t('mobile.acc3.fiscal.confirm_create', { year }), yes: t('common.yes') }))
      await act('init', () => createFiscalYear(year));
  };
  const openAll = async () => {
    const title = t('mobile.acc3.fiscal.open_all_btn');
    if (await ask({ title, message: t('mobile.acc3.fiscal.confirm_open_all', { year }), yes: t('common.yes') }))
      await act('all', async (now) => {
        for (const { month } of closedIn(now)) await turnFiscalMonth({ year, month: Number(month), action: 'reopen' });
      });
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
      {closes && months.length === 12 && closedIn(data).length > 0 && (
        <Button label={t('mobile.acc3.fiscal.open_all_btn')} tone="green" busy={busy === 'all'} onPress={openAll} />
      )}
      {months.length === 0 && (
        <Panel title={t('mobile.acc3.fiscal.no_periods', { year })}>
          <Text style={kit.muted}>{t('mobile.acc3.fiscal.no_periods_hint')}</Text>
        </Panel>
      )}
      {months.map((one) => (
        <Month key={periodOf(one.year, one.month)} of={one} closes={closes} reload={reload} />
      ))}
      {months.length > 0 && months.length < 12 && (
        <Text style={kit.muted}>
          {t('mobile.acc3.fiscal.partial_hint', { created: months.length, remaining: 12 - months.length, year })}
        </Text>
      )}
    </PageScroll>
  );
}

type MonthProps = { of: FiscalPeriod; closes: boolean; reload: () => unknown };

function Month({ of, closes, reload }: MonthProps) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, { errorText: periodErr, title: t('mobile.acc3.ui.error'), row: of });
  const { status, closed_at } = of;
  const [year, month] = [Number(of.year), Number(of.month)];
  const period = periodOf(year, month);
  const label = monthLabel(`${period}-01`, i18n.language);
  const running = busy !== null;
  const turn = (action: 'close' | 'reopen') => act(action, () => turnFiscalMonth({ year, month, action }));
  const close = async () => {
    const title = t('mobile.acc3.fiscal.close_btn');
    if (await ask({ title, message: t('mobile.acc3.fiscal.confirm_close', { period: label }), yes: title }))
      await turn('close');
  };
  return (
    <Panel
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
          onPress={() => router.navigate({ pathname: '/manage/finance/closing/locks/[period]', params: { period } })}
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
            onPress={() => turn('reopen')}
          />
        )}
        {closes && status === 'open' && (
          <Button
            size="s"
            look="soft"
            tone="grey"
            label={t('mobile.acc3.fiscal.close_btn')}
            busy={running}
            onPress={close}
          />
        )}
      </View>
    </Panel>
  );
}
