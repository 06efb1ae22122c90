import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import type { Amount } from '@/core/amount';
import { textOf } from '@/i18n/i18n';
import { Figures } from '@/ui/figure';
import { unbroken } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow, SectionLabel, StatCard } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT, type Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { faErr } from '@/workspaces/assets/errors';
import { type FaSummary, fetchFaSummary } from '@/workspaces/assets/reports';
import { amt, FA, fmtMonth } from '@/workspaces/assets/texts';

type Row = [name: string, icon: IconName, tint: Tone, to: string];
const WORK: Row[] = [
  ['register', 'format-list-bulleted', 'purple', '/register'],
  ['run', 'calculator-variant-outline', 'green', '/run'],
  ['reports', 'chart-box-outline', 'blue', '/reports'],
  ['tax_book', 'book-open-variant', 'orange', '/tax-book'],
  ['counts', 'clipboard-check-outline', 'teal', ''],
  ['find', 'qrcode-scan', 'purple', '/find'],
];
const SETUP: Row[] = [
  ['from_stock', 'package-variant-closed', 'orange', '/from-stock'],
  ['opening', 'file-excel-outline', 'green', '/opening'],
  ['settings', 'cog-outline', 'grey', '/settings'],
];

/** What the company owns for long, and all that is done with it. */
export default function AssetsHub() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, refreshing, reload } = useFresh(() => fetchFaSummary(), { errorText: faErr });
  const open = (to: string) => () => router.navigate((FA + to) as Href);
  const figure = (value: Amount | undefined) => (data ? unbroken(amt(value)) : '—');
  return (
    <PageScroll error={error} refreshing={refreshing} onRefresh={() => reload(true)}>
      <Figures across={2}>
        <StatCard
          icon="cash-multiple"
          tint="purple"
          label={t('mobile.fa3.cost')}
          value={figure(data?.cost)}
          onPress={open('/register')}
        />
        <StatCard
          icon="chart-line-variant"
          tint="orange"
          label={t('mobile.fa3.accumulated')}
          value={figure(data?.accumulated)}
        />
        <StatCard icon="scale-balance" tint="green" label={t('mobile.fa3.nbv')} value={figure(data?.nbv)} />
        <StatCard
          icon="calendar-month-outline"
          tint="blue"
          label={
            data?.next_period
              ? t('mobile.fa3.plan_for', { month: fmtMonth(data.next_period) })
              : t('mobile.fa3.next_plan')
          }
          value={figure(data?.next_plan)}
          onPress={open('/run')}
        />
      </Figures>
      {data && <Warnings summary={data} />}
      <Menu title={t('mobile.fa3.m.hub.work')} rows={WORK} />
      <Menu title={t('mobile.fa3.m.hub.setup')} rows={SETUP} />
    </PageScroll>
  );
}

/** What keeps the register and the ledger apart. */
function Warnings({ summary }: { summary: FaSummary }) {
  const { t } = useTranslation();
  const router = useRouter();
  const completes = useMenuAllowed()(`${FA}/opening`);
  const { incomplete_opening: n } = summary;
  const sums = (register: Amount, gl: Amount, diff: Amount) => ({
    register: amt(register),
    gl: amt(gl),
    diff: amt(diff),
  });
  return (
    <>
      {n > 0 && (
        <Notice
          tone="orange"
          icon="alert-outline"
          text={t('mobile.fa3.incomplete_opening', { n })}
          onPress={completes ? () => router.navigate(`${FA}/opening`) : undefined}
        />
      )}
      {!summary.matches_gl && (
        <Notice tone="red">
          <Text style={[kit.strong, { color: TINT.red.fg }]}>{t('mobile.fa3.gl_mismatch')}</Text>
          <Text style={kit.text}>
            {unbroken(t('mobile.fa3.gl_cost_line', sums(summary.cost, summary.gl_cost, summary.cost_difference)))}
          </Text>
          <Text style={kit.text}>
            {unbroken(
              t(
                'mobile.fa3.gl_acc_line',
                sums(summary.accumulated, summary.gl_accumulated, summary.accumulated_difference),
              ),
            )}
          </Text>
        </Notice>
      )}
    </>
  );
}

/** The screens that the user may open. */
function Menu({ title, rows }: { title: string; rows: Row[] }) {
  const router = useRouter();
  const allowed = useMenuAllowed();
  const shown = rows.filter(([, , , to]) => allowed(FA + to));
  return (
    <>
      <SectionLabel>{title}</SectionLabel>
      <MenuGroup>
        {shown.map(([name, icon, tint, to], i) => (
          <MenuRow
            key={name}
            first={i === 0}
            icon={icon}
            tint={tint}
            title={textOf(`mobile.fa3.m.hub.${name}`)}
            subtitle={textOf(`mobile.fa3.m.hub.${name}_desc`)}
            lines={2}
            subLines={3}
            onPress={() => router.navigate((FA + to) as Href)}
          />
        ))}
      </MenuGroup>
    </>
  );
}
