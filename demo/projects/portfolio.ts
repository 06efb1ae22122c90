/*
 * Puts each project into one row of figures and answers with the rows and their totals, or with a
 * spreadsheet of the same rows. State, hours and invoices come from projectBook at each request,
 * and the totals are summed from the finished rows, so they cover just the projects listed.
 */
import type { Company } from '../company';
import { day, dec, need, type Row, sum } from '../kit';
import { sheet } from '../sheet';
import { isOpen, projectBook } from './book';

const SEES = ['projects.manage', 'projects.billing', 'projects.time.approve', 'crm.leads.all', 'crm.settings'];

/** All projects in figures, for their managers and for those of the sales. */
export function portfolio(company: Company) {
  const { app, tables } = company;
  const book = projectBook(company);
  const row = (project: Row) => {
    const { id, doc_no, name, health, planned_go_live, go_live_date, customer_name, counts } = book.listed(project);
    const { hours, billable, cost, value, margin } = book.worth(project);
    const invoices = book.invoicesOf(project);
    // Without a budget this is 0 and hours_used becomes null instead of a division by zero. 30
    // hours of 120.00 give 25.
    const budget = Number(project.budget_hours ?? 0);
    // The order of these keys is the order of the spreadsheet's columns. hours_billable is there
    // for the sheet and the total; the JSON rows leave it out.
    return {
      ...{ id, doc_no, name, health, planned_go_live, go_live_date, customer_name },
      manager_name: book.nameOf(project.manager_id),
      ...{ tasks: counts.tasks, tasks_done: counts.done, late_tasks: counts.late, issues: counts.issues },
      ...{ hours: dec(hours), budget_hours: project.budget_hours, hours_billable: billable },
      hours_used: budget ? Math.round((hours / budget) * 100) : null,
      ...{ cost: dec(cost), value: dec(value), margin: dec(margin), blocking: book.blocking(project).length },
      invoiced: dec(sum(invoices, ({ total }) => total)),
      open_invoiced: dec(sum(invoices, ({ total, paid }) => total - paid)),
    };
  };
  app.get('/mgmt/projects', (c) => {
    need(c, ...SEES);
    const { closed, xlsx } = c.req.query();
    // Only the exact text 'true' brings in closed and cancelled projects. by_health has no figure
    // for them, so its three counts can add up to less than the rows.
    const rows = tables.projects.filter((project) => closed === 'true' || isOpen(project)).map(row);
    if (xlsx) return sheet(c, [Object.keys(rows[0] ?? {}), ...rows.map((one) => Object.values(one))]);
    const of = (health: string) => rows.filter((one) => one.health === health).length;
    const all = (name: 'hours' | 'hours_billable' | 'margin' | 'invoiced' | 'open_invoiced') =>
      dec(sum(rows, (one) => one[name]));
    // The real go-live date wins over the planned one. Year and month are compared as text, and a
    // project with neither date drops out.
    const starts = rows.map((one) => ({ ...one, date: one.go_live_date ?? one.planned_go_live }));
    return c.json({
      rows: rows.map(({ hours_billable, ...one }) => one),
      total: {
        ...{ hours: all('hours'), billable: all('hours_billable'), margin: all('margin') },
        ...{ invoiced: all('invoiced'), open_invoiced: all('open_invoiced') },
      },
      by_health: { on_track: of('on_track'), at_risk: of('at_risk'), late: of('late') },
      late_tasks: sum(rows, (one) => one.late_tasks),
      open_issues: sum(rows, (one) => one.issues),
      go_lives_this_month: starts
        .filter(({ date }) => date?.slice(0, 7) === day().slice(0, 7))
        .map(({ id, doc_no, name, date }) => ({ id, doc_no, name, date })),
    });
  });
}
