import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Line, Stat, StatGrid } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import type { PrjBilling } from '../billing';
import { hrs } from '../hours';
import type { Project } from '../projects';

type Props = { summary: PrjBilling['summary']; users: Project['users'] };

/** The hours of a project and what they are worth. */
export function BillSummary({ summary: { total, by_phase, by_user }, users }: Props) {
  const { t } = useTranslation();
  const { budget_hours: budget, margin } = total;
  return (
    <>
      <SectionLabel>{t('prj.time.sum_title')}</SectionLabel>
      <StatGrid>
        <Stat
          label={t('prj.time.s_hours')}
          value={hrs(total.hours)}
          sub={budget ? `${t('prj.time.s_budget')}: ${hrs(budget)}` : undefined}
        />
        <Stat label={t('prj.time.s_billable')} value={hrs(total.billable)} sub={`${total.billable_share ?? 0}%`} />
        <Stat label={t('prj.time.s_approved')} value={hrs(total.approved)} />
        <Stat label={t('prj.time.s_billed')} value={hrs(total.billed)} />
        <Stat label={t('prj.time.s_cost')} value={money(total.cost)} />
        <Stat label={t('prj.time.s_value')} value={money(total.value)} />
        <Stat label={t('prj.time.s_margin')} value={money(margin)} tint={numberOf(margin) < 0 ? 'red' : undefined} />
      </StatGrid>
      {by_phase.length > 0 && (
        <Panel title={t('prj.time.by_phase')}>
          {by_phase.map(({ phase_id, name, planned, spent }) => (
            <Line
              key={phase_id}
              label={name || t('prj.task.no_phase')}
              value={`${hrs(planned)} / ${hrs(spent)}`}
              red={numberOf(planned) > 0 && numberOf(spent) > numberOf(planned)}
            />
          ))}
        </Panel>
      )}
      {by_user.length > 0 && (
        <Panel title={t('prj.time.by_user')}>
          {by_user.map(({ user_id, hours, value }) => (
            <Line key={user_id} label={users[user_id] || '—'} value={`${hrs(hours)} · ${money(value)}`} />
          ))}
        </Panel>
      )}
    </>
  );
}
