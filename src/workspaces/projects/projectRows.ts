/*
 * Adds, changes and deletes the rows in a project's lists, which share one address scheme and one
 * way of reading: load the whole project and take the list out of it. `saveSub` and `deleteSub`
 * serve whichever list is named; new and deleted tasks and new phases go through them. Changing a
 * task and reporting an issue are operations of their own, with their own checks.
 */
import { del, patch, post } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { fetchMyTasks } from './myWork';
import {
  fetchProject,
  type PrjIssue,
  type PrjMigrationItem,
  type PrjPhase,
  type PrjTask,
  type ProjectRows,
  projectPath,
} from './projects';

// The rows of a project: tasks, phases, data to take over, changes, issues and so on.

export type RowList = keyof ProjectRows;
type Row = { id: string; doc_no?: string | null; name?: string | null; title?: string; topic?: string };
type Fields = Record<string, unknown>;
type NewRow = { project: string; list: RowList; body: Fields };

const rowsPath = (project: string, list: RowList) => `${projectPath(project)}/${list}`;
/**
 * Checklist, changes, trainings and members may be absent from a project; they then count as
 * empty.
 */
const fetchRows = async ({ project, list }: Omit<NewRow, 'body'>, signal: AbortSignal): Promise<Row[]> =>
  (await fetchProject(project, signal))[list] ?? [];

/** Servers write a moment in a way of their own. */
const withMoment = (row: object) => {
  // Brings a moment to one spelling, so that equal times compare as equal texts:
  // `2026-03-05T10:30:00+04:00` becomes `2026-03-05T06:30:00.000Z`. A row without `held_at` passes
  // unchanged; a text that is no date makes `toISOString` throw.
  const { held_at } = row as { held_at?: string | null };
  return held_at ? { ...row, held_at: new Date(held_at).toISOString() } : row;
};
const createRow = createsRecord({
  kind: 'project_row',
  // The list is part of the id, so a new task and a new issue of one project are kept apart.
  of: ({ project, list }: NewRow) => ({ id: `${project}/${list}`, project, list }),
  list: fetchRows,
  same: (there, { body }) => sameFields(withMoment(there), withMoment(body)),
  // `??` passes over null and undefined only: a phase is named by its `name`, but an empty title
  // would still win over it.
  name: ({ title, topic, name, doc_no }) => title ?? topic ?? name ?? doc_no ?? '',
  send: ({ project, list, body }, signal) => post<Row>(rowsPath(project, list), body, { signal }),
});
const saveRow = savesRecord(createRow, (id, { project, list, body }: NewRow) =>
  patch<Row>(`${rowsPath(project, list)}/${pathId(id)}`, body),
);
/** Without an id a new row; with one `body` has what changes. */
export const saveSub = (project: string, list: RowList, id: string | null | undefined, body: Fields) =>
  saveRow(id, { project, list, body });

const removeRow = changesState({
  kind: 'project_row_deletion',
  decides: false,
  of: (row: { id: string; project: string; list: RowList }) => row,
  read: async (row, signal) => (await fetchRows(row, signal)).find(({ id }) => id === row.id) ?? null,
  // A row that has already gone counts as deleted, whoever deleted it.
  reached: (there) => there === null,
  send: ({ id, project, list }, signal) => del<void>(`${rowsPath(project, list)}/${pathId(id)}`, undefined, { signal }),
});
export const deleteSub = (project: string, list: RowList, id: string) => removeRow({ id, project, list });

export const createTask = (project: string, body: Partial<PrjTask>) => saveSub(project, 'tasks', null, body);
const changeTask = changesState({
  kind: 'project_task',
  decides: false,
  // `changes` stays out of the identity: two different changes to one task concern the same thing.
  of: ({ id, project }: { id: string; project: string; changes: Partial<PrjTask> }) => ({ id, project }),
  read: async ({ id, project }, signal) => (await fetchProject(project, signal)).tasks.find((one) => one.id === id),
  // A task that is no longer there is undefined here, and never counts as changed.
  reached: (there, { changes }) => !!there && sameFields(there, changes),
  send: ({ id, project, changes }, signal) =>
    patch<PrjTask>(`${rowsPath(project, 'tasks')}/${pathId(id)}`, changes, { signal }),
});
/** Gives the task as it is then. */
export const patchTask = async (project: string, id: string, changes: Partial<PrjTask>) =>
  (await changeTask({ id, project, changes })) as PrjTask;
export const deleteTask = (project: string, id: string) => deleteSub(project, 'tasks', id);
export const createPhase = async (project: string, name: string) =>
  (await saveSub(project, 'phases', null, { name })) as PrjPhase;

export type IssueInput = Pick<PrjIssue, 'owner_id' | 'kind' | 'title' | 'description' | 'priority' | 'blocks_go_live'>;
const reportIssue = createsRecord({
  kind: 'project_issue',
  of: ({ project }: { project: string; body: IssueInput }) => project,
  // Who reports it may not be allowed to open the project.
  list: async (project, signal) => (await fetchMyTasks(signal)).issues.filter((one) => one.project_id === project),
  // Two reports in one project with equal title and priority count as the same issue, even if
  // their descriptions differ.
  same: ({ title, priority }, { body }) => title === body.title && priority === body.priority,
  name: ({ title }) => title,
  send: ({ project, body }, signal) => post<PrjIssue>(rowsPath(project, 'issues'), body, { signal }),
});
/** For who has seen it; the project's own list of issues saves with `saveSub`. */
export const createIssue = (project: string, body: IssueInput) => reportIssue({ project, body });
/**
 * Sent directly, as is `patchMigration`: neither reads the row back to compare it.
 */
export const patchIssue = (project: string, id: string, changes: Partial<PrjIssue>) =>
  patch<unknown>(`${rowsPath(project, 'issues')}/${pathId(id)}`, changes);
export const patchMigration = (project: string, id: string, changes: Partial<PrjMigrationItem>) =>
  patch<unknown>(`${rowsPath(project, 'migration')}/${pathId(id)}`, changes);
