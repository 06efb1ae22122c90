import type { Amount } from '@/core/amount';
import { api, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { numberOf, roundMoney } from '@/ui/numbers';
import { isSameMoney } from './money';

/** What a list shows of a document that is written as a draft and then posted. */
export type DocRow = { id: string; doc_no: string | null; status: string; total: Amount };
type Doc = Omit<DocRow, 'total'> & { supplier_id: string | null };
type Body = { supplier_id: string | null; action: 'draft' | 'post'; lines: readonly unknown[] };

type Kind<D, B> = {
  /** As `createsRecord` takes it. */
  kind: string;
  path: string;
  totalOf: (doc: D | B) => number;
};

/** Whether it names the same place, party, category and so on. What the body leaves open the server may have filled in. */
const hasIdsOf = (body: object, there: object) =>
  Object.entries(body).every(
    ([key, id]) => !key.endsWith('_id') || id === null || (there as Record<string, unknown>)[key] === id,
  );

/** Reads, saves and posts such documents. */
export function keepsDrafts<D extends Doc, B extends Body>({ kind, path, totalOf }: Kind<D, B>) {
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
    same: async ({ id }, body, signal) => {
      const there = await fetchOne(id, signal);
      return there.supplier_id === body.supplier_id && hasIdsOf(body, there);
    },
    send: (body, signal) => post<D & DocRow>(path, body, { signal }),
  });
  const postOne = changesState({
    kind: `${kind}_post`,
    decides: true,
    of: ({ id }: { id: string; body: B | null }) => id,
    read: fetchOne,
    // What a colleague has posted with other figures, or from another kassa, is not this.
    reached: (there, { body }) =>
      there?.status === 'posted' && (!body || (isSameMoney(totalOf(there), totalOf(body)) && hasIdsOf(body, there))),
    send: ({ id, body }, signal) =>
      body ? put<D>(one(id), body, { signal }) : post<D>(`${one(id)}/post`, undefined, { signal }),
  });
  const change = async (id: string, body: B) =>
    (body.action === 'post' ? await postOne({ id, body }) : await put<D>(one(id), body)) as D & DocRow;

  return {
    one,
    fetchOne,
    save: savesRecord<B, DocRow, D & DocRow>(create, change, (found) => (found as DocRow).status === 'draft'),
    post: async (id: string) => (await postOne({ id, body: null })) as D,
  };
}
