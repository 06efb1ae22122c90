/*
 * Describes what the CRM and the projects know about one customer and fetches it in a single
 * request. The parts are separate lists, any of which may be null, so a reader has to check each
 * before going through it. Beside them stands the icon for each kind of activity.
 */
import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { pathId } from '@/core/paths';
import type { IconName } from '@/ui/icon';

/**
 * "satisfies" checks the icon names without widening the type, so the keys stay the six literal
 * kinds.
 */
export const KIND_ICON = {
  call: 'phone-outline',
  task: 'checkbox-marked-outline',
  meeting: 'account-group-outline',
  note: 'note-text-outline',
  sms: 'message-text-outline',
  email: 'email-outline',
} as const satisfies Record<string, IconName>;

export type CustomerLead = {
  id: string;
  company?: string | null;
  name?: string | null;
  doc_no?: string | null;
  owner_name?: string | null;
  created_at?: string | null;
  /** The status in words, and its colour. */
  status?: string | null;
  status_color?: string | null;
};
export type CustomerActivity = {
  id: string;
  /**
   * A plain string, not limited to the keys of KIND_ICON, so a lookup there has to allow for a
   * kind without an icon.
   */
  kind: string;
  status: string;
  subject?: string | null;
  due_at?: string | null;
  done_at?: string | null;
  call_result?: string | null;
  outcome?: string | null;
  owner_name?: string | null;
};
export type CustomerDeal = {
  id: string;
  title?: string | null;
  doc_no?: string | null;
  /** What it brings in a month. */
  mrr?: Amount | null;
  stage?: string | null;
  stage_kind?: string | null;
};
export type CustomerContract = {
  id: string;
  doc_no?: string | null;
  start_date?: string | null;
  end_date?: string | null;
  mrr?: Amount | null;
  overdue?: Amount | null;
  status: string;
};
export type CustomerProject = {
  id: string;
  name?: string | null;
  doc_no?: string | null;
  done: number;
  tasks: number;
  go_live_date?: string | null;
  planned_go_live?: string | null;
  health: string;
};

/** All that the CRM and the projects know about a customer; null where the company or the user has no such part. */
export type Customer360 = {
  /**
   * An empty list differs from null: the part is there, but has nothing on this customer.
   */
  leads: CustomerLead[] | null;
  activities: CustomerActivity[] | null;
  deals: CustomerDeal[] | null;
  contracts: CustomerContract[] | null;
  projects: CustomerProject[] | null;
};

export const fetchCustomer360 = (customerId: string) => api<Customer360>(`/mgmt/customers/${pathId(customerId)}`);
