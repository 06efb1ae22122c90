import type { ParseKeys } from 'i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import type { PartyType } from '../parties';

/** Who keeps the counterparties' requisites, bank accounts and contracts. */
export const useWritesParties = () =>
  useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post', 'ar.write', 'ap.write'));

export const PARTY_TEXT: Record<PartyType, ParseKeys> = {
  customer: 'mobile.fin2.cp.party_customer',
  supplier: 'mobile.fin2.cp.party_supplier',
};

/** How much of its limit a party has used, in whole per cent; null without a limit. */
export const usedOf = (debt: number, limit: number) => (limit === 0 ? null : Math.round((debt / limit) * 100));
export const usedTone = (pct: number) => (pct >= 100 ? 'red' : pct >= 90 ? 'orange' : 'green');
