/*
 * Supplies the full set of fields for new projects and tasks, so that code reading them finds
 * lists and nulls instead of missing keys. Passed fields override the defaults, and the lists are
 * new at each call.
 */
import { day, type Row } from '../kit';

/** A project with nothing in it yet. */
export const emptyProject = (head: Row): Row => ({
  ...{ deal_id: null, manager_id: null, start_date: day(), planned_go_live: null, go_live_date: null },
  ...{ support_until: null, budget_hours: null, budget_amount: null, description: null, hourly_rate: null },
  ...{ phases: [], tasks: [], checklist: [], migration: [], changes: [], trainings: [], issues: [], members: [] },
  ...{ files: [], events: [], milestones: [], member_rates: [] },
  ...head,
});

/**
 * sort comes from the current number of tasks, so add each task to the project before making the
 * next.
 */
export const newTask = (project: Row, fields: object): Row => ({
  ...{ id: crypto.randomUUID(), title: '', description: null, phase_id: null, side: 'ours', owner_id: null },
  ...{ customer_owner: null, status: 'todo', priority: 'normal', start_date: null, due_date: null },
  ...{ planned_hours: null, depends_on_id: null, sort: project.tasks.length + 1, checklist: [] },
  ...fields,
});
