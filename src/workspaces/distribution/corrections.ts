import type { Amount } from '@/core/amount';
import { api, del, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, sameGoods, savesRecord } from '@/core/booked';
import { keepsFiles } from '@/core/documentFiles';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';
import { numberOf, roundMoney } from '@/ui/numbers';

// Documents that correct what stood in a customer's shop, and what he owed, when the company began to keep it here.

export const CORRECTION_STATUSES = ['draft', 'posted', 'reversed'] as const;
export type CorrectionStatus = (typeof CORRECTION_STATUSES)[number];

export type CorrectionRow = {
  id: string;
  doc_no: string;
  status: CorrectionStatus;
  customer_name: string | null;
  doc_date: string;
  reference: string | null;
  reason: string;
  /** By how much the customer's debt changes. */
  receivable_delta: Amount;
  value_at_price: Amount;
};
export type OpeningCorrectionLine = {
  id: string;
  product_id: string;
  product_name: string | null;
  /** Above 0 it is put on the shelf, below 0 taken off. */
  quantity: Amount;
  price: Amount;
  on_shelf_now: Amount;
  line_cost: Amount | null;
};
export type CorrectionAttachment = { id: string; filename: string; size_bytes: number; mime_type: string };
export type OpeningCorrection = CorrectionRow & {
  customer_id: string;
  store_name: string | null;
  note: string | null;
  value_at_cost: Amount;
  shelf_units_now: Amount;
  shelf_value_now: Amount;
  receivable_now: Amount;
  reversed_at: string | null;
  reversal_reason: string | null;
  lines: OpeningCorrectionLine[];
  attachments: CorrectionAttachment[];
};
export type CorrectionInput = {
  customer_ref: string;
  doc_date: string;
  reason: string;
  reference: string | null;
  note: string | null;
  receivable_delta: string;
  /** Without a price the shelf's own counts. */
  lines: { product_id: string; quantity: string; price: string | null }[];
};
export type CorrectionPreview = {
  shelf_units_before: Amount;
  shelf_units_after: Amount;
  shelf_value_before: Amount;
  shelf_value_after: Amount;
  receivable_before: Amount;
  receivable_after: Amount;
  total_before?: Amount | null;
  total_after?: Amount | null;
};

const PATH = '/consignment/opening-corrections';
const one = (id: string) => `${PATH}/${pathId(id)}`;

export type CorrectionFilters = { status?: string; q?: string; date_from?: string; date_to?: string };
export const fetchCorrections = (filters: CorrectionFilters, offset = 0, limit = 50, signal?: AbortSignal) =>
  api<PageResult<CorrectionRow>>(PATH + query({ ...filters, offset, limit }), { signal });
export const fetchCorrection = (id: string, signal?: AbortSignal) => api<OpeningCorrection>(one(id), { signal });

/** Tells what a posting would do, and saves nothing. */
export const previewCorrection = (input: CorrectionInput) =>
  post<{ ok: boolean; items: CorrectionPreview[]; errors: { code: string; message: string }[] }>(
    `${PATH}?dry_run=true&post=true`,
    input,
  );

const goodsOf = (lines: readonly { product_id: string; quantity: Amount }[]) =>
  lines.map(({ product_id, quantity }) => ({ product_id, qty: numberOf(quantity) }));
/** Whether a document says what was sent. */
export const holds = (doc: OpeningCorrection, sent: CorrectionInput) =>
  doc.customer_id === sent.customer_ref &&
  doc.doc_date === sent.doc_date &&
  doc.reason === sent.reason &&
  roundMoney(numberOf(doc.receivable_delta)) === roundMoney(numberOf(sent.receivable_delta)) &&
  sameGoods(goodsOf(doc.lines), goodsOf(sent.lines)) &&
  sent.lines.every(
    ({ product_id, price }) =>
      price === null || numberOf(doc.lines.find((line) => line.product_id === product_id)?.price) === numberOf(price),
  );

/** `customer` is the name: the list shows no more of him. */
type NewCorrection = { input: CorrectionInput; customer: string | null };
type Created = { id: string; status?: CorrectionStatus };
const create = createsRecord({
  kind: 'opening_correction',
  forOne: true,
  of: ({ input, customer }: NewCorrection) => ({ id: input.customer_ref, customer, day: input.doc_date }),
  list: async ({ customer, day }, signal) =>
    (await fetchCorrections({ date_from: day, date_to: day }, 0, 200, signal)).items.filter(
      (row) => row.customer_name === customer,
    ),
  same: async (row, { input }, signal) => holds(await fetchCorrection(row.id, signal), input),
  name: ({ doc_no, customer_name }) => joined(doc_no, customer_name),
  send: async ({ input }, signal, andPost?: boolean): Promise<Created | null> => {
    const { created } = await post<{ created: Created[] }>(`${PATH}?post=${andPost === true}`, input, { signal });
    return created[0] ?? null;
  },
});

export const updateCorrection = (id: string, input: CorrectionInput) => put<void>(one(id), input);
export const postCorrection = changesState({
  kind: 'opening_correction_post',
  decides: true,
  of: (id: string) => id,
  read: fetchCorrection,
  reached: (doc) => doc?.status === 'posted',
  send: (id, signal) => post<unknown>(`${one(id)}/post`, undefined, { signal }),
});

const saveNew = savesRecord(
  ({ andPost, ...sent }: NewCorrection & { andPost: boolean }) => create(sent, andPost) as Promise<Created | null>,
  async (id, { input, andPost }): Promise<Created> => {
    await updateCorrection(id, input);
    if (andPost) await postCorrection(id);
    return { id, status: andPost ? 'posted' : 'draft' };
  },
  (found) => (found as Created).status === 'draft',
);
/**
 * Corrected after a lost answer it stays one document. One found as it was sent may still be a draft, and then tells so.
 */
export const createCorrection = (input: CorrectionInput, andPost: boolean, customer: string | null) =>
  saveNew(null, { input, andPost, customer });

const reverse = changesState({
  kind: 'opening_correction_reverse',
  decides: true,
  of: ({ id }: { id: string; reason: string }) => id,
  read: fetchCorrection,
  reached: (doc, { reason }) => doc?.status === 'reversed' && doc.reversal_reason === reason,
  send: ({ id, reason }, signal) => post<unknown>(`${one(id)}/reverse`, { reason }, { signal }),
});
export const reverseCorrection = (id: string, reason: string) => reverse({ id, reason });
export const deleteCorrection = changesState({
  kind: 'opening_correction_delete',
  decides: false,
  of: (id: string) => id,
  read: fetchCorrection,
  reached: (doc) => doc === null,
  send: (id, signal) => del<void>(one(id), undefined, { signal }),
});

// ---------------------------------------------------------------- photos

const correctionPhotoPath = (id: string) => `${one(id)}/attachments`;
export const correctionPhotoFile = (id: string, fileId: string) => `${correctionPhotoPath(id)}/${pathId(fileId)}/file`;

export const { upload: uploadCorrectionPhoto, remove: deleteCorrectionPhoto } = keepsFiles({
  kind: 'opening_correction_photo',
  pathOf: correctionPhotoPath,
  list: async (id, signal) => (await fetchCorrection(id, signal)).attachments,
});
