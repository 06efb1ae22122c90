import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { addDays } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { fmtDate } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { Panel } from '@/ui/panel';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import {
  ATTENDANCE_STATUSES,
  type AttendanceMark,
  type AttendanceStatus,
  fetchAttendance,
  markAttendance,
  marksByEmployee,
  withMark,
} from '@/workspaces/hr/attendance';
import { useStaff } from '@/workspaces/hr/employees';
import { hrErr } from '@/workspaces/hr/errors';

const MARKS: Record<AttendanceStatus, [code: string, tone: Tone]> = {
  present: ['P', 'green'],
  absent: ['A', 'red'],
  half_day: ['H', 'orange'],
  sick: ['S', 'purple'],
  holiday: ['Ho', 'grey'],
};

/** Who was at work, day by day. */
export default function Attendance() {
  const { t } = useTranslation();
  const now = useToday();
  const [chosen, setDay] = useState<string | null>(null); // null: today, also after midnight
  const day = chosen ?? now;
  const month = day.slice(0, 7);
  const staff = useStaff();
  const marks = useFresh(() => fetchAttendance(month), { question: month, errorText: hrErr });
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const people = staff.data?.filter((one) => one.active) ?? null;
  const known = marks.data && marksByEmployee(marks.data);
  const isFuture = day > now;

  const open = (to: string) => setDay(to === now.slice(0, 7) ? null : `${to}-01`);
  const step = (by: number) => setDay(addDays(day, by));
  const newest = useRef({ month, marks: marks.data }); // several people's marks may be answered at once
  useLayoutEffect(() => {
    newest.current = { month, marks: marks.data };
  });
  const put = (mark: AttendanceMark) => {
    const there = newest.current;
    if (!there.marks || !mark.work_date.startsWith(there.month)) return;
    there.marks = withMark(there.marks, mark);
    marks.setData(there.marks);
  };
  return (
    <ListFrame
      items={known && people}
      keyOf={(one) => one.id}
      head={
        <>
          <MonthStepper period={month} onChange={open} />
          <StepBar
            label={fmtDate(day)}
            back={!day.endsWith('-01')}
            next={addDays(day, 1).startsWith(month)}
            names={[fmtDate(addDays(day, -1)), fmtDate(addDays(day, 1))]}
            onStep={step}
          />
          <View style={kit.wrap}>
            {ATTENDANCE_STATUSES.map((status) => (
              <Text key={status} style={[kit.muted, { color: TINT[MARKS[status][1]].fg }]}>
                {`${MARKS[status][0]} — ${t(`mobile.hr2.x.att.${status}`)}`}
              </Text>
            ))}
          </View>
          {isFuture && <Text style={kit.muted}>{t('mobile.hr2.x.att.future')}</Text>}
        </>
      }
      row={(one) => {
        const own = known?.get(one.id);
        const totals = ATTENDANCE_STATUSES.flatMap((status) => {
          const n = own?.counts.get(status);
          return n ? `${MARKS[status][0]}${n}` : [];
        });
        return (
          <Person
            id={one.id}
            name={one.name ?? '—'}
            totals={totals.join(' ') || '—'}
            day={day}
            status={own?.days.get(day)}
            off={!writes || isFuture}
            onMarked={put}
            onFailed={marks.reload}
          />
        );
      }}
      error={marks.error ?? staff.error}
      errorAbove
      empty={t('mobile.hr2.x.att.no_employees')}
      foot={people && <Text style={kit.muted}>{`${t('mobile.hr2.w.employees')}: ${people.length}`}</Text>}
      refreshing={marks.refreshing}
      onRefresh={() => {
        marks.reload(true);
        if (!staff.data) staff.reload();
      }}
    />
  );
}

type PersonProps = {
  id: string;
  name: string;
  totals: string;
  day: string;
  status: AttendanceStatus | undefined;
  off: boolean;
  onMarked: (mark: AttendanceMark) => void;
  /** It may be marked all the same, when only the answer was lost. */
  onFailed: () => unknown;
};

function Person({ id, name, totals, day, status, off, onMarked, onFailed }: PersonProps) {
  const { t } = useTranslation();
  const [sending, setSending] = useState(false);
  const mark = async (to: AttendanceStatus) => {
    setSending(true);
    await markAttendance({ employee_id: id, work_date: day, status: to })
      .then(onMarked)
      .catch((e) => {
        tell(t('mobile.hr2.action_failed'), hrErr(e, 'mark'));
        return onFailed();
      });
    setSending(false);
  };
  return (
    <Panel title={name} right={<Text style={kit.muted}>{totals}</Text>}>
      <View style={kit.wrap} accessibilityRole="radiogroup">
        {ATTENDANCE_STATUSES.map((one) => {
          const { fg, bg } = TINT[MARKS[one][1]];
          const on = one === status;
          return (
            <Tap
              key={one}
              role="radio"
              on={on}
              disabled={off || sending}
              onPress={() => mark(one)}
              style={[styles.chip, { backgroundColor: on ? fg : bg }, off && styles.off]}
            >
              <Text style={[styles.text, { color: on ? colors.primaryText : fg }]}>{t(`mobile.hr2.x.att.${one}`)}</Text>
            </Tap>
          );
        })}
      </View>
    </Panel>
  );
}

const styles = StyleSheet.create({
  chip: { minHeight: 36, justifyContent: 'center', paddingHorizontal: 11, borderRadius: 10 },
  text: { ...fonts.bodyMedium, fontSize: 14 },
  off: { opacity: 0.5 },
});
