import { isRefusal } from '@/core/api';
import { onOtherUser, sameUser } from '@/core/stored';
import { sharedAnswer } from '@/ui/sharedAnswer';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from './errors';
import { fetchPrjMeta, fetchProject, type PrjMeta, type Project } from './projects';

const MOST = 4; // projects in memory: one may have a thousand tasks
const held = new Map<string, Project>();
onOtherUser(() => held.clear());

/** Reads a project, and keeps it for the next screen that shows it. A form loads with this and waits for the answer. */
export async function loadProject(id: string, signal?: AbortSignal): Promise<Project> {
  const check = sameUser();
  try {
    const project = await fetchProject(id, signal);
    check();
    held.delete(id);
    held.set(id, project);
    if (held.size > MOST) held.delete([...held.keys()][0]);
    return project;
  } catch (e) {
    if (isRefusal(e)) held.delete(id);
    throw e;
  }
}

/** As it was last seen. */
export const heldProject = (id: string) => held.get(id) ?? null;

type Options = Omit<Parameters<typeof useRecord<Project>>[1] & object, 'question' | 'start'>;
/** The project of a screen: as it was last seen at once, then as it is now. */
export const useProject = (id: string, options?: Options) =>
  useRecord(() => loadProject(id), { errorText: projectErr, ...options, question: id, start: held.get(id) });

/** For whoever is refused it: nobody to choose from, and no row is "mine". */
const NO_META: PrjMeta = { me: '', users: [], templates: [], datasets: [] };
const loadMeta = () =>
  fetchPrjMeta().catch((e) => {
    if (isRefusal(e)) return NO_META;
    throw e;
  });
/** What the forms choose from, and who "I" am: `useShared(projectMeta)`. */
export const projectMeta = sharedAnswer(loadMeta, { renews: 10_000, personal: true });

type Waiting = Pick<ReturnType<typeof useRecord>, 'missing' | 'error' | 'reload'>;
/** For a form that needs `meta`, such as to know whether the row is the user's own: it waits for the answer. */
export const knowingWho = <R extends Waiting>(
  record: R,
  meta: { data: PrjMeta | null; error: string | null; reload: R['reload'] },
  matters: boolean,
): R =>
  matters && !record.missing && !meta.data
    ? { ...record, missing: true, error: meta.error, reload: meta.reload }
    : record;
