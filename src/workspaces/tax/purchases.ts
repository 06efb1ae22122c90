import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { pathId } from '@/core/paths';

/** A purchase with the supplier's e-invoice. */
export type PurchaseEqaime = {
  id: string;
  doc_no: string | null;
  supplier: { name: string; voen: string | null };
  received_at: string | null;
  total: Amount;
  vat_total: Amount;
  eqaime_no: string | null;
  eqaime_date: string | null;
  lines: {
    id: string;
    product: string;
    line_total: Amount;
    vat_rate: Amount | null;
    vat_amount: Amount;
    effective_vat_type: string | null;
  }[];
};
const one = (id: string) => `/tax/purchases/${pathId(id)}`;
export const fetchPurchaseEqaime = (id: string) => api<PurchaseEqaime>(one(id));
export const savePurchaseEqaime = (id: string, body: Pick<PurchaseEqaime, 'eqaime_no' | 'eqaime_date'>) =>
  put<void>(`${one(id)}/eqaime`, body);

/** Where a purchase leads back to. Its link can name anything, so only tax screens count. */
export const backOf = (back = ''): string =>
  /^\/manage\/finance\/tax\/[\w/-]+(\?|$)/.test(back) ? back : '/manage/finance/tax/eqaime';
