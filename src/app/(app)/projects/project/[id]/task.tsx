import { type Href, useNavigation, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { pathId } from '@/core/paths';
import { changedFields } from '@/core/sameFields';
import { DateField } from '@/ui/dateField';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen, Locked } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { useShared } from '@/ui/sharedAnswer';
import { useClose, useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { badNum } from '@/workspaces/projects/hours';
import { PhaseField } from '@/workspaces/projects/project/phaseField';
import {
  EMPTY_TASK,
  inOrder,
  isBadTask,
  type TaskForm,
  taskBody,
  taskFormOf,
} from '@/workspaces/projects/project/taskForm';
import { createTask, deleteTask, patchTask } from '@/workspaces/projects/projectRows';
import { type Project, TASK_PRIORITIES, TASK_STATUSES } from '@/workspaces/projects/projects';
import { taskPriorityText, taskStatusText } from '@/workspaces/projects/texts';
import { knowingWho, loadProject, projectMeta } from '@/workspaces/projects/useProject';
import { UserField } from '@/workspaces/projects/userField';

export default function ProjectTaskForm() {
  const { id, task } = useParams<{ id: string; task?: string }>();
  return <Form key={[id, task].join('/')} id={id} task={task} />;
}

const SIDES = ['ours', 'customer'] as const;
const STATUSES = [...TASK_STATUSES, 'cancelled'] as const;

/** Adds a task to a project, or changes it. */
function Form({ id, task }: { id: string; task?: string }) {
  const { t } = useTranslation();
  const card: Href = `/projects/project/${pathId(id)}`;
  const close = useClose(card);
  const closeBoth = useCloseBoth(card);
  const meta = useShared(projectMeta, { errorText: projectErr });
  const find = ({ tasks }: Project) => tasks.find((one) => one.id === task);
  const fromServer = (project: Project): TaskForm => {
    const there = find(project);
    return there ? taskFormOf(there) : EMPTY_TASK;
  };
  const record = useForm(() => loadProject(id), fromServer, EMPTY_TASK, {
    errorText: projectErr,
    ...(!task && { terms: () => undefined }),
  });
  const { data: project, form, set } = record;
  useHeader({ title: t(task ? 'prj.task.title' : 'prj.task.new') });

  const known = knowingWho(record, meta, !!task && project?.can_manage === false);
  const stored = project && find(project);
  if (project && task && !stored) return <PageState error={t('mobile.prj.not_found')} />;
  const may = !stored || project?.can_manage || (!!meta.data?.me && stored.owner_id === meta.data.me);
  const isSame = !!stored && Object.keys(changedFields(taskFormOf(stored), form)).length === 0;
  const save = () =>
    record.act<unknown>(
      'save',
      (there) => {
        const body = taskBody(form);
        return task ? patchTask(id, task, changedFields(taskBody(fromServer(there)), body)) : createTask(id, body);
      },
      close,
    );
  const remove = async (one: string) => {
    const question = { title: t('mobile.prj2.delete_task_q'), message: form.title, yes: t('common.delete') };
    if (await ask({ ...question, danger: true })) await record.act('delete', () => deleteTask(id, one), closeBoth);
  };
  const fault = inOrder(form) ? !may && t('mobile.prj2.owner_only') : t('prj.errors.dates_order');
  return (
    <FormScreen
      record={known}
      saveLabel={t(task ? 'prj.save' : 'prj.add')}
      onSave={save}
      disabled={(isSame && !record.refusal) || isBadTask(form)} // after a lost answer it may be there already
      readOnly={!may}
      onDelete={task && project?.can_manage ? () => remove(task) : undefined}
      deleteLabel={t('common.delete')}
    >
      {project && (
        <Locked on={!may}>
          <FormSection
            icon="checkbox-marked-outline"
            title={project.name}
            subtitle={project.customer_name ?? undefined}
          >
            <Field
              required
              label={t('prj.task.title')}
              value={form.title}
              onChangeText={(title) => set({ title })}
              maxLength={240}
            />
            <PhaseField
              project={project}
              value={form.phase_id}
              onChange={(phase_id) => set({ phase_id })}
              onCreate={() => record.reload()}
            />
            <Labelled label={t('prj.task.side')}>
              <ChoiceChips
                options={SIDES}
                selected={form.side}
                onSelect={(side) => set({ side })}
                labelOf={(side) => t(`prj.task.${side}`)}
              />
            </Labelled>
            {form.side === 'ours' ? (
              <UserField
                title={t('prj.task.owner')}
                value={form.owner_id}
                onChange={(owner_id) => set({ owner_id })}
                users={project.users}
              />
            ) : (
              <Field
                label={t('prj.task.customer_owner')}
                value={form.customer_owner}
                onChangeText={(customer_owner) => set({ customer_owner })}
                maxLength={160}
              />
            )}
            <Labelled label={t('prj.task.status')}>
              <ChoiceChips
                options={STATUSES}
                selected={form.status}
                onSelect={(status) => set({ status })}
                labelOf={taskStatusText}
              />
            </Labelled>
            <Labelled label={t('prj.task.priority')}>
              <ChoiceChips
                options={TASK_PRIORITIES}
                selected={form.priority}
                onSelect={(priority) => set({ priority })}
                labelOf={taskPriorityText}
              />
            </Labelled>
          </FormSection>
          <FormSection icon="calendar-range" title={t('mobile.prj2.dates')}>
            <DateField
              clearable
              label={t('prj.task.start')}
              value={form.start_date}
              onChange={(start_date) => set({ start_date })}
            />
            <DateField
              clearable
              label={t('prj.task.due')}
              value={form.due_date}
              onChange={(due_date) => set({ due_date })}
            />
            <DecimalField
              minus // shown and marked
              keyboardType="decimal-pad"
              label={t('prj.task.hours')}
              value={form.planned_hours}
              onChange={(planned_hours) => set({ planned_hours })}
              isBad={badNum}
              maxLength={8}
            />
            <SelectField
              captioned
              title={t('prj.task.depends')}
              icon="link-variant"
              placeholder="—"
              options={[
                { id: null, label: '—' },
                ...project.tasks.filter((one) => one.id !== task).map((one) => ({ id: one.id, label: one.title })),
              ]}
              selectedId={form.depends_on_id || null}
              onSelect={(other) => set({ depends_on_id: other ?? '' })}
            />
          </FormSection>
          <FormSection icon="text" title={t('prj.description')}>
            <Field
              multiline
              accessibilityLabel={t('prj.description')}
              value={form.description}
              onChangeText={(description) => set({ description })}
              maxLength={4000}
            />
          </FormSection>
        </Locked>
      )}
      {fault && !record.refusal && <ErrorLine text={fault} />}
    </FormScreen>
  );
}

const Labelled = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={{ gap: 6 }}>
    <FieldLabel>{label}</FieldLabel>
    {children}
  </View>
);

/** Leaves the form and the screen from which the task was opened, which is gone now. */
function useCloseBoth(home: Href) {
  const router = useRouter();
  const navigation = useNavigation();
  const leave = useLeave();
  return () =>
    leave(() => {
      const below = navigation.getState()?.index ?? 0;
      if (below >= 2) router.dismiss(2);
      else router.dismissTo(home);
    });
}
