import type { Amount } from '@/core/amount';
import { ApiError, api, type PageResult, post } from '@/core/api';
import { fetchBanks, fetchLocationBalances, type MoneyNode } from '@/core/company/moneyPlaces';
import { sharePdf } from '@/core/files';
import { othersLack } from '@/core/outbox';
import { pathId, query } from '@/core/paths';
import { timeLimit } from '@/core/timeLimit';
import { book, consent } from './till';

export const OPENING_SOURCES = [
  'carry_over',
  'safe',
  'owner_contribution',
  'manager_injection',
  'bank_withdrawal',
  'other',
] as const;
export type OpeningSource = (typeof OPENING_SOURCES)[number];
export const RECONCILE_IN_REASONS = [
  'owner_topup',
  'manager_injection',
  'bank_to_cash',
  'change_fund',
  'other_in',
] as const;
export const RECONCILE_OUT_REASONS = [
  'owner_withdrawal',
  'cash_to_bank',
  'to_safe',
  'other_payout',
  'expense',
] as const;
export const CASH_IN_REASONS = ['owner_topup', 'change_fund', 'other_in'] as const;
export const CASH_OUT_REASONS = ['delivery', 'expense', 'owner_withdrawal', 'other_out'] as const;
export type CashReason =
  | (typeof RECONCILE_IN_REASONS)[number]
  | (typeof RECONCILE_OUT_REASONS)[number]
  | (typeof CASH_IN_REASONS)[number]
  | (typeof CASH_OUT_REASONS)[number];

type Sums = Partial<
  Record<
    | 'cash_tenders_total'
    | 'card_tenders_total'
    | 'credit_tenders_total'
    | 'partner_credit_tenders_total'
    | 'internal_credit_tenders_total'
    | 'other_tenders_total'
    | 'returns_total'
    | 'discounts_total'
    | 'adjustments_in_total'
    | 'adjustments_out_total'
    | 'customer_payments_total'
    | 'supplier_payments_total'
    | 'closing_counted'
    | 'closing_keep'
    | 'closing_to_safe'
    | 'closing_to_bank'
    | 'closing_owner_withdrawal'
    | 'closing_other_out'
    | 'current_expected_cash'
    | 'expected_cash'
    | 'variance',
    Amount
  >
>;

export type Shift = Sums & {
  id: string;
  location_id: string;
  location_name?: string;
  cashier_id: string;
  cashier_name?: string;
  terminal_name: string | null;
  status: string;
  started_at: string;
  ended_at?: string | null;
  opening_float: Amount;
  opening_source?: string;
  opening_source_note?: string | null;
  sales_count?: number;
  note?: string | null;
  /** Whose shift it is on this phone. */
  sub?: string;
  /** Only the phone knows of it so far: its opening or closing waits to be sent. */
  offline?: boolean;
};

export type PreOpenAdjustment = { direction: 'in' | 'out'; amount: number; reason: CashReason; reason_note?: string };
export type ShiftOpenInput = {
  location_id: string;
  opening_float: number;
  opening_source: OpeningSource;
  terminal_name?: string;
  opening_source_note?: string;
  /** Makes the float agree with the cash that the last shift left. */
  pre_open_adjustment?: PreOpenAdjustment;
};
export type ShiftCloseInput = {
  closing_counted: number;
  notes?: string;
  closing_keep: number;
  closing_to_safe: number;
  closing_to_bank: number;
  closing_owner_withdrawal: number;
  closing_other_out: number;
  closing_other_out_note?: string;
};
export type CashAdjustment = {
  direction: 'in' | 'out';
  amount: number;
  reason: CashReason;
  reason_note: string | null;
  location_id: string;
  account: 'cash';
  expense_category_id: string | null;
};

/** Screens wait for it, so a silent server counts as no answer after `ms`. */
export const getCurrentShift = (ms = 15_000) => timeLimit(ms, readCurrentShift);
export const readCurrentShift = (signal: AbortSignal) => api<Shift | null | undefined>('/shifts/current', { signal });
export const openShift = (input: ShiftOpenInput) => book<Shift>('/shifts/open', input);
export const closeShift = (input: ShiftCloseInput) => book<Shift>('/shifts/close', input);
/** The writes of a till that may wait on the phone. */
export const TILL_JOBS = ['shift_open', 'shift_close', 'create_sale', 'cash_adjustment'];
/**
 * The cash that the location's last shift left in the drawer. The server doesn't know it while it lacks what a colleague has
 * sold here: the difference would be booked, and then his sales as well.
 */
export const fetchCarryOver = async (locationId: string): Promise<{ expected: Amount | null }> =>
  (await othersLack(...TILL_JOBS))
    ? { expected: null }
    : api(`/shifts/carry-over${query({ location_id: locationId })}`);
export const fetchLastClosedShift = () => api<{ id: string } | null | undefined>('/shifts/last-closed');
export const fetchShiftHistory = (status?: string, offset = 0) =>
  api<PageResult<Shift>>(`/shifts${query({ limit: 100, offset, status })}`);
export const fetchShift = (id: string, signal?: AbortSignal) => api<Shift>(`/shifts/${pathId(id)}`, { signal });

export const zReportPath = (id: string) => `/shifts/${pathId(id)}/z-report`;
export const shareZReport = (id: string) => sharePdf(zReportPath(id), `z-report-${id.slice(0, 8)}.pdf`);

// ---------------------------------------------------------------- cash

export const createCashAdjustment = (adjustment: CashAdjustment, approval?: string | null, signal?: AbortSignal) =>
  post<unknown>('/cash/adjustments', adjustment, { headers: consent(approval), signal });

/** The cash in the drawer of a shop; null when it can't be learnt. */
export async function fetchDrawerBalance(locationId: string): Promise<number | null> {
  try {
    const drawers = (await fetchLocationBalances()).filter((row) => row.kind === 'drawer');
    const drawer = drawers.find((row) => row.shop_location_id === locationId) ?? drawers[0];
    if (drawer) return Number(drawer.balance);
    const { accounts } = await api<{ accounts: { account: string; balance: Amount }[] }>('/cash/balances');
    return Number(accounts.find((row) => row.account === 'cash')?.balance ?? 0);
  } catch {
    return null;
  }
}

/** The accounts that card payments can go to. */
export const fetchBankAccounts = () => fetchBanks().catch((): MoneyNode[] => []);

/** The server has not answered at all, so nobody knows what became of the call. */
export const isNoConnection = (e: unknown) => !(e instanceof ApiError);
