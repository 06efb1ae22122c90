import type { Amount } from '@/core/amount';
import { api, type PageResult, patch, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import { type DocRow, keepsDrafts } from './drafts';
import type { DocFilter } from './expenses';

export const INVOICE_STATUSES = ['draft', 'posted', 'reversed', 'cancelled'] as const;
export type InvoiceStatus = (typeof INVOICE_STATUSES)[number];

export type InvoiceLineInput = {
  po_line_id: string | null;
  product_id: string | null;
  account_id: null;
  description: string | null;
  /** Decimal texts. */
  qty: string;
  unit_price: string;
  vat_rate: string;
  campaign_id: string | null;
  crm_ad_id: string | null;
  cost_center_id: null;
};
export type InvoiceInput = {
  supplier_id: string;
  contract_id: string | null;
  po_id: string | null;
  category_id: string | null;
  /** Null: the category's account. */
  account_id: string | null;
  invoice_no: string | null;
  invoice_date: string;
  eqaime_serial: string | null;
  due_date: string | null;
  memo: string | null;
  lines: InvoiceLineInput[];
  /** "post" saves and posts at once. */
  action: 'draft' | 'post';
};

export type InvoiceRow = DocRow & {
  status: InvoiceStatus;
  invoice_date: string;
  supplier_name: string | null;
  /** The supplier's own number. */
  invoice_no: string | null;
  po_doc_no: string | null;
};
export type SupplierInvoiceLine = Omit<
  InvoiceLineInput,
  'account_id' | 'cost_center_id' | 'qty' | 'unit_price' | 'vat_rate'
> & {
  id: string;
  qty: Amount;
  unit_price: Amount;
  vat_rate: Amount;
  campaign_doc_no: string | null;
  campaign_name: string | null;
};
export type SupplierInvoice = Omit<InvoiceInput, 'action' | 'lines'> &
  Omit<InvoiceRow, 'total'> & {
    category_name: string | null;
    payable_doc_no: string | null;
    /** So far. */
    paid: Amount | null;
    reverse_reason: string | null;
    lines: SupplierInvoiceLine[];
  };

/** What of a purchase order is still to be invoiced. */
export type InvoiceFromPo = {
  po_id: string;
  po_doc_no: string | null;
  supplier_id: string;
  supplier_name: string | null;
  lines: InvoiceFromPoLine[];
};
export type InvoiceFromPoLine = {
  po_line_id: string;
  product_id: string | null;
  product_name: string | null;
  description: string | null;
  /** "goods", or a service. */
  kind: string;
  left: Amount;
  /** Of goods: received and not invoiced. */
  left_qty: Amount | null;
  unit_price: Amount;
  vat_rate: Amount;
  campaign_id: string | null;
  /** A service that nobody has confirmed on the order yet. */
  needs_confirmation: boolean;
};

/** What a line costs: its net amount is rounded first, its VAT reckoned from that. */
export function lineAmounts({ qty, unit_price, vat_rate }: { qty: Amount; unit_price: Amount; vat_rate: Amount }) {
  const net = roundMoney(numberOf(qty) * numberOf(unit_price));
  return { net, vat: roundMoney((net * numberOf(vat_rate)) / 100) };
}

const PATH = '/finance/supplier-invoices';
const documents = keepsDrafts<SupplierInvoice, InvoiceInput>({
  kind: 'supplier_invoice',
  path: PATH,
  totalOf: ({ lines }) => sumMoney(lines.map(lineAmounts).flatMap(({ net, vat }) => [net, vat])),
});
const { one } = documents;

export const fetchSupplierInvoices = ({ q = '', status }: DocFilter<InvoiceStatus> = {}, offset = 0, limit = 30) =>
  api<PageResult<InvoiceRow>>(PATH + query({ q: q.trim(), status, offset, limit }));
export const fetchSupplierInvoice = documents.fetchOne;
export const fetchInvoiceFromPo = (order: string) => api<InvoiceFromPo>(`${PATH}/from-po/${pathId(order)}`);
/** Without an id a new one, of which only the row may be known. */
export const saveSupplierInvoice = documents.save as {
  (id: string, body: InvoiceInput): Promise<SupplierInvoice>;
  (id: null, body: InvoiceInput): Promise<Omit<DocRow, 'total'>>;
};

type Ended = { id: string; action: 'cancel' | 'reverse'; reason?: string };
const end = changesState({
  kind: 'supplier_invoice_end',
  decides: true,
  of: ({ id }: Ended) => id,
  read: fetchSupplierInvoice,
  reached: (there, { action, reason }) =>
    action === 'cancel'
      ? there?.status === 'cancelled'
      : there?.status === 'reversed' && there.reverse_reason === reason,
  send: ({ id, action, reason }, signal) =>
    post<SupplierInvoice>(`${one(id)}/${action}`, action === 'reverse' ? { reason } : undefined, { signal }),
});
/** A draft. */
export const cancelSupplierInvoice = async (id: string) => (await end({ id, action: 'cancel' })) as SupplierInvoice;
/** A posted one that is not paid. */
export const reverseSupplierInvoice = async (id: string, reason: string) =>
  (await end({ id, action: 'reverse', reason })) as SupplierInvoice;

/** Sent again it says the same. */
export const setInvoiceLineCampaign = (id: string, line: string, campaign_id: string | null) =>
  patch<SupplierInvoice>(`${one(id)}/lines/${pathId(line)}/campaign`, { campaign_id });
