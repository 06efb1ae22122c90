import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ProjectRow } from './projects';

type Row = Pick<
  ProjectRow,
  'id' | 'doc_no' | 'name' | 'customer_name' | 'health' | 'planned_go_live' | 'go_live_date'
> & {
  health: string;
  manager_name: string | null;
  tasks: number;
  tasks_done: number;
  late_tasks: number;
  hours: Amount;
  /** In per cent of the budget; null without one. */
  hours_used: Amount | null;
  budget_hours: Amount | null;
  cost: Amount;
  /** What the hours are worth. */
  value: Amount;
  margin: Amount;
  invoiced: Amount;
  open_invoiced: Amount;
  issues: number;
  /** The issues that hold up going live. */
  blocking: number;
};
/** All projects in figures. */
export type ProjectPortfolio = {
  rows: Row[];
  total: { hours: Amount; billable: Amount; margin: Amount; invoiced: Amount; open_invoiced: Amount };
  by_health: Record<string, number>;
  late_tasks: number;
  open_issues: number;
  go_lives_this_month: { id: string; doc_no: string; name: string; date: string }[];
};

const PATH = '/mgmt/projects';
export const fetchPortfolio = (closed = false) => api<ProjectPortfolio>(closed ? `${PATH}?closed=true` : PATH);
export const portfolioXlsxPath = (closed: boolean) => `${PATH}?xlsx=true${closed ? '&closed=true' : ''}`;
