import { useEffect } from 'react';
import { ownName } from '@/i18n/ownName';
import { remembered } from './memory';
import { fetchActivePromotions, fetchGiftReasons, type GiftReason, type Promotion } from './till';

const promotions = remembered('pos_promotions', fetchActivePromotions);
const reasons = remembered('pos_gift_reasons', fetchGiftReasons);
const NO_PROMOTIONS: Promotion[] = [];
const NO_REASONS: GiftReason[] = [];

/** The running promotions; without the server, those it named last. */
export const loadPromotions = async () => (await promotions.load()) ?? NO_PROMOTIONS;

export function usePromotions(): Promotion[] {
  useEffect(() => void loadPromotions(), []);
  return promotions.useCopy((s) => s.data) ?? NO_PROMOTIONS;
}

export function useGiftReasons(enabled: boolean): GiftReason[] {
  useEffect(() => {
    if (enabled) reasons.load();
  }, [enabled]);
  return reasons.useCopy((s) => s.data) ?? NO_REASONS;
}

export const giftReasonLabel = ({ name, name_ru, name_en }: GiftReason, language: string) =>
  ownName(language, name, name_ru, name_en);
