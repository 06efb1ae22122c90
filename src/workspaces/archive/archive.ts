import type { Amount } from '@/core/amount';
import { api, del, type PageResult } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';

// The documents that the company brought over from the systems it used before. The phone only reads them.

export const DOC_TYPES = [
  'sale',
  'sale_return',
  'sales_order',
  'payment_in',
  'payment_out',
  'purchase',
  'purchase_return',
  'stock_receipt',
  'stock_writeoff',
  'stock_transfer',
  'consignment_placement',
  'consignment_return',
  'consignment_settlement',
] as const;

type Icon = { icon: IconName; tone: Tone };

export const ARCHIVE_ICON: Record<(typeof DOC_TYPES)[number], Icon> = {
  sale: { icon: 'receipt-text-outline', tone: 'green' },
  sale_return: { icon: 'undo-variant', tone: 'orange' },
  sales_order: { icon: 'cart-outline', tone: 'purple' },
  payment_in: { icon: 'cash-plus', tone: 'teal' },
  payment_out: { icon: 'cash-minus', tone: 'red' },
  purchase: { icon: 'truck-outline', tone: 'pink' },
  purchase_return: { icon: 'undo-variant', tone: 'orange' },
  stock_receipt: { icon: 'package-down', tone: 'blue' },
  stock_writeoff: { icon: 'delete-outline', tone: 'red' },
  stock_transfer: { icon: 'swap-horizontal', tone: 'blue' },
  consignment_placement: { icon: 'package-variant', tone: 'blue' },
  consignment_return: { icon: 'undo-variant', tone: 'orange' },
  consignment_settlement: { icon: 'receipt-text-outline', tone: 'green' },
};

/** The server may know further types. */
export const archiveIcon = (type: string): Icon =>
  Object.hasOwn(ARCHIVE_ICON, type)
    ? ARCHIVE_ICON[type as keyof typeof ARCHIVE_ICON]
    : { icon: 'archive-outline', tone: 'grey' };

/** What the filters on a customer's screens stand for. */
export const ARCHIVE_FILTERS = {
  sale: ['sale', 'consignment_settlement'],
  order: ['sales_order'],
  payment: ['payment_in', 'payment_out'],
  deposit: ['consignment_placement'],
  return: ['sale_return', 'consignment_return', 'purchase_return'],
} as const satisfies Record<string, (typeof DOC_TYPES)[number][]>;

export type ArchiveLine = {
  id: string;
  product_id: string | null;
  name?: string | null;
  sku?: string | null;
  barcode?: string | null;
  quantity: Amount | null;
  uom?: string | null;
  price?: Amount | null;
  discount?: Amount | null;
  cost_price?: Amount | null;
  line_total?: Amount | null;
};

export type ArchiveVersion = {
  version_no: number;
  changed_at: string;
  changed_by_name?: string | null;
  changed_fields: string[];
  old_total?: Amount | null;
  new_total?: Amount | null;
  old_status?: string | null;
  new_status?: string | null;
  old_lines?: { name?: string | null; quantity: Amount | null; price?: Amount | null }[] | null;
};

/** A row of a list of archived documents. */
export type ArchiveDocument = {
  id: string;
  doc_type: string;
  doc_no?: string | null;
  doc_date: string;
  status: string;
  counterparty_name?: string | null;
  location_name?: string | null;
  total: Amount | null;
};

export type FullDocument = ArchiveDocument & {
  customer_id?: string | null;
  supplier_id?: string | null;
  counterparty_phone?: string | null;
  to_location_name?: string | null;
  user_name?: string | null;
  payment_method?: string | null;
  cash_account?: string | null;
  expense_category?: string | null;
  currency?: string | null;
  source?: string | null;
  external_ref?: string | null;
  note?: string | null;
  /** Null: the document carries no such mark. */
  is_paid?: boolean | null;
  paid?: Amount | null;
  debt?: Amount | null;
  discount?: Amount | null;
  vat_total?: Amount | null;
  cost_total?: Amount | null;
  profit?: Amount | null;
  lines: ArchiveLine[];
  links?: { direction: string; doc_type: string; doc_no?: string | null }[];
  linked: ArchiveDocument[];
  /** A linked document that the archive does not hold. */
  linked_ref?: string | null;
  versions?: ArchiveVersion[];
  extra?: Record<string, unknown> | null;
};

