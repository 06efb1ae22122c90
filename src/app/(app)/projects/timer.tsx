import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { monday } from '@/workspaces/projects/hours';
import { chosenProject, ProjectField } from '@/workspaces/projects/projectField';
import { TaskPicker, useTasksOf } from '@/workspaces/projects/taskPicker';
import { fetchTimer, startTimer } from '@/workspaces/projects/timer';
import { TimerCard } from '@/workspaces/projects/timerCard';
import { fetchWeek } from '@/workspaces/projects/timesheets';
import { WorkFields } from '@/workspaces/projects/workFields';

type Params = { project?: string; task?: string };

export default function ProjectTimer() {
  const { project, task } = useParams<Params>();
  return <TimerForm key={`${project} ${task}`} project={project} task={task} />;
}

async function loadStart() {
  const [{ projects }, timer] = await Promise.all([fetchWeek(monday()), fetchTimer()]);
  return { projects, timer };
}

/** Starts the project timer, or shows the one that runs. */
function TimerForm({ project, task }: Params) {
  const { t } = useTranslation();
  const close = useClose('/projects');
  const record = useRecord(loadStart, { focus: false, errorText: projectErr });
  const [form, setForm] = useState({ project: project || null, task: task || null, note: '', billable: true });
  const set = (change: Partial<typeof form>) => setForm((now) => ({ ...now, ...change }));
  const projects = record.data?.projects ?? null;
  const chosen = chosenProject(form.project, projects);
  const listed = projects?.find(({ id }) => id === chosen);
  const other = useTasksOf(projects && !listed ? chosen : null); // a task leads here from any project
  const name = listed?.name ?? other.data?.project?.name ?? null;
  if (record.data?.timer) {
    return (
      <PageScroll>
        <TimerCard onStopped={close} onStart={() => record.reload()} />
      </PageScroll>
    );
  }

  const start = async () => {
    if (!chosen) return;
    const { task: task_id, billable } = form;
    const body = { project_id: chosen, task_id, note: form.note.trim() || null, billable };
    await record.act('start', () => startTimer(body, name), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('prj.time.start')} onSave={start} disabled={!chosen}>
      <FormSection icon="timer-play-outline" title={t('prj.time.timer')} subtitle={t('mobile.prj.timer_rounds')}>
        <ProjectField
          list={{ ...record, data: projects }}
          value={chosen}
          name={name}
          onChange={(id) => set({ project: id, task: null })}
        />
        <TaskPicker projectId={chosen} value={form.task} onChange={(id) => set({ task: id })} />
        <WorkFields form={form} set={set} />
      </FormSection>
    </FormScreen>
  );
}
