import type { Amount } from '@/core/amount';

export type CustomerStatus = 'active' | 'inactive' | 'blocked' | 'archived';
export const TIERS = ['bronze', 'silver', 'gold', 'platinum'] as const;
export type Tier = (typeof TIERS)[number];
export const PAYMENT_TERMS = ['cash', 'credit', '7_days', '15_days', '30_days'] as const;
export type PaymentTerms = (typeof PAYMENT_TERMS)[number];
export type PaymentMethod = 'cash' | 'card' | 'transfer';

/** A customer as a list gives it. */
export type CustomerRow = {
  id: string;
  name?: string | null;
  phone?: string | null;
  doc_no?: string | null;
  address?: string | null;
  district?: string | null;
  status?: CustomerStatus;
  /** Above 0 the customer owes, below 0 he has an advance. */
  current_balance?: Amount | null;
  debt_amount?: Amount | null;
  advance_amount?: Amount | null;
  old_debt_amount?: Amount | null;
  overdue_amount?: Amount | null;
  overdue_days?: number | null;
  credit_limit?: Amount | null;
  /** Null: no limit applies. */
  available_credit?: Amount | null;
  points_balance?: Amount | null;
  birthday_date?: string | null;
  last_sale_at?: string | null;
  expeditor_name?: string | null;
  price_list_id?: string | null;
  is_business?: boolean;
  branch_count?: number;
  parent_customer_name?: string | null;
  branch_type_name?: string | null;
};

export type CustomerProfile = {
  id: string;
  doc_no?: string | null;
  name: string | null;
  phone: string | null;
  email: string | null;
  address: string | null;
  district: string | null;
  notes: string | null;
  tier: Tier;
  status: CustomerStatus;
  payment_terms: PaymentTerms;
  credit_limit: Amount | null;
  default_payment_method: PaymentMethod | '' | null;
  price_list_id: string | null;
  price_list_name: string | null;
  currency_code: string | null;
  vat_code: string | null;
  consent_marketing: boolean;
  birthday_date: string | null;
  expeditor_id: string | null;
  works_with_deposit: boolean;
  lifetime_spend: Amount | null;
  points_balance: Amount | null;
  sales_count: number;
  financial_summary: {
    current_balance: Amount | null;
    available_credit: Amount | null;
    overdue_amount: Amount | null;
    /** Payments that no debt has taken up yet. */
    unallocated_advance: Amount | null;
    payment_terms: PaymentTerms;
  };
  parent_customer_id?: string | null;
  parent_customer_name?: string | null;
  is_business?: boolean;
  branch_count?: number;
  active_branch_count?: number;
  branch_type_name?: string | null;
  receiver_name?: string | null;
  receiver_phone?: string | null;
  owner_name?: string | null;
  owner_phone?: string | null;
  // The payment screens read these beside the summary.
  current_balance?: Amount | null;
  available_credit?: Amount | null;
  overdue_amount?: Amount | null;
};

/** What the office form sends. A field left out of a change keeps its value. */
export type CustomerInput = {
  name: string;
  phone: string;
  tier: Tier;
  status: CustomerStatus;
  payment_terms: PaymentTerms;
  credit_limit: number | null;
  notes: string | null;
  vat_code: string | null;
  email: string | null;
  address: string | null;
  price_list_id?: string | null;
  consent_marketing: boolean;
  works_with_deposit: boolean;
  birthday_date: string | null;
  currency_code: string | null;
  district: string | null;
  default_payment_method: PaymentMethod | null;
  expeditor_id?: string | null;
};

export type CustomerListFilters = {
  q?: string;
  status: CustomerStatus | 'all';
  debt?: 'all' | 'debtor' | 'overdue' | 'over_limit' | 'none' | '';
  last_purchase?: 'all' | 'd7' | 'd30' | 'no30' | 'no90' | 'never' | '';
  terms?: 'all' | 'cash' | 'credit' | '';
  tier?: 'all' | Tier;
  view?: 'all' | 'businesses' | 'branches';
  /** An agent, or "none" for customers without one. */
  expeditor?: string | null;
  region?: string | null;
  business?: string | null;
  branch_type?: string | null;
  /** A price list, or "none" for customers on base prices. */
  price_list?: string | null;
};

export const PORTAL_ROLES = ['admin', 'editor', 'viewer'] as const;
export type PortalRole = (typeof PORTAL_ROLES)[number];

export type PortalUser = {
  id: string;
  name: string | null;
  phone: string;
  portal_role: PortalRole;
  is_active: boolean;
  /** Until the user has signed in and replaced the one-time password. */
  must_change_password: boolean;
};
export type PortalInvitation = { phone: string; name: string | null; portal_role: PortalRole };
/** The one-time password is shown once and kept nowhere. */
export type PortalAccess = { phone: string; temp_password?: string | null };

export type CustomerAssignment = {
  id: string;
  customer_id: string;
  customer_name: string | null;
  customer_phone: string | null;
};
export type AssignExpeditor = {
  id: string;
  name: string | null;
  phone: string | null;
  customer_count: number;
  is_active: boolean;
};
export type ExpeditorOption = { id: string; name: string };

export type BusinessBranch = {
  id: string;
  doc_no?: string | null;
  name: string | null;
  phone: string | null;
  branch_type_name: string | null;
  district: string | null;
  debt_amount: Amount | null;
  advance_amount: Amount | null;
  old_debt_amount: Amount | null;
  status: CustomerStatus;
};
/** What a business and its branches owe together. */
export type BusinessCard = {
  total_debt: Amount | null;
  total_advance: Amount | null;
  total_balance: Amount | null;
  total_old_debt: Amount | null;
  total_overdue: Amount | null;
  own: { debt_amount: Amount | null; advance_amount: Amount | null };
  branches: BusinessBranch[];
  business: { name: string | null; phone: string | null };
};
