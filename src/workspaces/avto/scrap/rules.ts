import { hasPerm, useAuthStore } from '@/core/session';
import { dec, dotted, isBadNumber, num } from '@/ui/numbers';
import type { useRecord } from '@/ui/useRecord';
import { type PaidChoice, paidAccount } from '../cost/paidFrom';
import { isBadPrice } from '../numbers';
import type { AvtoScrap, AvtoScrapView, Metal, NewScrap } from '../scraps';

export type ScrapRecord = ReturnType<typeof useRecord<AvtoScrapView>>;
export type ScrapProps = { view: AvtoScrapView; record: ScrapRecord };

export const useManages = () => useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));

/** The dealership had sold it, so it buys it back. */
export const isBoughtBack = ({ stage }: AvtoScrapView['vehicle']) => stage === 'sold' || stage === 'customer';

export type StartForm = { reason: string; km: string; price: string; paid: PaidChoice };
export const START: StartForm = { reason: '', km: '', price: '', paid: 'cash' };

export const canStart = ({ reason, price }: StartForm, buysBack: boolean) =>
  reason.trim() !== '' && (!buysBack || (Number.isFinite(num(price)) && !isBadPrice(price)));

export const startBody = ({ reason, km, price, paid }: StartForm, buysBack: boolean): NewScrap => ({
  reason: reason.trim(),
  final_km: km === '' ? null : Number(km),
  buy_price: buysBack ? dotted(price) : null,
  buy_paid_account: buysBack ? paidAccount(paid) : null,
});

/** What the metal has brought, as it is typed. */
export type MetalForm = { amount: string; kg: string };
export const metalForm = ({ scrap }: AvtoScrapView): MetalForm => ({
  amount: scrap ? dec(scrap.metal_amount) : '',
  kg: String(scrap?.metal_kg ?? ''),
});
export const isBadMetal = ({ amount, kg }: MetalForm) => isBadPrice(amount) || isBadNumber(kg);
export const metalBody = ({ amount, kg }: MetalForm): Metal => ({
  metal_amount: dotted(amount) || '0',
  metal_kg: dotted(kg) || null,
});
/** Whether something is typed that the case doesn't have yet. */
export const isNewMetal = (form: MetalForm, { metal_amount, metal_kg }: AvtoScrap) => {
  const typed = metalBody(form);
  return Number(typed.metal_amount) !== Number(metal_amount) || Number(typed.metal_kg ?? 0) !== Number(metal_kg ?? 0);
};

/** What the user agrees to: by closing nothing can be changed any more. */
export function termsOf({ vehicle, scrap, parts }: AvtoScrapView, action: string): unknown {
  if (action === 'start') return [vehicle.stage, scrap !== null];
  if (action === 'metal') return [scrap?.metal_amount, scrap?.metal_kg];
  if (action === 'close') return [scrap, parts.map(({ product_id, active }) => [product_id, active])];
  return undefined;
}
