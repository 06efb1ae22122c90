import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { today } from '@/ui/days';
import type { Tone } from '@/ui/theme';

// E-invoices between the company and the state's tax portal: those for its own sales, and those it has received.

/** One that the company sends. */
export type EDocument = {
  id: string;
  /** "correction", or an ordinary one. */
  kind: string;
  status: string;
  source_doc_no: string | null;
  doc_date: string;
  amount: Amount;
  party_name: string | null;
  voen: string | null;
  portal_serial: string | null;
  rejection_reason: string | null;
  /** How often it was sent again. */
  resubmissions: number;
  /** What it lacks. */
  issues: { code: string; message: string }[];
};
export const E_DOC_TONE: Record<string, Tone> = {
  pending: 'grey',
  exported: 'orange',
  submitted: 'blue',
  accepted: 'green',
  rejected: 'red',
  cancelled: 'red',
  not_required: 'grey',
};
export type EDocOutbox = { counts: Partial<Record<string, number>>; items: EDocument[] };

const PATH = '/finance/edocuments';
/** `period`: a month. */
export const fetchEDocOutbox = (period: string, signal?: AbortSignal) =>
  api<EDocOutbox>(`${PATH}/outbox${query({ period })}`, { signal });

/** What is done with a document of the `period`'s outbox, with what has to be told. */
export type EDocStep = { id: string; period: string } & (
  | { action: 'export' | 'submit' | 'require' }
  | { action: 'accept'; serial: string }
  | { action: 'reject'; reason: string }
);
const LEADS_TO = {
  export: 'exported',
  submit: 'submitted',
  require: 'pending',
  accept: 'accepted',
  reject: 'rejected',
} as const;
export const eDocAction = changesState({
  kind: 'e_document',
  decides: true,
  of: ({ id, period }: EDocStep) => ({ id, period }),
  read: async ({ id, period }, signal) =>
    (await fetchEDocOutbox(period, signal)).items.find((document) => document.id === id) ?? null,
  reached: (there, step) => {
    if (there?.status !== LEADS_TO[step.action]) return false;
    if (step.action === 'accept') return there.portal_serial === step.serial;
    return step.action !== 'reject' || there.rejection_reason === step.reason;
  },
  send: ({ id, period: _, action, ...told }, signal) => post<void>(`${PATH}/${pathId(id)}/${action}`, told, { signal }),
});
/** Makes a correction of an accepted one. */
export const correctEDoc = createsRecord({
  kind: 'e_document_correction',
  of: ({ id, doc_date, source_doc_no }: EDocument) => ({ id, period: doc_date.slice(0, 7), source_doc_no }),
  // It may stand in the month of the first one, or in this one.
  list: async ({ period, source_doc_no }, signal) => {
    const months = [...new Set([period, today().slice(0, 7)])];
    const boxes = await Promise.all(months.map((month) => fetchEDocOutbox(month, signal)));
    return boxes
      .flatMap(({ items }) => items)
      .filter((one) => one.kind === 'correction' && one.source_doc_no === source_doc_no);
  },
  same: () => true,
  send: ({ id }, signal) => post<unknown>(`${PATH}/${pathId(id)}/correction`, {}, { signal }),
});

export const eDocFilePath = (id: string) => `${PATH}/${pathId(id)}/file`;
/** All of a month that are ready to be sent. */
export const eDocPackagePath = (period: string) => `${PATH}/package.zip${query({ period })}`;

// ---------------------------------------------------------------- those received

/** An e-invoice from the portal's file beside the purchase that it belongs to. */
export type EqaimeMatchRow = {
  /** Null where the file has none. */
  id: string | null;
  po_id: string | null;
  po_no?: string | null;
  eqaime_no: string | null;
  issue_date: string | null;
  supplier_name: string | null;
  voen: string | null;
  /** In the file. */
  net_amount: Amount | null;
  vat_amount?: Amount | null;
  /** In the company's books. */
  tarquen_net: Amount | null;
  /** "matched", "different", "only_etaxes" (in the file alone) or "only_tarquen" (in the books alone). */
  result: string;
  difference: Amount | null;
  /** The expense made from it. */
  expense_id?: string | null;
};
export type EDocInbox = {
  /** How many the file had. */
  uploaded: number;
  counts: Partial<Record<string, number>>;
  /** Per cent. */
  auto_match_rate: Amount | null;
  rows: EqaimeMatchRow[];
};
export const fetchEDocInbox = (period: string, signal?: AbortSignal) =>
  api<EDocInbox>(`${PATH}/inbox/${pathId(period)}`, { signal });

type Row = { id: string; period: string };
const rowIn = (rows: readonly EqaimeMatchRow[], id: string) => rows.find((row) => row.id === id) ?? null;
/** Whether neither a purchase nor an expense is made of a row yet; the server refuses only a second one of the same kind. */
export const isUnbooked = ({ rows }: { rows: readonly EqaimeMatchRow[] }, id: string | null) =>
  rows.some((row) => row.id === id && !row.po_id && !row.expense_id);
/** Makes an expense of a row; `supplier_found` is false where its supplier has to be chosen. */
export const inboxRowToExpense = changesState({
  kind: 'e_invoice_expense',
  decides: true,
  of: ({ id, period }: Row) => ({ id, period }),
  read: async ({ id, period }, signal): Promise<{ expense_id?: string | null; supplier_found?: boolean } | null> =>
    rowIn((await fetchEDocInbox(period, signal)).rows, id),
  reached: (row) => Boolean(row?.expense_id),
  send: ({ id }, signal) =>
    post<{ expense_id: string; supplier_found?: boolean }>(`${PATH}/inbox/rows/${pathId(id)}/expense`, undefined, {
      signal,
    }),
});

// ---------------------------------------------------------------- matched with purchases

export type EqaimeRecon = {
  uploaded: number;
  counts?: Partial<Record<string, number>>;
  rows: EqaimeMatchRow[];
};
/** `period`: a month. */
export const eqaimePath = (period: string) => `/tax/eqaime${query({ period })}`;
export const fetchEqaimeRecon = (period: string, signal?: AbortSignal) =>
  api<EqaimeRecon>(eqaimePath(period), { signal });
/** For the portal's file with the month's e-invoices. */
export const eqaimeUploadPath = (period: string) => `/tax/eqaime/upload${query({ period })}`;
/** Makes a purchase order of a row that has none. */
export const eqaimeCreatePurchase = changesState({
  kind: 'e_invoice_purchase',
  decides: true,
  of: ({ id, period }: Row) => ({ id, period }),
  read: async ({ id, period }, signal): Promise<{ po_id: string | null } | null> =>
    rowIn((await fetchEqaimeRecon(period, signal)).rows, id),
  reached: (row) => Boolean(row?.po_id),
  send: ({ id }, signal) =>
    post<{ po_id: string }>(`/tax/eqaime/rows/${pathId(id)}/create-purchase`, undefined, { signal }),
});
