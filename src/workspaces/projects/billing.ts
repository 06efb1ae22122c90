import type { Amount } from '@/core/amount';
import { api, del, patch, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { joined, money } from '@/ui/format';
import { projectPath } from './projects';

/** When a part of the price falls due. */
export const MS_TRIGGERS = ['start', 'go_live', 'date', 'manual'] as const;
export type MilestoneTrigger = (typeof MS_TRIGGERS)[number];

export type MilestoneInput = {
  name: string;
  /** A share of the budget, or a sum. */
  percent: string | null;
  amount: string | null;
  trigger: MilestoneTrigger;
  /** For the trigger "date". */
  due_date: string | null;
};
export type PrjMilestone = Omit<MilestoneInput, 'percent' | 'amount'> & {
  id: string;
  percent: Amount | null;
  amount: Amount | null;
  /** It can be changed while it is "planned". */
  status: string;
  /** Whether it can be billed by now. */
  due: boolean;
  net: Amount;
};

export type PrjInvoice = {
  id: string;
  doc_no: string | null;
  bill_date: string | null;
  lines?: { text: string }[];
  paid: Amount;
  total: Amount;
};
export type PrjBilling = {
  hourly_rate: Amount | null;
  member_rates: { user_id: string; name: string | null; sale_rate: Amount | null }[];
  summary: {
    total: {
      hours: Amount;
      budget_hours: Amount | null;
      billable: Amount;
      billable_share: number;
      approved: Amount;
      billed: Amount;
      cost: Amount;
      value: Amount;
      margin: Amount;
    };
    by_phase: { phase_id: string | null; name: string | null; planned: Amount; spent: Amount }[];
    by_user: { user_id: string; hours: Amount; value: Amount }[];
  };
  milestones: PrjMilestone[];
  /** What can be billed now. */
  billable?: {
    milestones: { id: string; name: string; net: Amount; due: boolean }[];
    changes: { id: string; doc_no: string | null; title: string; net: Amount }[];
    hours: { id: string; user_id: string; work_date: string; hours: Amount; rate: Amount; net: Amount }[];
  };
  invoiced_net: Amount;
  invoices?: PrjInvoice[];
};
const billingPath = (project: string, part: string) => `${projectPath(project)}/${part}`;
export const fetchBilling = (project: string, signal?: AbortSignal) =>
  api<PrjBilling>(billingPath(project, 'billing'), { signal });

export type RatesInput = { hourly_rate: string | null; members: { user_id: string; sale_rate: string | null }[] };
export const saveProjectRates = (project: string, body: RatesInput) =>
  put<unknown>(billingPath(project, 'rates'), body);

type Milestone = { project: string; body: Partial<MilestoneInput> };
const createMilestone = createsRecord({
  kind: 'project_milestone',
  of: ({ project }: Milestone) => project,
  list: async (project, signal) => (await fetchBilling(project, signal)).milestones,
  same: (there, { body }) => sameFields(there, body),
  send: ({ project, body }, signal) => post<PrjMilestone>(billingPath(project, 'milestones'), body, { signal }),
});
const save = savesRecord(createMilestone, (id, { project, body }: Milestone) =>
  patch<PrjMilestone>(`${billingPath(project, 'milestones')}/${pathId(id)}`, body),
);
/** Without an id a new one. */
export const saveMilestone = (project: string, id: string | null | undefined, body: Partial<MilestoneInput>) =>
  save(id, { project, body });
const removeMilestone = changesState({
  kind: 'project_milestone_deletion',
  decides: false,
  of: (one: { id: string; project: string }) => one,
  read: async ({ id, project }, signal) =>
    (await fetchBilling(project, signal)).milestones.find((one) => one.id === id) ?? null,
  reached: (there) => there === null,
  send: ({ id, project }, signal) =>
    del<void>(`${billingPath(project, 'milestones')}/${pathId(id)}`, undefined, { signal }),
});
export const deleteMilestone = (project: string, id: string) => removeMilestone({ id, project });

export type InvoiceInput = { milestone_ids: string[]; change_ids: string[]; entry_ids: string[] };
/** Whether something of what was sent can still be billed. */
const isLeft = ({ billable }: PrjBilling, sent: InvoiceInput) =>
  !!billable &&
  (billable.milestones.some(({ id }) => sent.milestone_ids.includes(id)) ||
    billable.changes.some(({ id }) => sent.change_ids.includes(id)) ||
    billable.hours.some(({ id }) => sent.entry_ids.includes(id)));
const invoice = createsRecord({
  kind: 'project_invoice',
  decides: true, // a colleague may have billed the same
  of: ({ project }: { project: string; body: InvoiceInput }) => project,
  list: async (project, signal) => (await fetchBilling(project, signal)).invoices ?? [],
  same: async (_, { project, body }, signal) => !isLeft(await fetchBilling(project, signal), body),
  name: ({ doc_no, total }) => joined(doc_no, money(total)),
  send: ({ project, body }, signal) =>
    post<Pick<PrjInvoice, 'doc_no' | 'total'>>(billingPath(project, 'invoice'), body, { signal }),
});
export const makePrjInvoice = (project: string, body: InvoiceInput) => invoice({ project, body });
