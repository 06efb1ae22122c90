import type { Amount } from '@/core/amount';
import { api, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, UnsureError } from '@/core/booked';
import { pathId } from '@/core/paths';
import { numberOf, roundMoney } from '@/ui/numbers';

/** What a list shows of a document that is written as a draft and then posted. */
export type DocRow = { id: string; doc_no: string | null; status: string; total: Amount };
type Doc = Omit<DocRow, 'total'> & { supplier_id: string | null };
type Body = { supplier_id: string | null; action: 'draft' | 'post'; lines: readonly unknown[] };

type Kind<B> = {
  /** As `createsRecord` takes it. */
  kind: string;
  path: string;
  totalOf: (body: B) => number;
};

/** Writes such documents: a new one, or with an id the draft that is there. */
export function savesDrafts<D extends Doc, B extends Body>({ kind, path, totalOf }: Kind<B>) {
  const one = (id: string) => `${path}/${pathId(id)}`;
  const fetchOne = (id: string, signal?: AbortSignal) => api<D>(one(id), { signal });

  const create = createsRecord({
    kind,
    // The server may round each line.
    of: (body: B) => ({ id: 'new', total: totalOf(body), off: 0.01 * Math.max(1, body.lines.length) }),
    list: async ({ total, off }, signal) =>
      (await api<PageResult<DocRow>>(`${path}?limit=30&offset=0`, { signal })).items.filter(
        (row) => roundMoney(Math.abs(numberOf(row.total) - total)) <= roundMoney(off),
      ),
    same: async ({ id }, { supplier_id }, signal) => (await fetchOne(id, signal)).supplier_id === supplier_id,
    send: (body, signal) => post<D & DocRow>(path, body, { signal }),
  });
  const postDraft = changesState({
    kind: `${kind}_post`,
    of: ({ id }: { id: string; body: B | null }) => id,
    read: fetchOne,
    reached: (there) => there?.status === 'posted',
    send: ({ id, body }, signal) =>
      body ? put<D>(one(id), body, { signal }) : post<D>(`${one(id)}/post`, undefined, { signal }),
  });
  const update = async (id: string, body: B) =>
    (body.action === 'post' ? await postDraft({ id, body }) : await put<D>(one(id), body)) as D & DocRow;

  async function save(id: string | null, body: B): Promise<DocRow> {
    if (id) return update(id, body);
    try {
      return await create(body);
    } catch (e) {
      // The form's last press has left a draft, though its answer got lost: that one is meant.
      const draft = e instanceof UnsureError && e.reason === 'earlier' && e.fromHere ? (e.found as DocRow) : null;
      if (draft?.status !== 'draft') throw e;
      return update(draft.id, body);
    }
  }
  return { one, fetchOne, save, post: async (id: string) => (await postDraft({ id, body: null })) as D };
}
