import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';

// Days are texts YYYY-MM-DD, hours and money decimal texts.

export const PRJ_STATUSES = ['planning', 'active', 'on_hold', 'live', 'closed', 'cancelled'] as const;
export type ProjectStatus = (typeof PRJ_STATUSES)[number];
export const TASK_STATUSES = ['todo', 'in_progress', 'blocked', 'done'] as const;
/** A cancelled task stands on no board. */
export type TaskStatus = (typeof TASK_STATUSES)[number] | 'cancelled';
export const TASK_PRIORITIES = ['low', 'normal', 'high'] as const;
export const ISSUE_STATUSES = ['open', 'resolved', 'closed'] as const;
export type IssueStatus = (typeof ISSUE_STATUSES)[number];
export const ISSUE_PRIORITIES = ['low', 'normal', 'high', 'critical'] as const;
export type IssuePriority = (typeof ISSUE_PRIORITIES)[number];
export const MIG_STATUSES = [
  'waiting_file',
  'file_received',
  'test_imported',
  'customer_checked',
  'final_imported',
  'not_needed',
] as const;
export type MigrationStatus = (typeof MIG_STATUSES)[number];
export const CHANGE_STATUSES = ['new', 'estimated', 'approved', 'in_work', 'testing', 'done', 'rejected'] as const;
export const SETUP_AREAS = ['modules', 'settings', 'users', 'forms', 'hardware', 'other'] as const;
export const FILE_KINDS = ['spec', 'contract', 'migration', 'minutes', 'other'] as const;
export type FileKind = (typeof FILE_KINDS)[number];

/** Who does something: our people or the customer's. */
export type Side = 'ours' | 'customer';

export type PrjCounts = {
  tasks: number;
  done: number;
  late: number;
  /** The open ones, and those of them with a high priority. */
  issues: number;
  issues_high: number;
  mig: number;
  mig_done: number;
};
export type PrjPhase = { id: string; name: string; sort: number };
export type PrjTask = {
  id: string;
  title: string;
  description: string | null;
  phase_id: string | null;
  side: Side;
  /** One of our users, or the name of the customer's person. */
  owner_id: string | null;
  customer_owner: string | null;
  status: TaskStatus;
  priority: (typeof TASK_PRIORITIES)[number];
  start_date: string | null;
  due_date: string | null;
  planned_hours: Amount | null;
  depends_on_id: string | null;
  sort: number;
  checklist: { text: string; done: boolean }[];
};
export type PrjChecklistItem = {
  id: string;
  kind: 'setup' | 'golive';
  area: string | null;
  title: string;
  done: boolean;
  done_at: string | null;
  note: string | null;
};
/** Data that the customer's old system hands over. */
export type PrjMigrationItem = {
  id: string;
  dataset: string;
  name: string | null;
  prepared_by: Side;
  owner_id: string | null;
  status: MigrationStatus;
  rows_count: number | null;
  due_date: string | null;
  note: string | null;
};
/** What the customer wants beyond the agreed work. */
export type PrjChange = {
  id: string;
  doc_no: string | null;
  title: string;
  estimate_hours: Amount | null;
  price: Amount | null;
  billable: boolean;
  status: (typeof CHANGE_STATUSES)[number];
  approved_by_name: string | null;
  approved_at: string | null;
  reject_reason: string | null;
  git_ref: string | null;
  owner_id: string | null;
  description: string | null;
};
export type PrjTraining = {
  id: string;
  held_at: string | null;
  topic: string;
  trainer_id: string | null;
  attendees: string[];
  duration_min: number | null;
  signed: boolean;
  materials: string | null;
};
export type PrjIssue = {
  id: string;
  kind: 'issue' | 'risk';
  title: string;
  description: string | null;
  priority: IssuePriority;
  blocks_go_live: boolean;
  owner_id: string | null;
  due_date: string | null;
  status: IssueStatus;
  resolution: string | null;
};
export type PrjMember = {
  id: string;
  side: Side;
  user_id: string | null;
  name: string | null;
  role: string | null;
  phone: string | null;
  email: string | null;
};
export type PrjFile = {
  id: string;
  filename: string;
  kind: FileKind;
  /** The data that it holds. */
  migration_item_id: string | null;
  size_bytes: number;
  uploaded_at: string;
  mime_type: string | null;
};
export type PrjEvent = {
  id: string;
  kind: string;
  message: string | null;
  /** The statuses of kind "status"; of a row what was done with it. */
  meta: { from?: string; to?: string; action?: string } | null;
  at: string;
  actor_name: string | null;
};
/** What stands against going live. */
export type GoLiveCheck = {
  blocking: { title: string }[];
  open_tasks: number;
  golive_open: string[];
  migration_open: string[];
};

