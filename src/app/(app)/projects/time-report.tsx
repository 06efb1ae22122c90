import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { Across, ChoiceChips } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { sumQty } from '@/ui/numbers';
import { ReportRow } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs, monday } from '@/workspaces/projects/hours';
import { fetchTimeReport, type PrjTimeReport, TIME_GROUPS, type TimeGroup } from '@/workspaces/projects/timesheets';

const PICKED = { sheet: true, after: '1999-12-31', until: '2100-12-31' };
const BEFORE = 49; // days: the seven weeks before this one

/** The hours of a period by project, person or week, and who has not written all of his. */
export default function TimeReport() {
  const { t } = useTranslation();
  const now = useToday();
  const [group, setGroup] = useState<TimeGroup>('project');
  const [picked, pick] = useState({ from: '', to: '' });
  const from = picked.from || addDays(monday(now), -BEFORE);
  const to = picked.to || now;
  const isBad = to < from;

  // An impossible period asks nothing, and what was asked last stays.
  const wanted = { group, date_from: from, date_to: to };
  const [last, setLast] = useState(wanted);
  const asked = isBad ? last : wanted;
  if (JSON.stringify(asked) !== JSON.stringify(last)) setLast(asked);
  const { data, error, refreshing, reload } = useFresh(() => fetchTimeReport(asked), {
    question: JSON.stringify(asked),
    focus: false,
    errorText: projectErr,
  });
  const groupText = (one: TimeGroup) => t(`prj.time.g_${one}`);
  return (
    <LongPage
      head={
        <>
          <ChoiceChips options={TIME_GROUPS} selected={group} onSelect={setGroup} labelOf={groupText} />
          <Across>
            <DayField
              {...PICKED}
              label={t('mgmt.from')}
              value={from}
              onChange={(day) => pick((old) => ({ ...old, from: day }))}
            />
            <DayField
              {...PICKED}
              label={t('mgmt.to')}
              value={to}
              onChange={(day) => pick((old) => ({ ...old, to: day }))}
            />
          </Across>
          {isBad && <Text style={kit.error}>{t('mobile.prj2.bad_period')}</Text>}
        </>
      }
      error={error}
      refreshing={refreshing}
      onRefresh={() => (isBad ? undefined : reload(true))}
    >
      {data && (
        <>
          <SectionLabel>
            {joined(
              groupText(asked.group),
              t('mobile.prj.total_h', { h: hrs(sumQty(data.rows.map(({ hours }) => hours))) }),
            )}
          </SectionLabel>
          <Rows
            rows={data.rows}
            row={({ label, hours, billable, billable_share, approved, pending }, first) => (
              <ReportRow
                first={first}
                title={(asked.group === 'week' ? fmtDate(label) : label) || '—'}
                sub={joined(
                  `${t('prj.time.billable_h')} ${hrs(billable)} (${billable_share}%)`,
                  `${t('prj.time.approved_h')} ${hrs(approved)}`,
                  Number(pending) !== 0 && `${t('prj.time.pending_h')} ${hrs(pending)}`,
                )}
                subLines={4}
                value={hrs(hours)}
              />
            )}
          />
          <SectionLabel>{t('prj.time.gaps')}</SectionLabel>
          <Rows
            rows={data.gaps}
            empty={t('mobile.prj2.no_gaps')}
            row={(person, first) => <Gaps person={person} first={first} />}
          />
        </>
      )}
    </LongPage>
  );
}

/** Somebody's weeks without hours, and those that nobody has approved. */
function Gaps({ person, first }: { person: PrjTimeReport['gaps'][number]; first: boolean }) {
  const { t } = useTranslation();
  const { name, missing_weeks: missing, unapproved_weeks: unapproved } = person;
  const weeks = (label: string, days: string[]) => `${label}: ${days.map(fmtDate).join(', ')}`;
  return (
    <InnerRow first={first} title={name || '—'}>
      {missing.length > 0 && (
        <Text style={[kit.muted, { color: colors.danger }]}>{weeks(t('prj.time.missing_weeks'), missing)}</Text>
      )}
      {unapproved.length > 0 && (
        <Text style={[kit.muted, { color: TINT.orange.fg }]}>{weeks(t('prj.time.unapproved_weeks'), unapproved)}</Text>
      )}
    </InnerRow>
  );
}
