import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

export type GiftReasonInput = {
  name: string;
  name_ru: string | null;
  name_en: string | null;
  /** Where the cost is booked; null is the usual account. */
  account_id: string | null;
  cost_limit: number | null;
  active: boolean;
};
/** Why goods are given away. */
export type GiftReason = Omit<GiftReasonInput, 'cost_limit'> & {
  id: string;
  cost_limit: number | string | null;
  account_code?: string | null;
  account_name?: string | null;
  default_account_code?: string | null;
  default_account_name?: string | null;
};
export type GiftSettings = {
  vat_on_gift: boolean;
  vat_base: 'cost' | 'list';
  print_value: boolean;
  /** What a supplier gives is booked at its market value. */
  purchase_market_value: boolean;
  order_limit: number | string | null;
  over_limit: 'approve' | 'block';
};

const REASONS = '/gifts/reasons';
const SETTINGS = '/gifts/settings';

/** Every one, inactive ones included. */
export const fetchGiftReasons = (signal?: AbortSignal) => api<GiftReason[]>(REASONS, { signal });

const createGiftReason = createsRecord({
  kind: 'gift_reason',
  of: (_: GiftReasonInput) => 'all',
  list: (_, signal) => fetchGiftReasons(signal),
  same: (reason, sent) => reason.name === sent.name && reason.account_id === sent.account_id,
  send: (body, signal) => post<GiftReason>(REASONS, body, { signal }),
});
export const saveGiftReason = savesRecord(createGiftReason, (id, body) =>
  put<GiftReason>(`${REASONS}/${pathId(id)}`, body),
);

export const fetchGiftSettings = () => api<GiftSettings>(SETTINGS);
export const saveGiftSettings = (body: GiftSettings) => put<GiftSettings>(SETTINGS, body);
