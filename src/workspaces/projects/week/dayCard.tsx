import { useRouter } from 'expo-router';
import { useDeferredValue } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useShallow } from 'zustand/react/shallow';
import { joined, NONE } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { toneOf } from '@/ui/theme';
import { hrs } from '../hours';
import { STATE_TINT, weekStateText } from '../texts';
import type { PrjWeek, PrjWeekRow } from '../timesheets';
import type { WeekRow } from './merge';
import { cleanHours, step, usePrjWeek } from './store';

const projectOf = (week: PrjWeek, row: PrjWeekRow | WeekRow) =>
  row.project_name || week.projects.find(({ id }) => id === row.project_id)?.name || NONE;

/** The rows of the chosen day: what is locked, then what can be written. */
export function DayCard({ week, editable }: { week: PrjWeek; editable: boolean }) {
  const { t } = useTranslation();
  const day = useDeferredValue(usePrjWeek((s) => s.day)); // its tab shows first
  const keys = usePrjWeek(useShallow((s) => s.rows.map(({ key }) => key)));
  const locked = week.rows.filter((row) => row.locked && numberOf(row.hours[day]) !== 0);
  return (
    <Panel gap={0} pad={12} style={s.card}>
      {locked.map((row, i) => (
        <InnerRow
          key={i} // two corrections can be alike
          first={i === 0}
          title={projectOf(week, row)}
          sub={joined(row.task_title, row.note)}
          value={hrs(row.hours[day])}
        >
          {row.status && <Pill label={weekStateText(row.status)} tone={toneOf(STATE_TINT, row.status)} />}
        </InnerRow>
      ))}
      {keys.map((key, i) => (
        <HoursRow key={key} index={i} day={day} week={week} editable={editable} first={i + locked.length === 0} />
      ))}
      {keys.length + locked.length === 0 && <Text style={[kit.muted, s.none]}>{t('mobile.prj.no_lines')}</Text>}
    </Panel>
  );
}

type RowProps = { index: number; day: number; week: PrjWeek; editable: boolean; first: boolean };

/** A keystroke draws this row alone. */
function HoursRow({ index, day, week, editable, first }: RowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const row = usePrjWeek((s) => s.rows[index]);
  const setHours = usePrjWeek((s) => s.setHours);
  if (!row) return null; // just taken out
  const project = projectOf(week, row);
  const sub = joined(row.task_title, !row.billable && t('mobile.prj.not_billable'), row.note);
  const typed = row.hours[day];
  return (
    <View style={[s.row, !first && kit.divided]}>
      <Tap onPress={editable ? () => router.navigate(`/projects/row?index=${index}`) : undefined} style={s.texts}>
        <Text style={kit.title} numberOfLines={2}>
          {project}
        </Text>
        {!!sub && (
          <Text style={kit.muted} numberOfLines={3}>
            {sub}
          </Text>
        )}
        {!!row.return_reason && (
          <Text style={kit.error}>{t('prj.time.returned_reason', { r: row.return_reason })}</Text>
        )}
      </Tap>
      {editable ? (
        <Stepper
          name={`${t('prj.time.hours')}: ${joined(project, row.task_title)}`}
          value={typed === '0' ? '' : typed}
          onChange={(text) => setHours(index, day, cleanHours(text))}
          stepped={step}
          most={24}
          placeholder="0"
        />
      ) : (
        <Text style={kit.amount}>{hrs(typed)}</Text>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  card: { paddingVertical: 3 },
  none: { paddingVertical: 10 },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap', // a narrow phone has the hours below
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: 10,
    paddingVertical: 8,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 170, minHeight: 44, justifyContent: 'center', gap: 2 },
});
