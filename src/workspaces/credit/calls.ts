import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';

export type CreditTariff = {
  /** Null: every category without a row of its own. */
  category_id: string | null;
  term_months: number;
  pct: Amount;
  valid_from: string;
};

export type CreditPartner = {
  id: string;
  name: string;
  kind: 'bokt' | 'bank';
  pay_days: number;
  /** The bank account that the partner pays into. */
  cash_location_id: string | null;
  cash_location_name?: string | null;
  active: boolean;
  /** The terms on offer, in months. */
  terms: number[];
  tariffs?: CreditTariff[];
};

export type CreditPartnerBody = Omit<CreditPartner, 'id' | 'cash_location_name' | 'terms' | 'tariffs'> & {
  tariffs: (Omit<CreditTariff, 'pct'> & { pct: string })[];
};

export type CreditSettings = {
  default_months: number;
  default_rate_pct: Amount;
  max_months: number;
  sms_reminder: boolean;
};

export type CreditQuoteLine = { product_id: string; qty: number; line_total: number };

/** What the store keeps of a credit sale; the server leaves it out for those who may not see it. */
type Earnings = {
  commission_pct?: Amount | null;
  commission_amount?: Amount | null;
  net_amount?: Amount | null;
  cost_amount?: Amount | null;
  profit?: Amount | null;
};

type Refusal = { ok: boolean; code?: string | null; message?: string | null };

export type PartnerCreditQuote = Refusal &
  Earnings & { partner_name?: string | null; sale_total: Amount; cash_part: Amount; credit_amount: Amount };

export type PartnerSaleCredit = Earnings & {
  partner_name: string | null;
  term_months: number;
  contract_no: string | null;
  sale_total: Amount;
  cash_part: Amount;
  credit_amount: Amount;
};

export type InternalCreditQuote = Refusal & {
  principal: Amount;
  interest_total: Amount;
  monthly_payment: Amount;
  profit?: Amount | null;
  first_due: string;
  lines: { n: number; due_date: string; payment: Amount }[];
};

export type InternalCreditLine = {
  n: number;
  due_date: string;
  principal: Amount;
  interest: Amount;
  payment: Amount;
  paid: Amount;
  waived: Amount;
  status: 'paid' | 'partial' | 'waiting' | 'late' | 'waived' | 'cancelled';
  days_late: number;
};

export type InternalCreditPayment = {
  id: string;
  doc_no: string | null;
  /** "close" for the one that closed the contract early. */
  kind: string;
  amount: Amount;
  principal_part: Amount;
  interest_part: Amount;
  created_at: string;
  user_name: string | null;
  note: string | null;
};

/** A row of the list of contracts. */
export type InternalCreditRow = {
  id: string;
  doc_no?: string | null;
  status: 'active' | 'late' | 'closed' | 'returned';
  overdue_days: number;
  customer_name: string | null;
  customer_phone: string | null;
  principal_left: Amount;
  total_left: Amount;
  overdue_amount: Amount;
  next_due: string | null;
  next_amount: Amount;
};

/** An instalment contract of the store itself. */
export type InternalCredit = InternalCreditRow & {
  customer_id: string;
  sale_id: string;
  sale_doc_no: string | null;
  sale_date: string;
  sale_total: Amount;
  products: string[];
  location_id: string | null;
  down_payment: Amount;
  principal: Amount;
  months: number;
  rate_pct: Amount;
  monthly_payment: Amount;
  interest_total: Amount;
  /** What closing the contract today takes. */
  close_amount: Amount;
  profit: Amount | null;
  lines: InternalCreditLine[];
  payments: InternalCreditPayment[];
};

export const STATUS_FILTERS = ['all', 'active', 'late', 'closed'] as const;
export type StatusFilter = (typeof STATUS_FILTERS)[number];
export type InternalCreditList = { rows: InternalCreditRow[]; counts: Partial<Record<StatusFilter, number>> };

export type PartnerDebt = {
  partner_id: string;
  partner_name: string;
  owed: Amount;
  count: number;
  oldest: string | null;
  late: boolean;
  late_days: number;
};

/** A sale that its partner has not paid yet. */
export type PartnerOpenCredit = {
  sale_credit_id: string;
  sale_id: string;
  doc_no: string | null;
  sale_date: string;
  contract_no: string | null;
  credit_amount: Amount;
  commission: Amount;
  /** Below zero when the goods came back after the partner had paid. */
  expected: Amount;
  returned: boolean;
};

export type CreditSettlementRow = {
  id: string;
  doc_no: string | null;
  partner_name: string | null;
  cash_location_name: string | null;
  paid_on: string;
  received_amount: Amount;
  difference: Amount;
};

export type CreditSettlement = CreditSettlementRow & {
  expected_amount: Amount;
  note: string | null;
  lines: {
    sale_credit_id: string;
    sale_id: string;
    doc_no: string | null;
    contract_no: string | null;
    amount: Amount;
  }[];
};

export const DAY_FIGURES = ['sales', 'commission', 'net', 'cost', 'profit', 'interest', 'today', 'later'] as const;
export const SALE_FIGURES = ['sales', 'commission', 'cost', 'profit', 'today', 'later'] as const;

export type CreditDayRow = Record<(typeof DAY_FIGURES)[number], Amount> & {
  key: string;
  /** "cash_card", "nisye", "internal", "total"; anything else is a partner with one of its terms. */
  kind: string;
  partner_name?: string | null;
  term_months?: number | null;
  count: number;
};

export type CreditDaySale = Record<(typeof SALE_FIGURES)[number], Amount> & {
  /** That of its group. */
  key: string;
  sale_id: string;
  doc_no: string | null;
  at: string;
  cashier_name: string | null;
  contract_no: string | null;
};

