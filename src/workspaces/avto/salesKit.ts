import type { Tone } from '@/ui/theme';

// The codes of leads, test drives and deals, in the order in which the screens show them.

export const LEAD_STAGES = ['new', 'contact', 'test_drive', 'offer', 'deposit', 'won', 'lost'] as const;
/** `classifieds`: a site where cars are advertised. */
export const SOURCES = [
  'classifieds',
  'instagram',
  'whatsapp',
  'walk_in',
  'referral',
  'phone',
  'website',
  'other',
] as const;
export const LOST_REASONS = ['price', 'credit', 'elsewhere', 'car_sold', 'no_answer', 'changed_mind', 'other'] as const;
export const PAY_WISH = ['cash', 'credit', 'leasing', 'installment', 'trade_in'] as const;
/** Those that are added by hand. A deal also has deposits and the car taken in. */
export const PAYMENT_KINDS = ['cash', 'card', 'bank_credit', 'leasing', 'installment'] as const;
export const DOC_KEYS = ['deposit_receipt', 'contract', 'bank_approval', 'handover_act', 'registration'] as const;
/** Those that the phone writes itself. */
export const PRINT_DOCS = ['deposit_receipt', 'contract', 'handover_act'] as const;

export type LeadStage = (typeof LEAD_STAGES)[number];
export type LeadSource = (typeof SOURCES)[number];
export type LostReason = (typeof LOST_REASONS)[number];
export type PayWish = (typeof PAY_WISH)[number];
export type PaymentKind = (typeof PAYMENT_KINDS)[number];
export type DocKey = (typeof DOC_KEYS)[number];
export type PrintDoc = (typeof PRINT_DOCS)[number];
export type DriveStatus = 'booked' | 'started' | 'done' | 'cancelled';
export type DealStatus = 'draft' | 'deposit' | 'paid' | 'delivered' | 'cancelled';

// Ask them by `toneOf`, which knows what to do with a code that is not here.
export const LEAD_TONE: Record<LeadStage, Tone> = {
  new: 'blue',
  contact: 'purple',
  test_drive: 'teal',
  offer: 'orange',
  deposit: 'pink',
  won: 'green',
  lost: 'grey',
};
export const DEAL_TONE: Record<DealStatus, Tone> = {
  draft: 'grey',
  deposit: 'orange',
  paid: 'blue',
  delivered: 'green',
  cancelled: 'red',
};
export const TD_TONE: Record<DriveStatus, Tone> = {
  booked: 'blue',
  started: 'orange',
  done: 'green',
  cancelled: 'grey',
};

export const isOpenLead = (stage: string): boolean => stage !== 'won' && stage !== 'lost';
export const OPEN_DEALS = ['draft', 'deposit', 'paid'] as const satisfies DealStatus[];
export const isOpenDeal = (status: string): boolean => (OPEN_DEALS as readonly string[]).includes(status);

/** The quick times of a next step. */
export const NEXT_WHEN = [
  { key: 'today18', day: 0, hour: 18, label: 'mobile.avto.today_at', h: '18:00' },
  { key: 'tom10', day: 1, hour: 10, label: 'mobile.avto.tomorrow_at', h: '10:00' },
  { key: 'tom15', day: 1, hour: 15, label: 'mobile.avto.tomorrow_at', h: '15:00' },
  { key: 'd3', day: 3, hour: 11, label: 'mobile.avto.in_days', h: '3' },
  { key: 'd7', day: 7, hour: 11, label: 'mobile.avto.in_days', h: '7' },
] as const;
export type NextWhen = (typeof NEXT_WHEN)[number]['key'];
