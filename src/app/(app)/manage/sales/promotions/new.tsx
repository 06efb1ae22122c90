import { PromotionForm } from '@/workspaces/promotions/promotionForm';

export default function NewPromotion() {
  return <PromotionForm />;
}