export type ArchiveFilter = {
  q?: string;
  doc_type?: string;
  date_from?: string;
  date_to?: string;
  status?: string;
  customer_id?: string;
  supplier_id?: string;
  product_id?: string;
  batch_id?: string;
};

export type ArchiveTypeTotal = {
  doc_type: string;
  documents?: number;
  lines?: number;
  quantity?: Amount | null;
  total: Amount | null;
  first_date?: string | null;
  last_date?: string | null;
};

export type ProductArchiveLine = {
  document_id: string;
  doc_type: string;
  doc_no?: string | null;
  doc_date: string;
  counterparty_name?: string | null;
  status: string;
  quantity: Amount | null;
  price: Amount | null;
  line_total: Amount | null;
};

type TimelineRow = {
  ts: string;
  /** "live", "archive", "opening" or "unexplained". */
  source: string;
  balance?: Amount | null;
  archive_document_id?: string | null;
};

/** One movement of the goods that stand with a customer. */
export type DepositMovement = TimelineRow & {
  product_id: string;
  product_name?: string | null;
  kind: string;
  doc_no?: string | null;
  delta: Amount | null;
  in_balance?: boolean;
  archive_sum?: Amount | null;
};

/** One movement of a product, wherever it was. */
export type ProductMovement = TimelineRow & {
  id: string;
  reason: string;
  ref_doc_no?: string | null;
  direction: string;
  qty: Amount | null;
  unit_price?: Amount | null;
  location_id?: string | null;
  location_name?: string | null;
  is_deposit?: boolean;
  customer_id?: string | null;
  counterparty?: string | null;
  from_name?: string | null;
  to_name?: string | null;
};

export type ArchiveBatch = {
  id: string;
  source?: string | null;
  created_at: string;
  documents: number;
  counts?: { inserted?: number; updated?: number } | null;
  status: string;
};

export type ImportIssue = {
  row?: number | null;
  line?: number | null;
  external_ref?: string | null;
  field?: string | null;
  message: string;
};

export type ArchiveImportResult = {
  dry_run: boolean;
  documents: number;
  lines: number;
  inserted: number;
  updated: number;
  unchanged?: number | null;
  warning_count: number;
  warning_counts?: Record<string, number>;
  warnings?: ImportIssue[];
  by_type: Record<
    string,
    {
      documents: number;
      draft: number;
      lines: number;
      date_from: string;
      date_to: string;
      total: Amount | null;
      paid: Amount | null;
      debt: Amount | null;
    }
  >;
  changes?: {
    external_ref: string;
    doc_type: string;
    doc_no?: string | null;
    old_total?: Amount | null;
    new_total?: Amount | null;
    old_status?: string | null;
    new_status?: string | null;
    fields: string[];
  }[];
  batch_id?: string | null;
};

export const GROUPINGS = ['period', 'product', 'customer'] as const;
export type Grouping = (typeof GROUPINGS)[number];

export type ArchiveReport = {
  total: Amount | null;
  items: {
    total: Amount | null;
    period?: string | null;
    id?: string | null;
    label?: string | null;
    code?: string | null;
    quantity?: Amount | null;
    sales?: Amount | null;
    returns?: Amount | null;
    debt?: Amount | null;
  }[];
};

// ---------------------------------------------------------------- documents

type Paging = { offset?: number; limit?: number };
type Some = Paging & { types?: readonly string[] };
export type Page<T> = PageResult<T> & { total: number };

export const fetchArchive = (q: string, { types, offset = 0, limit = 30 }: Some = {}) =>
  api<Page<ArchiveDocument>>(`/archive/documents${query({ q: q.trim(), doc_type: types, offset, limit })}`);

export const fetchCustomerArchive = (id: string, { types, offset = 0, limit = 30 }: Some = {}) =>
  api<Page<ArchiveDocument>>(`/customers/${pathId(id)}/archive${query({ doc_type: types, offset, limit })}`);

