import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { fetchProject, projectPath } from './projects';

export type GoLiveInput = {
  go_live_date: string | null;
  support_days: number;
  /** In spite of what is still open. */
  force: boolean;
};
const start = changesState({
  kind: 'project_go_live',
  decides: true,
  of: ({ project }: { project: string; body: GoLiveInput }) => project,
  read: fetchProject,
  reached: (there, { body }) => there?.status === 'live' && there.go_live_date === body.go_live_date,
  send: ({ project, body }, signal) => post<unknown>(`${projectPath(project)}/go-live`, body, { signal }),
});
export const goLive = (project: string, body: GoLiveInput) => start({ project, body });

export type ActInput = { signer_name: string; signer_title: string | null; act_date: string; note: string | null };
type Party = { name: string | null; voen: string | null };
/** What the customer signs for. `snapshot` is the project as it was then. */
export type AcceptanceAct = ActInput & {
  doc_no: string;
  snapshot: {
    seller: Party;
    customer: Party;
    project: {
      doc_no: string;
      name: string;
      start_date: string | null;
      go_live_date: string | null;
      support_until: string | null;
    };
    phases: { name: string; done_tasks: number }[];
    migration: { name: string; rows: number | null }[];
    changes: { doc_no: string | null; title: string }[];
    trainings: { at: string | null; topic: string }[];
  };
};
export const fetchAcceptance = (id: string, signal?: AbortSignal) =>
  api<AcceptanceAct>(`/projects/acceptances/${pathId(id)}`, { signal });

const accept = createsRecord({
  kind: 'project_acceptance',
  decides: true,
  of: ({ project }: { project: string; body: ActInput }) => project,
  list: async (project, signal) => (await fetchProject(project, signal)).acceptances ?? [],
  same: async ({ id }, { body }, signal) => sameFields(await fetchAcceptance(id, signal), body),
  send: ({ project, body }, signal) => post<{ id: string }>(`${projectPath(project)}/acceptance`, body, { signal }),
});
export const makeAcceptance = (project: string, body: ActInput) => accept({ project, body });
