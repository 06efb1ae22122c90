import type { TFunction } from 'i18next';
import { fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import type { RowList } from '../projectRows';
import {
  CHANGE_STATUSES,
  ISSUE_STATUSES,
  MIG_STATUSES,
  type PrjChange,
  type PrjChecklistItem,
  type PrjIssue,
  type PrjMember,
  type PrjMeta,
  type PrjMigrationItem,
  type PrjPhase,
  type PrjTraining,
  type Project,
  SETUP_AREAS,
} from '../projects';
import { isOpenProject, manages, mayChange } from '../rules';
import {
  changeStatusText,
  datasetText,
  issuePriorityText,
  issueStatusText,
  migrationStatusText,
  setupAreaText,
} from '../texts';

/*
 * The small lists of a project. One list screen and one form serve them all: what a row has and who may change it stands
 * here. A further list is one more entry.
 */

export type SubField = {
  /** The row's field. */
  k: string;
  label: string;
  /** One line of text without this. A "sum" is a number in which 12.000 may mean thousands. */
  type?: 'area' | 'int' | 'number' | 'sum' | 'date' | 'datetime' | 'check' | 'select' | 'user';
  /** Codes and what they are called. A new row has the first one. */
  options?: [code: string, label: string][];
  required?: boolean;
  max?: number;
};
/** A row, whatever its list. */
export type SubRow = { id: string };

type Spec<R extends SubRow> = {
  /** Where the server keeps the rows. */
  api: RowList;
  title: string;
  icon: IconName;
  addLabel: string;
  hint?: string;
  /** What every new row is sent with. */
  fixed?: object;
  rows: readonly R[];
  fields: SubField[];
  rowTitle: (row: R) => string;
  rowSub: (row: R) => string;
  /** It needs attention. */
  rowRed?: (row: R) => boolean;
  canAdd: boolean;
  canEditRow: (row: R) => boolean;
  canDelete: boolean;
};
export type SubListSpec = Spec<SubRow>;

type Given = { t: TFunction; project: Project; meta: PrjMeta | null };
const named =
  (labelOf: (code: string) => string) =>
  (code: string): [string, string] => [code, labelOf(code)];
const userOf = ({ users }: Project, id: string | null) => users[id ?? ''];

/** Rows that only managers change. */
const managed = (project: Project) => {
  const may = manages(project);
  return { canAdd: may, canEditRow: () => may, canDelete: may };
};
/** Rows that their owners change, too. */
const owned = ({ project, meta }: Given) => ({
  canEditRow: (row: { owner_id: string | null }) => mayChange(project, row, meta?.me),
});
/** Anybody may add one, and none of them is ever deleted. */
const raised = (given: Given) => ({ ...owned(given), canAdd: isOpenProject(given.project), canDelete: false });

function migration(given: Given): Spec<PrjMigrationItem> {
  const { t, project, meta } = given;
  return {
    ...managed(project),
    ...owned(given),
    api: 'migration',
    title: t('prj.tabs.migration'),
    icon: 'database-import-outline',
    addLabel: t('prj.add'),
    rows: project.migration ?? [],
    fields: [
      {
        ...{ k: 'dataset', label: t('prj.mig.dataset'), type: 'select' },
        options: (meta?.datasets.length ? meta.datasets : ['other']).map(named(datasetText)),
      },
      { k: 'name', label: t('prj.mig.name'), required: true, max: 160 },
      {
        ...{ k: 'prepared_by', label: t('prj.mig.prepared_by'), type: 'select' },
        options: [
          ['customer', t('prj.task.customer')],
          ['ours', t('prj.task.ours')],
        ],
      },
      { k: 'owner_id', label: t('prj.mig.owner'), type: 'user' },
      {
        ...{ k: 'status', label: t('prj.mig.status'), type: 'select' },
        options: MIG_STATUSES.map(named(migrationStatusText)),
      },
      { k: 'rows_count', label: t('prj.mig.rows'), type: 'int' },
      { k: 'due_date', label: t('prj.mig.due'), type: 'date' },
      { k: 'note', label: t('prj.mig.note'), type: 'area' },
    ],
    rowTitle: ({ name }) => name ?? '',
    rowSub: ({ dataset, status, owner_id, rows_count, due_date }) =>
      joined(
        datasetText(dataset),
        migrationStatusText(status),
        userOf(project, owner_id),
        typeof rows_count === 'number' && `${t('prj.mig.rows')} ${rows_count}`,
        due_date && fmtDate(due_date),
      ),
  };
}

const checklist =
  (kind: PrjChecklistItem['kind']) =>
  ({ t, project }: Given): Spec<PrjChecklistItem> => {
    const isSetup = kind === 'setup';
    const area: SubField = {
      ...{ k: 'area', label: t('prj.setup.area'), type: 'select' },
      options: SETUP_AREAS.map(named(setupAreaText)),
    };
    return {
      ...managed(project),
      api: 'checklist',
      title: t(isSetup ? 'prj.tabs.setup' : 'prj.gl.checklist'),
      icon: isSetup ? 'cog-outline' : 'rocket-launch-outline',
      addLabel: t('prj.add'),
      fixed: { kind },
      rows: (project.checklist ?? []).filter((item) => item.kind === kind),
      fields: [
        ...(isSetup ? [area] : []),
        { k: 'title', label: t('prj.setup.item'), required: true, max: 240 },
        { k: 'done', label: t('prj.setup.done'), type: 'check' },
        { k: 'note', label: t('prj.mig.note'), type: 'area' },
      ],
      rowTitle: ({ done, title }) => (done ? `✓ ${title}` : title),
      rowSub: (row) =>
        joined(
          isSetup && setupAreaText(row.area),
          row.done && t('prj.setup.done'),
          row.done_at && fmtDate(row.done_at),
          row.note,
        ),
    };
  };

function changes(given: Given): Spec<PrjChange> {
  const { t, project } = given;
  const has = (value: unknown) => value !== null && value !== undefined && value !== '';
  return {
    ...raised(given),
    api: 'changes',
    title: t('prj.tabs.changes'),
    icon: 'swap-horizontal-bold',
    addLabel: t('prj.chg.new'),
    hint: t('prj.chg.hint'),
    rows: project.changes ?? [],
    fields: [
      { k: 'title', label: t('prj.chg.title'), required: true, max: 240 },
      { k: 'estimate_hours', label: t('prj.chg.estimate'), type: 'number' },
      { k: 'price', label: t('prj.chg.price'), type: 'sum' },
      { k: 'billable', label: t('prj.chg.billable'), type: 'check' },
      {
        ...{ k: 'status', label: t('prj.chg.status'), type: 'select' },
        options: CHANGE_STATUSES.map(named(changeStatusText)),
      },
      { k: 'approved_by_name', label: t('prj.chg.approved_by'), max: 160 },
      { k: 'reject_reason', label: t('prj.chg.reject_reason'), type: 'area' },
      { k: 'git_ref', label: t('prj.chg.git'), max: 200 },
      { k: 'owner_id', label: t('prj.task.owner'), type: 'user' },
      { k: 'description', label: t('prj.description'), type: 'area' },
    ],
    rowTitle: ({ doc_no, title }) => joined(doc_no, title),
    rowSub: ({ status, estimate_hours, price, owner_id }) =>
      joined(
        changeStatusText(status),
        has(estimate_hours) && t('mobile.prj.estimate_h', { h: numberOf(estimate_hours) }),
        has(price) && money(price),
        userOf(project, owner_id),
      ),
    rowRed: ({ status }) => status === 'rejected',
  };
}

function trainings({ t, project }: Given): Spec<PrjTraining> {
  return {
    ...managed(project),
    api: 'trainings',
    title: t('prj.tabs.training'),
    icon: 'school-outline',
    addLabel: t('prj.trn.new'),
    rows: project.trainings ?? [],
    fields: [
      { k: 'held_at', label: t('prj.trn.when'), type: 'datetime', required: true },
      { k: 'topic', label: t('prj.trn.topic'), required: true, max: 240 },
      { k: 'trainer_id', label: t('prj.trn.trainer'), type: 'user' },
      { k: 'attendees', label: t('prj.trn.attendees'), type: 'area' },
      { k: 'duration_min', label: t('prj.trn.duration'), type: 'int' },
      { k: 'signed', label: t('prj.trn.signed'), type: 'check' },
      { k: 'materials', label: t('prj.trn.materials'), type: 'area' },
    ],
    rowTitle: ({ topic }) => topic,
    rowSub: ({ held_at, trainer_id, attendees, duration_min, signed }) =>
      joined(
        held_at && fmtDateTime(held_at),
        userOf(project, trainer_id),
        attendees?.join(', '),
        !!duration_min && `${duration_min} ${t('mobile.prj2.min')}`,
        signed && t('prj.trn.signed'),
      ),
  };
}

function issues(given: Given): Spec<PrjIssue> {
  const { t, project } = given;
  return {
    ...raised(given),
    api: 'issues',
    title: t('prj.tabs.issues'),
    icon: 'alert-circle-outline',
    addLabel: t('prj.iss.new'),
    rows: project.issues ?? [],
    fields: [
      {
        ...{ k: 'kind', label: t('prj.iss.kind'), type: 'select' },
        options: [
          ['issue', t('prj.iss.issue')],
          ['risk', t('prj.iss.risk')],
        ],
      },
      { k: 'title', label: t('prj.iss.title'), required: true, max: 240 },
      {
        ...{ k: 'priority', label: t('prj.iss.priority'), type: 'select' },
        options: ['normal', 'low', 'high', 'critical'].map(named(issuePriorityText)),
      },
      { k: 'blocks_go_live', label: t('prj.iss.blocks'), type: 'check' },
      { k: 'owner_id', label: t('prj.iss.owner'), type: 'user' },
      { k: 'due_date', label: t('prj.iss.due'), type: 'date' },
      {
        ...{ k: 'status', label: t('prj.iss.status'), type: 'select' },
        options: ISSUE_STATUSES.map(named(issueStatusText)),
      },
      { k: 'resolution', label: t('prj.iss.resolution'), type: 'area' },
    ],
    rowTitle: ({ title }) => title,
    rowSub: ({ kind, priority, status, owner_id, due_date, blocks_go_live }) =>
      joined(
        t(kind === 'risk' ? 'prj.iss.risk' : 'prj.iss.issue'),
        issuePriorityText(priority),
        issueStatusText(status),
        userOf(project, owner_id),
        due_date && fmtDate(due_date),
        blocks_go_live && t('prj.iss.blocks'),
      ),
    rowRed: ({ blocks_go_live, status }) => blocks_go_live && status === 'open',
  };
}

function members({ t, project }: Given): Spec<PrjMember> {
  return {
    ...managed(project),
    api: 'members',
    title: t('prj.tabs.team'),
    icon: 'account-group-outline',
    addLabel: t('prj.add'),
    rows: project.members ?? [],
    fields: [
      {
        ...{ k: 'side', label: t('prj.task.side'), type: 'select' },
        options: [
          ['ours', t('prj.team.ours')],
          ['customer', t('prj.team.customer')],
        ],
      },
      { k: 'user_id', label: t('prj.team.user'), type: 'user' },
      { k: 'name', label: t('prj.team.name'), max: 160 },
      { k: 'role', label: t('prj.team.role'), max: 40 },
      { k: 'phone', label: t('prj.team.phone'), max: 30 },
      { k: 'email', label: t('prj.team.email'), max: 200 },
    ],
    rowTitle: ({ name, user_id }) => name || userOf(project, user_id) || '—',
    rowSub: ({ side, role, phone, email }) =>
      joined(t(side === 'customer' ? 'prj.team.customer' : 'prj.team.ours'), role, phone, email),
  };
}

function phases({ t, project }: Given): Spec<PrjPhase> {
  return {
    ...managed(project),
    api: 'phases',
    title: t('prj.task.phase'),
    icon: 'format-list-numbered',
    addLabel: t('prj.task.new_phase'),
    hint: t('mobile.prj2.phase_hint'),
    rows: [...project.phases].sort((a, b) => a.sort - b.sort),
    fields: [
      { k: 'name', label: t('prj.task.phase'), required: true, max: 160 },
      { k: 'sort', label: '#', type: 'int' },
    ],
    rowTitle: ({ name }) => name,
    rowSub: ({ id, sort }) =>
      joined(`# ${sort}`, `${t('prj.tabs.tasks')} ${project.tasks.filter((task) => task.phase_id === id).length}`),
  };
}

const LISTS = {
  ...{ migration, setup: checklist('setup'), golive: checklist('golive') },
  ...{ changes, trainings, issues, members, phases },
};
export type ListKey = keyof typeof LISTS;
export const LIST_KEYS = Object.keys(LISTS) as ListKey[];

/** One of the lists, as this user has it; null for a key that is none of them. */
export function subSpec(key: string, t: TFunction, project: Project, meta: PrjMeta | null): SubListSpec | null {
  if (!Object.hasOwn(LISTS, key)) return null;
  return LISTS[key as ListKey]({ t, project, meta }) as unknown as SubListSpec; // its rows come from itself only
}
