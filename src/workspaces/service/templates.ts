import { api, post } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { sameFields, sameRows } from '@/core/sameFields';
import type { AnswerType } from './workOrders';

/** A checklist for a kind of job. */
export type TemplateItem = { title: string; required: boolean; answer_type: AnswerType; sort_order?: number };
export type TaskTemplate = {
  id: string;
  name: string;
  service_type: string | null;
  /** Only active ones are offered on a work order. */
  active: boolean;
  items: TemplateItem[];
};

const PATH = '/service/task-templates';
export const fetchTaskTemplates = (signal?: AbortSignal) => api<TaskTemplate[]>(PATH, { signal });

/** The tasks in the order in which they are done. */
export const itemsOf = ({ items }: TaskTemplate): TemplateItem[] =>
  [...items].sort((a, b) => (a.sort_order ?? 0) - (b.sort_order ?? 0));

export type TemplateInput = {
  name: string;
  service_type: string | null;
  items: { title: string; required: boolean; answer_type: AnswerType }[];
};
const create = createsRecord({
  kind: 'service_template',
  of: (_: TemplateInput) => 'new',
  list: (_, signal) => fetchTaskTemplates(signal),
  same: (there, { items, ...sent }) => sameFields(there, sent) && sameRows(itemsOf(there), items),
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});

const remove = deletesRecord(
  'service_template_deletion',
  (_: { id: string }, signal) => fetchTaskTemplates(signal),
  PATH,
);
export const deleteTaskTemplate = (id: string) => remove({ id });

/** There is no way to change one: a changed template is made anew, then the old one is deleted. */
const replace = async (id: string, body: TemplateInput) => {
  await create(body);
  await deleteTaskTemplate(id);
};
const save = savesRecord(create, replace);
export const createTaskTemplate = (body: TemplateInput) => save(null, body);
