import type { Amount } from '@/core/amount';
import { api, type PageResult, post } from '@/core/api';
import type { CompanySettings } from '@/core/company/settings';
import { pathId, query } from '@/core/paths';
import { timeLimit } from '@/core/timeLimit';
import type { CustomerRow } from '@/workspaces/customers/records';

type Num = number | string | null;

/** What the till reads of the company's settings. A flag counts only when it is true. */
export type PosSettings = Pick<
  CompanySettings,
  | 'pos_discount_max_pct_cashier'
  | 'pos_discount_max_pct_manager'
  | 'birthday_discount_pct'
  | 'loyalty_points_per_azn'
  | 'loyalty_points_redeem_rate'
  | 'allow_negative_stock'
  | 'pos_cashier_can_return'
  | 'pos_return_passcode_set'
>;

/** What lowers prices at the till. The till gets those that run now, as the server says. */
export type Promotion = {
  id: string;
  name: string;
  promo_type: 'product' | 'category' | 'coupon' | 'bogo' | 'spend_free';
  /** Of a record with one product only; `product_ids` may then be missing. */
  product_id?: string | null;
  product_ids?: string[] | null;
  category_id?: string | null;
  /** Of a coupon. */
  code?: string | null;
  discount_pct?: Num;
  bogo_buy_qty?: number | null;
  bogo_get_qty?: number | null;
  spend_threshold?: Num;
  free_product_id?: string | null;
  free_product_qty?: number;
  /** The first and the last day, both included; without one the end is open. */
  starts_at?: string | null;
  ends_at?: string | null;
  active: boolean;
};

export type GiftReason = { id: string; name: string; name_ru?: string | null; name_en?: string | null };

export type SaleLineRecord = {
  id: string;
  product_id: string;
  product_name: string;
  qty: Amount;
  unit?: string | null;
  unit_price: Amount;
  /** Only for people who may see costs. */
  unit_cost?: Amount | null;
  line_discount: Amount;
  vat_rate?: Amount | null;
  line_total: Amount;
  is_gift: boolean;
};
/** A sale as the server gives it back. A list leaves out its lines and tenders. */
export type Sale = {
  id: string;
  doc_no: string | null;
  status: string;
  payment_method?: string | null;
  /** When the server has booked it. */
  server_ts: string;
  /** None for who was only passing by. */
  customer_id?: string | null;
  customer_name: string | null;
  customer_phone?: string | null;
  location_name?: string | null;
  cashier_name?: string | null;
  grand_total: Amount;
  subtotal?: Amount | null;
  discount_total?: Amount | null;
  vat_total?: Amount | null;
  change_given?: Amount | null;
  /** A row of the paper archive. */
  archived?: boolean | null;
  fiscal_id?: string | null;
  fiscal_device_sn?: string | null;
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
  /** Without one it is completed. */
  status?: string | null;
  server_ts?: string | null;
  refund_amount?: Amount;
  reason?: string | null;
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
