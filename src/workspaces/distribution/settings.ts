import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { DamageAction } from './settlements';

export type SettingsPerson = { id: string; name: string };
/** The company's rules for goods in the customers' shops. */
export type ConsignmentSettings = {
  /** A count waits for an approver before it is booked. */
  count_approval: boolean;
  /** Nobody listed: everyone with the permission. */
  approver_ids: string[];
  /** Who can be chosen as an approver. */
  candidates: SettingsPerson[];
  damaged_default: DamageAction;
  lost_default: DamageAction;
  /** A count sends the shop as much as was sold. */
  auto_refill: boolean;
  /** The expeditor can't change how much is sent. */
  refill_locked: boolean;
  pay_approval: boolean;
  /** Only payments above it wait. */
  pay_approval_min: Amount;
  pay_exempt_ids: string[];
  expeditors: SettingsPerson[];
  pay_signature_required: boolean;
  /** The bonus counts only what has been paid for. */
  exp_pay_paid_only: boolean;
};

export const fetchDistSettings = () => api<ConsignmentSettings>('/consignment/settings');
