import type { Project } from './projects';

// Who may change what. The server decides; the screens offer no more than it will take.

type Head = Pick<Project, 'status' | 'can_manage'>;
export const isOpenProject = ({ status }: Pick<Project, 'status'>): boolean =>
  status !== 'closed' && status !== 'cancelled';
/** Everything of an open project. */
export const manages = (project: Head): boolean => isOpenProject(project) && project.can_manage;
/** A row of an open project: who manages the project, and whose row it is. `me` comes from `PrjMeta`. */
export const mayChange = (project: Head, row: { owner_id: string | null }, me: string | null | undefined): boolean =>
  isOpenProject(project) && (project.can_manage || (!!me && row.owner_id === me));

/** Whether a day has passed, by the day in UTC (`useUtcToday`), and it isn't done; `ended` are the statuses in which it is. */
export const isLate = (
  { due_date, status }: { due_date: string | null; status: string },
  utcToday: string,
  ended: readonly string[],
): boolean => !!due_date && due_date < utcToday && !ended.includes(status);