export type CreditDayReport = {
  date_from: string;
  date_to: string;
  rows: CreditDayRow[];
  total: CreditDayRow;
  sales: CreditDaySale[];
  cashiers: { id: string; name: string | null }[];
  truncated: boolean;
};

export type CreditDayFilter = {
  date_from: string;
  date_to: string;
  location_id: string | null;
  cashier_id: string | null;
  partner_id: string | null;
};

export const fetchCreditPartners = () => api<CreditPartner[]>('/credit/partners');
export const fetchAllCreditPartners = (signal?: AbortSignal) =>
  api<CreditPartner[]>('/credit/partners?include_inactive=true', { signal });
export const fetchCreditPartner = (id: string) => api<CreditPartner>(`/credit/partners/${pathId(id)}`);
const createPartner = createsRecord({
  kind: 'credit_partner',
  of: (_: CreditPartnerBody) => 'all',
  list: (_, signal) => fetchAllCreditPartners(signal),
  same: (partner, body) => partner.name === body.name,
  send: (body, signal) => post<unknown>('/credit/partners', body, { signal }),
});
export const saveCreditPartner = savesRecord(createPartner, (id, body) => put(`/credit/partners/${pathId(id)}`, body));

export const fetchCreditSettings = () => api<CreditSettings>('/credit/settings');
export const saveCreditSettings = (body: CreditSettings) => put('/credit/settings', body);

export const fetchCreditQuote = (body: {
  partner_id: string;
  term_months: number;
  credit_amount: number;
  lines: readonly CreditQuoteLine[];
}) => post<PartnerCreditQuote>('/credit/quote', body);
export const fetchInternalQuote = (body: {
  total: number;
  down_payment: number;
  months: number;
  rate_pct: number;
  first_due: string | null;
  lines: readonly CreditQuoteLine[];
}) => post<InternalCreditQuote>('/credit/internal/quote', body);
export const fetchSaleCredit = (saleId: string, signal?: AbortSignal) =>
  api<PartnerSaleCredit>(`/credit/sale/${pathId(saleId)}`, { signal });
export const fetchInternalBySale = (saleId: string) =>
  api<InternalCredit>(`/credit/internal/by-sale/${pathId(saleId)}`);

export const fetchCreditDayReport = ({ date_from, date_to, ...chosen }: CreditDayFilter) =>
  api<CreditDayReport>(`/credit/day-report${query({ date_from, date_to, ...chosen })}`);

export const partnerDebtsExportPath = '/credit/partner-debts/export.xlsx';
export const fetchPartnerDebts = () => api<PartnerDebt[]>('/credit/partner-debts');
export const fetchPartnerOpen = (id: string) => api<PartnerOpenCredit[]>(`/credit/partners/${pathId(id)}/open`);

export const fetchSettlements = (signal?: AbortSignal) => api<CreditSettlementRow[]>('/credit/settlements', { signal });
export const fetchSettlement = (id: string, signal?: AbortSignal) =>
  api<CreditSettlement>(`/credit/settlements/${pathId(id)}`, { signal });

type SettlementInput = {
  partner_id: string;
  cash_location_id: string;
  paid_on: string;
  received_amount: string;
  sale_credit_ids: string[];
  note: string | null;
};
export const createSettlement = createsRecord({
  kind: 'credit_settlement',
  forOne: true,
  decides: true,
  of: ({ partner }: { partner: { id: string; name: string }; body: SettlementInput }) => partner,
  list: async ({ name }, signal) => (await fetchSettlements(signal)).filter((row) => row.partner_name === name),
  same: async (row, { body }, signal) => {
    if (Number(row.received_amount) !== Number(body.received_amount)) return false;
    const { lines } = await fetchSettlement(row.id, signal);
    const ids = new Set(body.sale_credit_ids);
    return lines.length === ids.size && lines.every((line) => ids.has(line.sale_credit_id));
  },
  name: ({ doc_no, partner_name }) => joined(doc_no, partner_name),
  send: ({ body }, signal) => post<CreditSettlement>('/credit/settlements', body, { signal }),
});

const internalQs = (status: StatusFilter, q: string) => query({ status, q: q.trim() });
export const internalExportPath = (status: StatusFilter, q: string) =>
  `/credit/internal/export.xlsx${internalQs(status, q)}`;
export const fetchInternalCredits = (status: StatusFilter, q: string) =>
  api<InternalCreditList>(`/credit/internal${internalQs(status, q)}`);
export const fetchInternalCredit = (id: string, signal?: AbortSignal) =>
  api<InternalCredit>(`/credit/internal/${pathId(id)}`, { signal });

export type Instalment = {
  credit: string;
  amount: string;
  location_id: string | null;
  note: string | null;
  /** The server works out the amount that ends the contract. */
  close: boolean;
};

/** Books an instalment. It gives the contract, or the payment with its contract when it finds that one booked. */
export const payInternalCredit = createsRecord({
  kind: 'credit_payment',
  decides: true,
  of: ({ credit }: Instalment) => credit,
  list: async (id, signal) => {
    const credit = await fetchInternalCredit(id, signal);
    return credit.payments.map((payment) => ({ ...payment, credit }));
  },
  same: ({ kind, amount, note }, sent) =>
    (note || null) === sent.note &&
    (sent.close ? kind === 'close' : kind !== 'close' && Number(amount) === Number(sent.amount)),
  name: ({ doc_no, user_name }) => joined(doc_no, user_name),
  send: ({ credit, close, ...body }, signal) =>
    post<InternalCredit>(
      `/credit/internal/${pathId(credit)}/${close ? 'close' : 'payments'}`,
      close ? { ...body, amount: '0' } : body,
      { signal },
    ),
});

type Category = { id: string; name: string; parent_id: string | null };
export const fetchCreditCategories = () => api<Category[]>('/categories');
