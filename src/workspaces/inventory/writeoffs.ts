import type { Amount } from '@/core/amount';
import { api, del, fetchAllPages, isRefusal, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, sameGoods, savesRecord } from '@/core/booked';
import { fetchPlacesWithDamaged } from '@/core/company/places';
import { keepsFiles } from '@/core/documentFiles';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';
import type { CustomerRow } from '@/workspaces/customers/records';

// Goods that leave the stock without a sale: used up, given away or spoilt.

export type WriteOffStatus = 'draft' | 'posted' | 'cancelled';

export type WriteOffListRow = {
  id: string;
  doc_no: string;
  status: WriteOffStatus;
  doc_date: string;
  location_name: string | null;
  /** What the goods went for. */
  category_name: string | null;
  person_name: string | null;
  note: string | null;
  /** What the goods have cost; null for people who may not see costs. */
  total: Amount | null;
};

export type WriteOffLine = {
  id: string;
  product_id: string;
  product_name: string | null;
  barcode: string | null;
  unit: string | null;
  qty: Amount;
  unit_cost: Amount | null;
  /** At the document's place. */
  in_stock: Amount | null;
};
export type WriteOffAttachment = { id: string; filename: string; mime_type: string; size_bytes: number };
export type WriteOffHistoryEntry = {
  /** "create", "edit", "post", "cancel", "attach", "detach", "delete" and others. */
  action: string;
  meta: { reason?: string | null; file?: string | null } | null;
  by_name: string | null;
  at: string;
};

export type WriteOff = WriteOffListRow & {
  location_id: string;
  category_id: string;
  account_code?: string | null;
  account_name?: string | null;
  /** Whom the goods went to; null for nobody. */
  person_type: 'employee' | 'customer' | null;
  person_id: string | null;
  posted_at: string | null;
  posted_by_name: string | null;
  journal_no: string | null;
  cancelled_at: string | null;
  cancelled_by_name: string | null;
  cancel_reason: string | null;
  reversal_no: string | null;
  lines: WriteOffLine[];
  attachments: WriteOffAttachment[];
  history: WriteOffHistoryEntry[];
};

export type WriteOffInput = Pick<
  WriteOff,
  'doc_date' | 'location_id' | 'category_id' | 'person_type' | 'person_id' | 'note'
> & {
  /** The quantity as a decimal text. */
  lines: { product_id: string; qty: string }[];
  /** Asks the server to book the new document at once. A lost answer then leaves open what was booked: post it yourself. */
  post: boolean;
};

export type WriteOffFilter = {
  status?: WriteOffStatus | null;
  date_from?: string;
  date_to?: string;
  location_id?: string | null;
  category_id?: string | null;
};
export type WriteOffReportGroup = 'month' | 'purpose' | 'person' | 'product';
export type WriteOffReportRow = { key: string; label: string; docs: number; qty: Amount; cost: Amount | null };

const PATH = '/inventory/write-offs';
const one = (id: string) => `${PATH}/${pathId(id)}`;

type WriteOffList = PageResult<WriteOffListRow> & { total_count?: number; total_cost?: Amount | null };
/** The newest 200, with the sums of all that the filter finds. */
export const fetchWriteoffList = (filter: WriteOffFilter, signal?: AbortSignal) =>
  api<WriteOffList>(`${PATH}${query({ ...filter, limit: 200 })}`, { signal });
export const fetchWriteoff = (id: string, signal?: AbortSignal) => api<WriteOff>(one(id), { signal });

const holds = (there: WriteOff, body: WriteOffInput) =>
  there.category_id === body.category_id &&
  there.person_id === body.person_id &&
  there.doc_date === body.doc_date &&
  sameGoods(there.lines, body.lines);

const create = createsRecord({
  kind: 'write_off',
  forOne: true,
  of: (body: WriteOffInput) => body.location_id,
  list: async (location_id, signal) => (await fetchWriteoffList({ location_id }, signal)).items,
  same: async ({ id }, body, signal) => holds(await fetchWriteoff(id, signal), body),
  name: ({ doc_no, location_name }) => joined(doc_no, location_name),
  send: (body, signal) => post<WriteOff>(PATH, body, { signal }),
});

/** Sent again it says the same, so a lost answer does no harm. */
export const updateWriteoff = (id: string, body: WriteOffInput) => put<WriteOff>(one(id), body);

const save = savesRecord(create, updateWriteoff, (found) => (found as WriteOffListRow).status === 'draft');
/** One that is corrected after a lost answer stays one. */
export const createWriteoff = (body: WriteOffInput) => save(null, body);

const book = changesState({
  kind: 'write_off_posting',
  decides: true,
  of: (id: string) => id,
  read: fetchWriteoff,
  reached: (there) => there?.status === 'posted',
  send: (id, signal) => post<WriteOff>(`${one(id)}/post`, undefined, { signal }),
});
export const postWriteoff = async (id: string) => (await book(id)) as WriteOff;

/** Changes a draft and books it. One that an earlier press has booked as it is now, though its answer was lost, is done. */
export async function changeAndPostWriteoff(id: string, body: WriteOffInput): Promise<WriteOff> {
  try {
    await updateWriteoff(id, body);
  } catch (e) {
    const earlier = isRefusal(e) ? (await book.settle(id))?.record : null;
    if (earlier && holds(earlier as WriteOff, body)) return earlier as WriteOff;
    throw e;
  }
  return postWriteoff(id);
}

const cancel = changesState({
  kind: 'write_off_cancel',
  decides: true,
  of: ({ id }: { id: string; reason: string }) => id,
  read: fetchWriteoff,
  reached: (there, { reason }) => there?.status === 'cancelled' && there.cancel_reason === reason,
  send: ({ id, reason }, signal) => post<WriteOff>(`${one(id)}/cancel`, { reason }, { signal }),
});
export const cancelWriteoff = async (id: string, reason: string) => (await cancel({ id, reason })) as WriteOff;

export const deleteWriteoff = changesState({
  kind: 'write_off_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchWriteoff,
  reached: (there) => there === null,
  send: (id, signal) => del<void>(one(id), undefined, { signal }),
});

const filesPath = (id: string) => `${one(id)}/attachments`;
export const { upload: uploadWriteoffFile, remove: deleteWriteoffFile } = keepsFiles({
  kind: 'write_off_file',
  pathOf: filesPath,
  list: async (id, signal) => (await fetchWriteoff(id, signal)).attachments,
});

export const writeoffFilePath = (id: string, fileId: string) => `${filesPath(id)}/${pathId(fileId)}?inline=false`;
export const writeoffsExportPath = (filter: WriteOffFilter) => `${PATH}/export${query(filter)}`;

export const fetchWriteoffReport = (group: WriteOffReportGroup, filter: WriteOffFilter) =>
  api<WriteOffReportRow[]>(`${PATH}/report${query({ group, ...filter })}`);
export const writeoffReportExportPath = (group: WriteOffReportGroup, filter: WriteOffFilter) =>
  `${PATH}/report/export${query({ group, ...filter })}`;

/** Where goods can be written off: warehouses and shops with their places for damaged goods. */
export const fetchWoPlaces = async () =>
  (await fetchPlacesWithDamaged()).filter(({ location_type }) => ['warehouse', 'store'].includes(location_type));

export type WoPerson = { id: string; name: string | null; phone: string | null; active?: boolean };
const short = (rows: WoPerson[]) => rows.map(({ id, name, phone, active }) => ({ id, name, phone, active }));
/** All customers of the company: of each only what the list shows. */
export const fetchWoCustomers = () => fetchAllPages<CustomerRow & WoPerson, WoPerson>('/customers', undefined, short);
