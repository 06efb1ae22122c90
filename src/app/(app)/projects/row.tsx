import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { chosenProject, ProjectField } from '@/workspaces/projects/projectField';
import { TaskPicker } from '@/workspaces/projects/taskPicker';
import { isLocked, usePrjWeek } from '@/workspaces/projects/week/store';
import { useHeldWeek } from '@/workspaces/projects/week/useHeldWeek';
import { WorkFields } from '@/workspaces/projects/workFields';

export default function TimeRowScreen() {
  const { index } = useParams<{ index?: string }>();
  return <RowForm key={index} index={index ? Number(index) : null} />;
}

/** The project, task and note of a row of hours. It goes out with the week. */
function RowForm({ index }: { index: number | null }) {
  const { t } = useTranslation();
  const close = useClose('/projects/my-time');
  const list = useHeldWeek();
  const locked = usePrjWeek(isLocked);
  const [row] = useState(() => (index === null ? undefined : usePrjWeek.getState().rows[index]));
  const [form, setForm] = useState({
    ...{ project: row?.project_id ?? null, task: row?.task_id ?? null, title: row?.task_title ?? null },
    ...{ note: row?.note ?? '', billable: row?.billable ?? true },
  });
  const set = (change: Partial<typeof form>) => setForm((now) => ({ ...now, ...change }));
  const project = chosenProject(form.project, list.data);

  /** Where the row stands by now: the week may have been loaded again under this form. */
  const change = (write: (at: number | null) => void) => {
    const at = row ? usePrjWeek.getState().rows.findIndex(({ key }) => key === row.key) : null;
    if (at === -1) tell(t('mobile.common.changed'));
    else write(at);
    close();
  };
  const done = () => {
    if (!project) return;
    const isOwn = project === row?.project_id;
    const fields = {
      project_id: project,
      project_name: list.data?.find(({ id }) => id === project)?.name ?? (isOwn ? row.project_name : null),
      task_id: form.task,
      task_title: form.task ? form.title : null,
      billable: form.billable,
      note: form.note.trim() || null,
    };
    const start = row ?? { change_id: null, hours: Array<string>(7).fill('0'), locked: false };
    change((at) => usePrjWeek.getState().putRow(at, { ...start, ...fields }));
  };
  return (
    <FormScreen
      saveLabel={t('mobile.prj.row_done')}
      onSave={done}
      disabled={!project || locked}
      deleteLabel={t('mobile.prj.row_delete')}
      onDelete={row && !locked ? () => change((at) => at !== null && usePrjWeek.getState().removeRow(at)) : undefined}
    >
      <FormSection icon="calendar-week" title={t('mobile.prj.row')} subtitle={t('mobile.prj.row_hint')}>
        <ProjectField
          list={list}
          value={project}
          name={row?.project_name}
          onChange={(id) => set({ project: id, task: null, title: null })}
        />
        <TaskPicker projectId={project} value={form.task} onChange={(task, title) => set({ task, title })} />
        <WorkFields form={form} set={set} />
      </FormSection>
    </FormScreen>
  );
}
