import { useParams } from '@/ui/useParams';
import { PromotionForm } from '@/workspaces/promotions/promotionForm';

export default function EditPromotion() {
  const { id } = useParams<{ id: string }>();
  return <PromotionForm key={id} id={id} />;
}
