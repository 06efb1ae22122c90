import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { reportPath } from './query';

// How old the open debts are: of customers and to suppliers, or of customers by branch and business.

export const PARTY_BUCKETS = ['current', 'd31_60', 'd61_90', 'd90_plus'] as const;
/** In days. */
export const PARTY_BUCKET_TEXT = { current: '0–30', d31_60: '31–60', d61_90: '61–90', d90_plus: '90+' } as const;
type PartyBuckets = Partial<Record<(typeof PARTY_BUCKETS)[number], Amount>>;
export type PartyAging = {
  as_of: string;
  grand_total: Amount;
  totals: PartyBuckets;
  rows: { party_id: string; party_name: string; party_doc_no: string | null; total: Amount; buckets: PartyBuckets }[];
};
export const fetchPartyAging = (kind: 'ar' | 'ap') => api<PartyAging>(`/analytics/${kind}-aging`);

export const BRANCH_BUCKETS = ['d0_30', 'd31_60', 'd61_90', 'd90'] as const;
const BUCKET_TEXT = { d0_30: '0-30', d31_60: '31-60', d61_90: '61-90', d90: '90+' };
/** The days of a bucket. What is not due yet stands apart, so that the first day late is the first one counted. */
export const bucketText = (bucket: (typeof BRANCH_BUCKETS)[number], method: BranchAgingFilter['method']): string =>
  bucket === 'd0_30' && method === 'due' ? '1-30' : BUCKET_TEXT[bucket];
export const AGING_METHODS = ['due', 'invoice'] as const;
export const AGING_LEVELS = ['branch', 'business'] as const;
type Debt = Record<'debt' | 'advance' | 'balance' | 'not_due' | (typeof BRANCH_BUCKETS)[number], Amount>;
export type BranchAging = {
  totals: Debt;
  rows: (Debt & {
    customer_id: string;
    name: string;
    customer_no: string | null;
    /** Of a branch. */
    business_name?: string | null;
    branch_type?: string | null;
    /** Of a business. */
    branch_count?: number;
    zone: string | null;
  })[];
};
export type BranchAgingFilter = {
  level: (typeof AGING_LEVELS)[number];
  /** Counted from the due date, or from the invoice. */
  method: (typeof AGING_METHODS)[number];
  as_of: string;
  date_from: string;
  date_to: string;
  region: string | null;
  branch_type: string | null;
  business: string | null;
  q: string;
};
const asked = (path: string, f: BranchAgingFilter) =>
  reportPath(path, {
    level: f.level,
    method: f.method,
    as_of: f.as_of,
    date_from: f.date_from,
    date_to: f.date_to,
    region: f.region,
    branch_type: f.branch_type,
    business: f.business,
    q: f.q.trim(),
  });
export const fetchBranchAging = (filter: BranchAgingFilter) => api<BranchAging>(asked('/reports/branch-aging', filter));
export const branchAgingExcel = (filter: BranchAgingFilter) => asked('/reports/branch-aging.xlsx', filter);
