import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

export type AgingRow = {
  party_id: string;
  party_name: string | null;
  /** Only when grouped by contract. */
  contract_id?: string | null;
  contract_number?: string | null;
  total: Amount;
  /** In the order of the report's labels. */
  buckets: Amount[];
  credit_limit: Amount | null;
  over_limit: boolean;
};
export type AgingReport = {
  as_of: string;
  total: Amount;
  /** "current" for what is not due yet, then ranges of days; the last is the oldest. */
  bucket_labels: string[];
  totals: Amount[];
  rows: AgingRow[];
};
export type AgingFilter = {
  /** What customers owe, or what is owed to suppliers. */
  kind: 'ar' | 'ap';
  as_of: string;
  /** Where the ranges end: "30,60,90". */
  buckets: string;
  group: 'party' | 'contract';
};

const asked = ({ kind, as_of, buckets, group }: AgingFilter) => query({ kind, as_of, buckets, group });
export const fetchAging = (filter: AgingFilter) => api<AgingReport>(`/finance/aging${asked(filter)}`);
export const agingExportPath = (filter: AgingFilter) => `/finance/aging.xlsx${asked(filter)}`;
