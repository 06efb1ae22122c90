import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { addDays } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { fmtDate, joined } from '@/ui/format';
import { FooterButton, Locked } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs, monday, todayIndex } from '@/workspaces/projects/hours';
import { STATE_TINT, weekStateText } from '@/workspaces/projects/texts';
import { TimerCard } from '@/workspaces/projects/timerCard';
import type { PrjWeek } from '@/workspaces/projects/timesheets';
import { DayCard } from '@/workspaces/projects/week/dayCard';
import { DayTabs } from '@/workspaces/projects/week/dayTabs';
import { dayOf, dayTotal, hasUnsaved, isLocked, usePrjWeek, weekTotal } from '@/workspaces/projects/week/store';
import { copyLast, dropUnsaved, openWeek, saveHours, submitHours } from '@/workspaces/projects/week/sync';

/** The week with unsaved hours, or else this one. */
function firstWeek(): string {
  const held = usePrjWeek.getState();
  return held.week && hasUnsaved(held) ? held.week.week_start : monday();
}

/** A week's hours on projects: written by day, saved as a whole and submitted for approval. */
export default function MyTime() {
  const { t } = useTranslation();
  const today = useToday();
  const [start, setStart] = useState(firstWeek);
  const held = usePrjWeek((s) => s.week);
  const old = usePrjWeek((s) => s.old && s.running === 0);
  const unsaved = usePrjWeek(hasUnsaved);
  const loading = useFresh(() => openWeek(start), { errorText: projectErr });
  const { busy, error, run } = useAction(projectErr);
  const [notice, setNotice] = useState('');
  useStay(busy !== null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens; later the day goes with the week
  useEffect(() => usePrjWeek.getState().setDay(todayIndex(start)), []);

  const week = held?.week_start === start || busy === 'week' ? held : null; // the next one is there just before `start` moves
  if (!week) return <PageState error={loading.error} onRetry={() => loading.reload()} />;

  const act = (name: string, work: () => Promise<unknown>) => {
    setNotice('');
    return run(name, work);
  };
  const goTo = (next: string) =>
    act('week', async () => {
      await openWeek(next);
      setStart(next);
    });
  const submit = async () => {
    if (await act('submit', submitHours)) setNotice(t('mobile.prj.submitted'));
  };
  const pull = async () => {
    const question = { title: t('mobile.prj.drop_q'), yes: t('mobile.prj.drop'), danger: true };
    if (unsaved) {
      if (!(await ask(question))) return;
      dropUnsaved();
    }
    setNotice('');
    await loading.reload(true);
  };
  const current = monday(today);
  const editable = week.state !== 'submitted';
  return (
    <PageScroll
      error={error ?? loading.error}
      refreshing={loading.refreshing}
      onRefresh={pull}
      foot={editable && <WeekFoot week={week} busy={busy} onSubmit={submit} onSave={() => act('save', saveHours)} />}
    >
      <TimerCard onlyRunning />
      {old && (
        <Notice tone="orange" icon="refresh" text={t('mobile.prj.load_first')} onPress={() => loading.reload()} />
      )}
      {!!notice && <Notice tone="green" icon="check-circle-outline" text={notice} />}
      <Panel pad={8}>
        <StepBar
          label={`${fmtDate(start)} – ${fmtDate(addDays(start, 6))}`}
          back={busy === null}
          next={busy === null}
          onStep={(by) => goTo(addDays(start, 7 * by))}
        />
        <WeekSum week={week} />
        {start !== current && (
          <Button size="s" look="soft" label={t('prj.time.this_week')} onPress={() => goTo(current)} />
        )}
      </Panel>
      <DayTabs week_start={start} />
      <Day week={week} editable={editable} busy={busy} onCopy={() => act('copy', copyLast)} />
      {!editable && <Notice tone="blue" icon="clock-outline" text={t('mobile.prj.waiting_hint')} />}
      {!editable && unsaved && (
        <Notice tone="orange" icon="alert-outline" text={t('mobile.prj.too_late')} onPress={pull} />
      )}
    </PageScroll>
  );
}

function WeekSum({ week }: { week: PrjWeek }) {
  const { t } = useTranslation();
  const total = usePrjWeek(weekTotal);
  return (
    <View style={[kit.wrap, { justifyContent: 'center', alignItems: 'center' }]}>
      <Pill label={weekStateText(week.state)} tone={toneOf(STATE_TINT, week.state)} />
      <Text style={kit.strong}>{t('mobile.prj.total_h', { h: total })}</Text>
    </View>
  );
}

type DayProps = { week: PrjWeek; editable: boolean; busy: string | null; onCopy: () => Promise<unknown> };

/** The chosen day, and the ways to more rows. */
function Day({ week, editable, busy, onCopy }: DayProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const day = usePrjWeek((s) => s.day);
  const total = usePrjWeek((s) => hrs(dayTotal(s, s.day)));
  const locked = usePrjWeek(isLocked);
  const isEmpty = usePrjWeek((s) => s.rows.length === 0) && week.rows.every((row) => !row.locked);
  const date = dayOf(week.week_start, day);
  const isApproved = week.locked_entries.some(({ work_date }) => work_date === date);
  return (
    <>
      <SectionLabel>{joined(fmtDate(date), t('mobile.prj.total_h', { h: total }))}</SectionLabel>
      <Locked on={locked}>
        <DayCard week={week} editable={editable} />
        {editable && (
          <View style={kit.wrap}>
            <Button
              size="s"
              look="soft"
              icon="plus"
              label={t('prj.time.add_row')}
              onPress={() => router.navigate('/projects/row')}
            />
            {isEmpty && (
              <Button
                size="s"
                look="soft"
                icon="content-copy"
                label={t('prj.time.copy_last')}
                busy={busy === 'copy'}
                onPress={onCopy}
              />
            )}
          </View>
        )}
      </Locked>
      {isApproved && (
        <View style={kit.wrap}>
          <Button
            size="s"
            look="soft"
            icon="pencil-plus-outline"
            label={t('prj.time.correction')}
            onPress={() => router.navigate(`/projects/correction?day=${date}`)}
          />
        </View>
      )}
    </>
  );
}

type FootProps = {
  week: PrjWeek;
  busy: string | null;
  onSubmit: () => Promise<unknown>;
  onSave: () => Promise<unknown>;
};

function WeekFoot({ week, busy, onSubmit, onSave }: FootProps) {
  const { t } = useTranslation();
  const unsaved = usePrjWeek(hasUnsaved);
  const locked = usePrjWeek(isLocked);
  const hasRows = usePrjWeek((s) => s.rows.length > 0);
  if (!hasRows && !unsaved && week.state !== 'returned') return null;
  return (
    <FooterButton
      label={t('prj.time.submit')}
      onPress={onSubmit}
      busy={busy === 'submit'}
      disabled={locked}
      secondaryLabel={t('prj.time.save')}
      onSecondary={unsaved ? onSave : undefined}
    />
  );
}