/** The lists of a project whose rows are added and changed one by one, as the server calls them. */
export type ProjectRows = {
  phases: PrjPhase[];
  tasks: PrjTask[];
  migration: PrjMigrationItem[];
  issues: PrjIssue[];
  checklist?: PrjChecklistItem[];
  changes?: PrjChange[];
  trainings?: PrjTraining[];
  members?: PrjMember[];
};

/** All of a project. */
export type Project = ProjectRows & {
  id: string;
  doc_no: string;
  name: string;
  customer_name: string | null;
  /** What it was sold by. */
  deal_id: string | null;
  status: ProjectStatus;
  health: string | null;
  /** In whole per cent. */
  progress?: number;
  manager_id: string | null;
  manager_name: string | null;
  start_date: string | null;
  planned_go_live: string | null;
  go_live_date: string | null;
  support_until: string | null;
  budget_hours: Amount | null;
  budget_amount: Amount | null;
  description: string | null;
  /** Whether the signed-in user manages it. */
  can_manage: boolean;
  counts?: PrjCounts;
  /** Names by user id. */
  users: Record<string, string>;
  files?: PrjFile[];
  events?: PrjEvent[];
  golive_check?: GoLiveCheck;
  acceptances?: { id: string; doc_no: string; act_date: string; signer_name: string }[];
};

/** A project as lists show it. */
export type ProjectRow = Pick<
  Project,
  'id' | 'doc_no' | 'name' | 'customer_name' | 'status' | 'health' | 'planned_go_live' | 'go_live_date'
> & { progress: number; counts: PrjCounts };

/** What the forms choose from. */
export type PrjMeta = {
  /** The signed-in user. */
  me: string;
  users: { id: string; name: string }[];
  templates: { id: string; name: string; is_default: boolean }[];
  /** Kinds of data to take over. */
  datasets: string[];
};

const PATH = '/projects';
export const projectPath = (id: string) => `${PATH}/${pathId(id)}`;

type Filter = { q?: string; status?: string; mine?: boolean };
export const fetchProjectList = async ({ q, status = 'open', mine }: Filter = {}, signal?: AbortSignal) =>
  (await api<{ items: ProjectRow[] }>(PATH + query({ q, status, mine }, { dropFalse: true }), { signal })).items;
/** The open ones, which everybody may choose from. */
export const fetchProjects = () => fetchProjectList();
export const fetchProject = (id: string, signal?: AbortSignal) => api<Project>(projectPath(id), { signal });
export const fetchPrjMeta = () => api<PrjMeta>(`${PATH}/meta`);

export type ProjectHead = {
  name: string;
  manager_id: string | null;
  start_date: string | null;
  planned_go_live: string | null;
  support_until: string | null;
  budget_hours: string | null;
  budget_amount: string | null;
  description: string | null;
};
export type ProjectInput = Omit<ProjectHead, 'support_until'> & {
  customer_id: string;
  /** Null with `use_template`: the default one. */
  template_id: string | null;
  use_template: boolean;
};
const create = createsRecord({
  kind: 'project',
  forOne: true,
  of: ({ body }: { body: ProjectInput; customer: string | null }) => body.customer_id,
  list: (_, signal) => fetchProjectList({ status: 'all' }, signal),
  same: ({ name, customer_name }, { body, customer }) => name === body.name && customer_name === customer,
  name: ({ doc_no, name, customer_name }) => joined(doc_no, name, customer_name),
  send: ({ body }, signal) => post<Project>(PATH, body, { signal }),
});
/** Lists know the customer by his name only. */
export const createProject = (body: ProjectInput, customer: string | null) => create({ body, customer });

/** Sends what has changed. */
export const patchProject = (id: string, changes: Partial<ProjectHead>) => patch<unknown>(projectPath(id), changes);

/** What a manager can do with a project in each status. */
export const PRJ_ACTIONS = {
  planning: ['start', 'hold', 'cancel'],
  active: ['hold', 'cancel', 'close'],
  on_hold: ['resume', 'cancel'],
  live: ['close'],
  closed: ['reopen'],
  cancelled: [],
} as const satisfies Record<ProjectStatus, readonly string[]>;
export type ProjectAction = (typeof PRJ_ACTIONS)[ProjectStatus][number];

const OPEN: ProjectStatus[] = ['planning', 'active', 'on_hold', 'live'];
const REACHES: Record<ProjectAction, ProjectStatus[]> = {
  start: ['active'],
  hold: ['on_hold'],
  resume: ['planning', 'active'],
  cancel: ['cancelled'],
  close: ['closed'],
  reopen: OPEN,
};
const takeStep = changesState({
  kind: 'project_status',
  decides: true,
  of: ({ id }: { id: string; action: ProjectAction; note: string | null }) => id,
  read: fetchProject,
  reached: (there, { action }) => there !== null && REACHES[action].includes(there.status),
  send: ({ id, action, note }, signal) => post<unknown>(`${projectPath(id)}/status`, { action, note }, { signal }),
});
export const setProjectStatus = (id: string, action: ProjectAction, note: string | null) =>
  takeStep({ id, action, note });
