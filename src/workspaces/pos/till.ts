import type { Amount } from '@/core/amount';
import { api, type PageResult, post } from '@/core/api';
import { pathId, query } from '@/core/paths';
import { timeLimit } from '@/core/timeLimit';
import type { CustomerRow } from '@/workspaces/customers/records';

type Num = number | string | null;

/** What the till reads of the company's settings. A flag counts only when it is true. */
export type PosSettings = {
  pos_discount_max_pct_cashier?: Num;
  pos_discount_max_pct_manager?: Num;
  birthday_discount_pct?: Num;
  loyalty_points_per_azn?: Num;
  loyalty_points_redeem_rate?: Num;
  allow_negative_stock?: boolean;
  pos_cashier_can_return?: boolean;
  pos_return_passcode_set?: boolean;
};

/** A promotion that runs now, as the server says. */
export type Promotion = {
  id: string;
  name: string;
  promo_type: 'product' | 'category' | 'bogo' | 'spend_free' | 'coupon';
  product_id?: string | null;
  product_ids?: string[] | null;
  category_id?: string | null;
  discount_pct?: Num;
  bogo_buy_qty?: number | null;
  bogo_get_qty?: number | null;
  spend_threshold?: Num;
  code?: string | null;
};

export type GiftReason = { id: string; name: string; name_ru?: string | null; name_en?: string | null };

export type SaleLineRecord = {
  id: string;
  product_id: string;
  product_name: string;
  qty: Amount;
  unit_price: Amount;
  line_discount: Amount;
  line_total: Amount;
  is_gift: boolean;
};
/** A till sale as the server gives it back. */
export type Sale = {
  id: string;
  doc_no: string | null;
  status: string;
  server_ts: string;
  customer_name: string | null;
  grand_total: Amount;
  lines: SaleLineRecord[];
  tenders: { type: string; amount: Amount }[];
};

export const REFUND_METHODS = ['cash', 'card', 'credit', 'store_credit'] as const;
export type RefundMethod = (typeof REFUND_METHODS)[number];
export const RETURN_REASONS = ['customer_return', 'damaged', 'waste', 'expired', 'other'] as const;
export type ReturnReason = (typeof RETURN_REASONS)[number];

const LONGEST = 30_000;
export const consent = (approval?: string | null) => (approval ? { 'X-Manager-Approval': approval } : undefined);
/** Books what moves money, with a manager's consent if there is one. A cashier waits for it, so the wait has an end. */
export const book = <T>(path: string, body: object, approval?: string | null) => {
  return timeLimit(LONGEST, (signal) => post<T>(path, body, { headers: consent(approval), signal }));
};

export const fetchPosSettings = (signal?: AbortSignal) => api<PosSettings>('/settings', { signal });
export const fetchActivePromotions = (signal?: AbortSignal) => api<Promotion[]>('/promotions/active', { signal });
export const fetchGiftReasons = (signal?: AbortSignal) => api<GiftReason[]>('/gifts/reasons?active=true', { signal });

export const searchPosCustomers = async (text: string) =>
  (await api<PageResult<CustomerRow>>(`/customers${query({ limit: 30, q: text.trim() })}`)).items;

// ---------------------------------------------------------------- sales

export const postSale = (payload: object, signal?: AbortSignal) => post<Sale>('/sales', payload, { signal });
export const saleReceiptPath = (id: string) => `/sales/${pathId(id)}/pdf`;
const sales = async (of: Record<string, string | number | undefined>) =>
  (await api<PageResult<Sale>>(`/sales${query(of)}`)).items;
export const findSaleByReceipt = async (text: string) =>
  (await sales({ q: text.trim(), limit: 1, include_archive: 'false' }))[0] ?? null;
export const recentSalesToday = (cashierId?: string) =>
  sales({ date_preset: 'today', status: 'completed', limit: 10, include_archive: 'false', cashier_id: cashierId });

// ---------------------------------------------------------------- returns

/** A return that has been made of a sale. */
export type SaleReturn = {
  id: string;
  doc_no?: string | null;
  refund_amount?: Amount;
  lines: { sale_line_id: string; qty: Amount }[];
};
export const fetchReturnableSale = (saleId: string, signal?: AbortSignal) =>
  api<Sale>(`/sales/${pathId(saleId)}`, { signal });
export const fetchSaleReturns = (saleId: string, signal?: AbortSignal) =>
  api<SaleReturn[]>(`/sales/${pathId(saleId)}/returns`, { signal });
export const createSaleReturn = (saleId: string, input: object, approval?: string | null, signal?: AbortSignal) =>
  post<SaleReturn>(`/sales/${pathId(saleId)}/return`, input, { headers: consent(approval), signal });

// ---------------------------------------------------------------- approvals

export const verifyReturnPasscode = (passcode: string) => post<void>('/settings/verify-return-passcode', { passcode });
/** The manager's consent to one action, to be sent along with it. */
export const requestManagerApproval = async (phone: string, pin: string, perm: string) =>
  (await post<{ token: string }>('/auth/manager-approval', { manager_phone: phone.trim(), manager_pin: pin, perm }))
    .token;
