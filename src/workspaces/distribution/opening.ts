import type { Amount } from '@/core/amount';
import { api, del } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { type PickedFile, pickFile, sendFile, XLSX } from '@/core/files';
import { pathId, query } from '@/core/paths';
import { anyError, detailOf } from '@/ui/errors';
import { numberOf } from '@/ui/numbers';

// What stood in the customers' shops when the company began to keep it here, brought in from a file.

export type OpeningImportIssue = {
  row: number | null;
  line?: number | null;
  external_ref?: string | null;
  field?: string | null;
  message: string;
};
/** What the customer owed, the part of it that the opening goods stand for, and what is left. */
export type OpeningDebt = {
  open_receivable: Amount;
  receivable_offset: Amount;
  remaining_receivable: Amount;
  value_at_cost: Amount;
  value_at_price: Amount;
};
export type OpeningClient = OpeningDebt & {
  customer_id: string;
  customer_name: string | null;
  stores: { name: string; new: boolean }[];
  skipped: number;
  lines: number;
  units: Amount;
};
export type OpeningTotals = OpeningDebt & {
  clients: number;
  placements: number;
  skipped: number;
  lines: number;
  units: Amount;
  new_stores: number;
};
export type OpeningImportResult = {
  dry_run: boolean;
  ok: boolean;
  error_count: number;
  batch_no: string | null;
  as_of: string;
  totals: OpeningTotals;
  errors: OpeningImportIssue[];
  clients: OpeningClient[];
};
export type OpeningBatch = {
  id: string;
  batch_no: string | null;
  /** "posted" while it is in force. */
  status: string;
  created_at: string;
  as_of: string;
  rolled_back_at: string | null;
  totals: { clients?: number; units?: Amount; value_at_cost?: Amount; receivable_offset?: Amount };
};

export const OPENING_TEMPLATE = '/consignment/opening/template.xlsx';
export const openingImportPath = (dryRun: boolean, asOf?: string) =>
  `/consignment/opening/import${query({ dry_run: dryRun, as_of: asOf })}`;
export const fetchOpeningBatches = (signal?: AbortSignal) =>
  api<OpeningBatch[]>('/consignment/opening/batches', { signal });

export const chooseOpeningFile = () => pickFile([XLSX, 'application/json']);

/** Tells what an import would do, and saves nothing. */
export const checkOpening = (file: PickedFile, asOf: string) =>
  sendFile<OpeningImportResult>(openingImportPath(true, asOf), file);

type Import = { file: PickedFile; asOf: string; clients: number; units: number };
/** `checked` is the dry run of the same file for the same day. After a lost answer the new batch comes in its place. */
const book = createsRecord({
  kind: 'consignment_opening',
  of: (_: Import) => 'company',
  list: (_, signal) => fetchOpeningBatches(signal),
  same: ({ totals }, { clients, units }) => numberOf(totals.clients) === clients && numberOf(totals.units) === units,
  name: ({ id, batch_no }) => batchTitle({ id, batch_no }),
  send: ({ file, asOf }) => sendFile<OpeningImportResult>(openingImportPath(false, asOf), file),
  limit: 120_000,
  goesOn: () => true,
});
export const importOpening = (file: PickedFile, asOf: string, { totals }: OpeningImportResult) =>
  book({ file, asOf, clients: numberOf(totals.clients), units: numberOf(totals.units) });
/** An import whose answer was lost, once its batch is there. */
export const settleOpening = () => book.settle('company');

export const rollbackOpening = changesState({
  kind: 'consignment_opening_rollback',
  decides: false,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchOpeningBatches(signal)).find((batch) => batch.id === id) ?? null,
  reached: (batch) => batch?.status !== 'posted',
  // Written out: a query would leave an empty id out.
  send: (id, signal) => del<void>(`/consignment/opening?batch_id=${pathId(id)}`, undefined, { signal }),
});

export const batchTitle = ({ id, batch_no }: Pick<OpeningBatch, 'id' | 'batch_no'>) => batch_no || id.slice(0, 8);

export type OpeningRefusal = { message: string; issues: OpeningImportIssue[] };
/** Why a file was refused, with what is wrong in it. */
export function refusalOf(e: unknown): OpeningRefusal {
  const { message, errors } = detailOf(e);
  return {
    message: (typeof message === 'string' && message) || anyError(e, 'save'),
    issues: Array.isArray(errors) ? errors : [],
  };
}
