import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Line } from '@/ui/reportCards';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, toneOf } from '@/ui/theme';
import { Track } from '@/ui/track';
import { useLink } from '@/ui/useLink';
import { hrs } from '../hours';
import type { Project } from '../projects';
import { HEALTH_TINT, healthText, projectStatusText } from '../texts';

/** What the project is, and how far. */
export function ProjectHeadline({ project }: { project: Project }) {
  const { t } = useTranslation();
  const link = useLink();
  const { name, doc_no, customer_name, deal_id, status, health, progress = 0 } = project;
  const deal = deal_id && link({ pathname: '/crm/deal/[id]', params: { id: deal_id } });
  return (
    <View style={{ gap: 8 }}>
      <Text style={{ ...fonts.displayMedium, fontSize: 22, color: colors.text }} accessibilityRole="header">
        {name}
      </Text>
      <Text style={kit.muted}>{joined(doc_no, customer_name)}</Text>
      {deal && (
        <Tap role="link" onPress={deal}>
          <Text style={kit.link}>{`${t('prj.from_deal')} ›`}</Text>
        </Tap>
      )}
      <View style={kit.wrap}>
        <Pill tone="grey" label={projectStatusText(status)} />
        {health && <Pill tone={toneOf(HEALTH_TINT, health)} label={healthText(health)} />}
      </View>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Track share={progress / 100} color={TINT.green.fg} />
        </View>
        <Text style={kit.strong}>{`${progress}%`}</Text>
      </View>
    </View>
  );
}

/** Its dates and figures. */
export function ProjectFacts({ project }: { project: Project }) {
  const { t } = useTranslation();
  const { go_live_date, support_until, budget_hours, budget_amount, counts } = project;
  return (
    <Panel gap={6}>
      <Line label={t('prj.manager')} value={project.manager_name || '—'} />
      <Line label={t('prj.start')} value={fmtDate(project.start_date)} />
      <Line label={t('prj.planned_go_live')} value={fmtDate(project.planned_go_live)} />
      {go_live_date && <Line label={t('prj.go_live_date')} value={fmtDate(go_live_date)} />}
      {support_until && <Line label={t('prj.support_until')} value={fmtDate(support_until)} />}
      {numberOf(budget_hours) > 0 && <Line label={t('prj.budget_hours')} value={hrs(budget_hours)} />}
      {numberOf(budget_amount) > 0 && <Line label={t('prj.budget_amount')} value={money(budget_amount)} />}
      {counts && (
        <>
          <Line label={t('prj.progress')} value={`${counts.done}/${counts.tasks}`} />
          <Line label={t('prj.late_tasks')} value={String(counts.late)} red={counts.late > 0} />
          <Line label={t('prj.open_issues')} value={String(counts.issues)} red={counts.issues_high > 0} />
          <Line label={t('prj.migration')} value={`${counts.mig_done}/${counts.mig}`} />
        </>
      )}
    </Panel>
  );
}
