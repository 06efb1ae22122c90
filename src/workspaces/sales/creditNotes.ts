import type { Amount } from '@/core/amount';
import { api, type PageResult } from '@/core/api';
import { query } from '@/core/paths';

export type CreditNote = {
  id: string;
  doc_no?: string | null;
  created_at: string;
  amount: Amount;
  customer_id?: string | null;
  customer_name?: string | null;
  customer_phone?: string | null;
  /** What it came from: "sale_return", "work_order" and others. */
  ref_type?: string | null;
  /** The debt that it has paid. */
  applied_to_receivable_id?: string | null;
};
export type CreditNoteFilter = { q?: string; date_from?: string; date_to?: string; customer_id?: string };

export const listCreditNotes = (filter: CreditNoteFilter, offset: number, limit = 50, signal?: AbortSignal) => {
  const { q, date_from, date_to, customer_id } = filter;
  const values = { limit, offset, q: q?.trim(), date_from, date_to, customer_id };
  return api<PageResult<CreditNote>>(`/credit-notes${query(values)}`, { signal });
};

/** The note of the list that is being opened: its card has no other way to it when it has no number. */
let opened: CreditNote | null = null;
export const openCreditNote = (note: CreditNote) => {
  opened = note;
};
export const openedCreditNote = (id: string): CreditNote | null => (opened?.id === id ? opened : null);

/** The server has no answer for a single one: it is found by its number. */
export const findCreditNote = async (id: string, docNo: string): Promise<CreditNote | null> =>
  docNo ? ((await listCreditNotes({ q: docNo }, 0, 20)).items.find((note) => note.id === id) ?? null) : null;
