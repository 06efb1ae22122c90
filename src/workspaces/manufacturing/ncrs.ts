import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export const NCR_STATUSES = ['open', 'in_progress', 'closed'] as const;
export type NcrStatus = (typeof NCR_STATUSES)[number];
export const NCR_DECISIONS = ['rework', 'scrap', 'grade2', 'return_supplier', 'use_as_is'] as const;

export type NcrInput = {
  title: string;
  product_id: string | null;
  po_id: string | null;
  supplier_id: string | null;
  lot_no: string | null;
  qty_affected: string;
  cause: string | null;
  decision: (typeof NCR_DECISIONS)[number] | null;
  /** What is done so that it doesn't happen again, by whom and until when. */
  capa_action: string | null;
  capa_owner: string | null;
  capa_due: string | null;
  status: NcrStatus;
};
/** Goods that did not pass, and what becomes of them. */
export type Ncr = Omit<NcrInput, 'qty_affected'> & {
  id: string;
  ncr_no: string;
  qty_affected: Amount | null;
  product_name: string | null;
  po_no: string | null;
  created_at: string;
  closed_at: string | null;
  check_id: string | null;
  check_no: string | null;
};

const PATH = '/manufacturing/quality/ncrs';
export const fetchNcrs = (status?: string, signal?: AbortSignal) => api<Ncr[]>(PATH + query({ status }), { signal });
export const fetchNcr = (id: string) => api<Ncr>(`${PATH}/${pathId(id)}`);

const createNcr = createsRecord({
  kind: 'ncr',
  of: (_: NcrInput) => 'all',
  list: (_, signal) => fetchNcrs(undefined, signal),
  same: (there, sent) => sameFields(there, sent),
  name: ({ ncr_no, title }) => `${ncr_no} · ${title}`,
  send: (body, signal) => post<Ncr>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveNcr = savesRecord(createNcr, (id, body) => put<Ncr>(`${PATH}/${pathId(id)}`, body));
