import { dec, sendDec } from '@/ui/numbers';
import { badNum } from '../hours';
import type { PrjTask } from '../projects';

/** A task as it is typed; nothing is an empty text. */
export const EMPTY_TASK = {
  ...{ phase_id: '', title: '', description: '', side: 'ours' as PrjTask['side'], owner_id: '', customer_owner: '' },
  ...{ status: 'todo' as PrjTask['status'], priority: 'normal' as PrjTask['priority'] },
  ...{ start_date: '', due_date: '', planned_hours: '', depends_on_id: '' },
};
export type TaskForm = typeof EMPTY_TASK;

export const taskFormOf = (task: PrjTask): TaskForm => ({
  phase_id: task.phase_id ?? '',
  title: task.title,
  description: task.description ?? '',
  side: task.side,
  owner_id: task.owner_id ?? '',
  customer_owner: task.customer_owner ?? '',
  status: task.status,
  priority: task.priority,
  start_date: task.start_date ?? '',
  due_date: task.due_date ?? '',
  planned_hours: dec(task.planned_hours),
  depends_on_id: task.depends_on_id ?? '',
});

/** The task as the server takes it. */
export const taskBody = (form: TaskForm) => ({
  phase_id: form.phase_id || null,
  title: form.title.trim(),
  description: form.description.trim() || null,
  side: form.side,
  owner_id: form.owner_id || null,
  customer_owner: form.side === 'customer' ? form.customer_owner.trim() || null : null,
  status: form.status,
  priority: form.priority,
  start_date: form.start_date || null,
  due_date: form.due_date || null,
  planned_hours: sendDec(form.planned_hours),
  depends_on_id: form.depends_on_id || null,
});

export const inOrder = ({ start_date, due_date }: TaskForm): boolean =>
  !start_date || !due_date || due_date >= start_date;
export const isBadTask = (form: TaskForm): boolean =>
  !form.title.trim() || !inOrder(form) || badNum(form.planned_hours);
