import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';

export const COSTING_METHODS = ['average', 'fifo', 'last', 'standard', 'manual'] as const;
/** How the company produces. What it holds besides goes back as it came. */
export type MfgSettings = {
  enabled: boolean;
  default_source_location_id: string | null;
  default_wip_location_id: string | null;
  default_fg_location_id: string | null;
  default_scrap_location_id: string | null;
  require_bom_approval?: boolean;
  require_po_approval?: boolean;
  allow_production_without_bom?: boolean;
  allow_negative_stock?: boolean;
  allow_partial_production?: boolean;
  allow_overproduction?: boolean;
  qc_required_default?: boolean;
  enable_accounting_posting?: boolean;
  costing_method?: string | null;
  include_scrap_in_cost?: boolean;
  post_abnormal_scrap_to_expense?: boolean;
  /** "expense", or anything else for "spread". */
  rejected_cost_policy?: string | null;
  overhead_pct?: Amount | null;
  overhead_per_hour?: Amount | null;
  oee_target_pct?: Amount | null;
  wip_account: string | null;
  fg_account: string | null;
  variance_account: string | null;
  /** Both are on when missing. */
  tablet_pin_required?: boolean;
  auto_receive_on_last_operation?: boolean;
};

export const SETTINGS = '/manufacturing/settings';
export const fetchMfgSettings = () => api<MfgSettings>(SETTINGS);
/** Sent again it says the same, so a lost answer does no harm. */
export const updateMfgSettings = (settings: MfgSettings) => patch<MfgSettings>(SETTINGS, settings);

/** How many of each were made. The server refuses to make them twice. */
export const demoSeed = () =>
  post<{ products: number; work_centers: number; orders: number }>('/manufacturing/demo-seed', {});