export const fetchArchiveDoc = (id: string) => api<FullDocument>(`/archive/documents/${pathId(id)}`);

const inOrder = (f: ArchiveFilter) => ({
  q: f.q,
  doc_type: f.doc_type,
  date_from: f.date_from,
  date_to: f.date_to,
  status: f.status,
  customer_id: f.customer_id,
  supplier_id: f.supplier_id,
  product_id: f.product_id,
  batch_id: f.batch_id,
});

export const fetchArchiveFiltered = (filter: ArchiveFilter, { offset = 0, limit = 30 }: Paging = {}) =>
  api<Page<ArchiveDocument>>(`/archive/documents${query({ ...inOrder(filter), offset, limit })}`);

/** The totals follow the filter, not the search. */
export const fetchArchiveSummary = (filter: ArchiveFilter) =>
  api<{ by_type: ArchiveTypeTotal[] }>(`/archive/summary${query({ ...inOrder(filter), q: null })}`);

export const archiveExportPath = (filter: ArchiveFilter) => `/archive/documents/export.xlsx${query(inOrder(filter))}`;

const DAY = 86_400_000;

export function fetchArchiveReport(group_by: Grouping, date_from: string, date_to: string) {
  const days = (Date.parse(date_to) - Date.parse(date_from)) / DAY; // NaN with an open end
  const period = days <= 62 ? 'day' : 'month';
  return api<ArchiveReport>(`/archive/report${query({ group_by, period, date_from, date_to })}`);
}

export const fetchSupplierArchive = (id: string, doc_type: string | null, { offset = 0, limit = 50 }: Paging = {}) =>
  api<Page<ArchiveDocument> & { totals: ArchiveTypeTotal[] }>(
    `/suppliers/${pathId(id)}/archive${query({ doc_type, offset, limit })}`,
  );

export const fetchProductArchive = (id: string, { offset = 0, limit = 50 }: Paging = {}) =>
  api<Page<ProductArchiveLine> & { totals: ArchiveTypeTotal[] }>(
    `/products/${pathId(id)}/archive${query({ offset, limit })}`,
  );

// ---------------------------------------------------------------- movements

/** `place` is empty for all of them, "loc:" with the id of a location or "cust:" with that of a customer. */
export function fetchProductTimeline(id: string, includeArchive: boolean, place = '', { offset, limit }: Paging = {}) {
  const placeId = (kind: string) => (place.startsWith(kind) ? place.slice(kind.length) : null);
  const asked = {
    include_archive: includeArchive,
    location_id: placeId('loc:'),
    customer_id: placeId('cust:'),
    offset,
    limit,
  };
  return api<Page<ProductMovement>>(`/inventory/products/${pathId(id)}/movements${query(asked)}`);
}

export const fetchDepositTimeline = (customerId: string, include_archive: boolean) =>
  api<{ items: DepositMovement[] }>(
    `/customers/${pathId(customerId)}/consignment/movements${query({ include_archive })}`,
  );

// ---------------------------------------------------------------- import

export const importPath = (dry_run: boolean, source: string) =>
  `/archive/documents/import${query({ dry_run, source: source.trim() })}`;

export const fetchArchiveBatches = (signal?: AbortSignal) => api<ArchiveBatch[]>('/archive/batches', { signal });

const rollBack = changesState({
  kind: 'archive_rollback',
  decides: true,
  of: ({ id }: { id: string; path: string }) => id,
  read: async (id, signal) => (await fetchArchiveBatches(signal)).find((batch) => batch.id === id) ?? null,
  reached: (batch) => batch?.status !== 'done',
  send: ({ path }, signal) => del<{ deleted: number }>(path, undefined, { signal }),
  limit: 120_000, // one import may have brought thousands of documents
  goesOn: () => true,
});
/** How many documents it has deleted is not known after a lost answer. */
export async function deleteArchiveBatch(id: string): Promise<{ deleted?: number }> {
  // The batch is written out, for a query would leave an empty one out and so name all documents.
  const answer = await rollBack({ id, path: `/archive/documents?batch_id=${pathId(id)}&confirm=true` });
  return answer && 'deleted' in answer ? answer : {};
}
