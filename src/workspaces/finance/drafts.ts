import type { Amount } from '@/core/amount';
import { api, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { UnsureError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { businessToday } from '@/ui/days';
import { leadsToEarlier } from '@/ui/earlier';
import { numberOf, roundMoney } from '@/ui/numbers';
import { isSameMoney } from './money';

/** What a list shows of a document that is written as a draft and then posted. */
export type DocRow = { id: string; doc_no: string | null; status: string; total: Amount };
type Doc = Omit<DocRow, 'total'> & { supplier_id: string | null };
/** An expense and an invoice call their day differently. */
type Dated = { doc_date?: string; invoice_date?: string };
type Body = Dated & { supplier_id: string | null; action: 'draft' | 'post'; lines: readonly unknown[] };

type Kind<D, B> = {
  /** As `createsRecord` takes it. */
  kind: string;
  path: string;
  totalOf: (doc: D | B) => number;
};

const dayOf = (doc: Dated) => doc.doc_date ?? doc.invoice_date ?? '';
const PAGE = 30;
const FARTHEST = 5 * PAGE;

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
    of: (body: B) => ({
      id: 'new',
      day: dayOf(body),
      total: totalOf(body),
      off: 0.01 * Math.max(1, body.lines.length),
    }),
    list: async ({ day, total, off }, signal) => {
      const rows: (DocRow & Dated)[] = [];
      // One of an earlier day may stand behind those written since.
      for (let more = true; more && rows.length < FARTHEST; ) {
        const { items } = await api<PageResult<DocRow & Dated>>(`${path}?limit=${PAGE}&offset=${rows.length}`, {
          signal,
        });
        rows.push(...items);
        more = day < businessToday() && items.length === PAGE && dayOf(items[PAGE - 1]) >= day;
      }
      return rows.filter((row) => roundMoney(Math.abs(numberOf(row.total) - total)) <= roundMoney(off));
    },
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

type Numbered = { supplier_id: string | null; invoice_no: string | null };

/**
 * For a new document. A vendor's number is there once: who corrects something after a lost answer is led to the one that is
 * booked, in place of being told to send a second.
 */
export const leadsToBooked = (body: Numbered, open: (id: string) => void) => (e: unknown) => {
  if (e instanceof UnsureError && e.reason === 'earlier' && body.invoice_no) {
    const { supplier_id, invoice_no } = Object(e.sent);
    if (supplier_id === body.supplier_id && invoice_no === body.invoice_no) {
      e.message = i18n.t('mobile.common.booked.first_as', { what: Object(e.found).doc_no || invoice_no });
      return leadsToEarlier(open)(e);
    }
  }
  throw e;
};
