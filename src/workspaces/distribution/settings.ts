import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { dotted } from '@/ui/numbers';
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

const SETTINGS = '/consignment/settings';
export const fetchDistSettings = () => api<ConsignmentSettings>(SETTINGS);

/** `minimum` is the amount as it was typed: the server judges it. */
export const saveDistSettings = (rules: Omit<ConsignmentSettings, 'candidates' | 'expeditors'>, minimum: string) =>
  put<ConsignmentSettings>(SETTINGS, {
    count_approval: rules.count_approval,
    approver_ids: rules.approver_ids,
    damaged_default: rules.damaged_default,
    lost_default: rules.lost_default,
    auto_refill: rules.auto_refill,
    refill_locked: rules.refill_locked,
    exp_pay_paid_only: rules.exp_pay_paid_only,
    pay_approval: rules.pay_approval,
    pay_approval_min: dotted(minimum) || '0',
    pay_exempt_ids: rules.pay_exempt_ids,
    pay_signature_required: rules.pay_signature_required,
  });
