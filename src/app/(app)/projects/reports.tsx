import { useRouter } from 'expo-router';
import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ToggleRow } from '@/ui/form';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { LongPage, Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Stat, StatGrid } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { ExcelButton } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs } from '@/workspaces/projects/hours';
import { fetchPortfolio, type ProjectPortfolio, portfolioXlsxPath } from '@/workspaces/projects/portfolio';

/** How all projects stand: their health, hours and money. */
export default function ProjectReports() {
  const { t } = useTranslation();
  const router = useRouter();
  const [closed, setClosed] = useState(false);
  const { data, error, refreshing, reload } = useFresh(() => fetchPortfolio(closed), {
    question: String(closed),
    focus: false,
    errorText: projectErr,
  });
  const open = (id: string) => router.navigate({ pathname: '/projects/project/[id]', params: { id } });
  return (
    <View style={kit.page}>
      <LongPage
        head={
          <>
            <Panel gap={12}>
              <ToggleRow title={t('mgmt.prj.with_closed')} value={closed} onChange={setClosed} />
              <ExcelButton path={portfolioXlsxPath(closed)} name="layiheler" />
            </Panel>
            {data && <Figures of={data} />}
          </>
        }
        error={error}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      >
        {data && (
          <>
            {data.go_lives_this_month.length > 0 && (
              <Rows
                title={t('mgmt.prj.golives')}
                rows={data.go_lives_this_month}
                row={({ id, doc_no, name, date }, first) => (
                  <ProjectRow
                    first={first}
                    title={joined(doc_no, name)}
                    value={fmtDate(date)}
                    onPress={() => open(id)}
                  />
                )}
              />
            )}
            <SectionLabel>{t('mgmt.prj.portfolio')}</SectionLabel>
            <Rows
              rows={data.rows}
              row={(one, first) => (
                <ProjectRow
                  first={first}
                  title={joined(one.doc_no, one.name)}
                  value={money(one.margin)}
                  red={numberOf(one.margin) < 0}
                  sub={rowText(one, t)}
                  onPress={() => open(one.id)}
                />
              )}
            />
            <Text style={kit.muted}>{t('mobile.prj2.margin_hint')}</Text>
          </>
        )}
      </LongPage>
    </View>
  );
}

function Figures({ of: { rows, by_health, total } }: { of: ProjectPortfolio }) {
  const { t } = useTranslation();
  const { on_track = 0, at_risk = 0, late = 0 } = by_health;
  return (
    <StatGrid>
      <Stat label={t('mgmt.prj.active')} value={String(rows.length)} />
      <Stat label={t('mgmt.health.on_track')} value={String(on_track)} tint="green" />
      <Stat label={t('mgmt.health.at_risk')} value={String(at_risk)} tint={at_risk ? 'orange' : undefined} />
      <Stat label={t('mgmt.health.late')} value={String(late)} tint={late ? 'red' : undefined} />
      <Stat
        label={t('mgmt.prj.hours')}
        value={hrs(total.hours)}
        sub={`${t('mgmt.prj.billable')}: ${hrs(total.billable)}`}
      />
      <Stat
        label={t('mgmt.prj.margin')}
        value={money(total.margin)}
        tint={numberOf(total.margin) < 0 ? 'red' : undefined}
      />
      <Stat label={t('mgmt.prj.invoiced')} value={money(total.invoiced)} />
      <Stat label={t('mgmt.prj.open_invoiced')} value={money(total.open_invoiced)} />
    </StatGrid>
  );
}

type RowProps = { first: boolean; title: string; value: string; red?: boolean; sub?: string; onPress: () => void };

/** Below the name all figures have the whole width. */
const ProjectRow = ({ first, title, value, red, sub, onPress }: RowProps) => (
  <Tap onPress={onPress} style={[s.row, !first && kit.divided]}>
    <View style={kit.row}>
      <Text style={[kit.title, kit.fill]}>{title}</Text>
      <Text style={[kit.amount, red && { color: colors.danger }]}>{unbroken(value)}</Text>
      <Icon name="chevron-right" size={22} color={colors.textMuted} />
    </View>
    {sub && <Text style={kit.muted}>{unbroken(sub)}</Text>}
  </Tap>
);

const rowText = (one: ProjectPortfolio['rows'][number], t: TFunction) =>
  joined(
    one.customer_name,
    one.manager_name,
    codeText('mgmt.health.', one.health),
    `${t('mgmt.prj.go_live')} ${fmtDate(one.go_live_date || one.planned_go_live)}`,
    `${t('mgmt.prj.tasks')} ${one.tasks_done}/${one.tasks}`,
    one.late_tasks > 0 && `${t('mgmt.prj.late_tasks')} ${one.late_tasks}`,
    `${t('mgmt.prj.hours')} ${hrs(one.hours)}${one.budget_hours ? ` / ${hrs(one.budget_hours)}` : ''}`,
    `${t('mgmt.prj.cost')} ${money(one.cost)}`,
    `${t('mgmt.prj.value')} ${money(one.value)}`,
    `${t('mgmt.prj.invoiced')} ${money(one.invoiced)}`,
    numberOf(one.open_invoiced) !== 0 && `${t('mgmt.prj.open_invoiced')} ${money(one.open_invoiced)}`,
    one.issues > 0 && `${t('mgmt.prj.issues')} ${one.issues}`,
  );

const s = StyleSheet.create({ row: { gap: 4, paddingVertical: 10 } });
