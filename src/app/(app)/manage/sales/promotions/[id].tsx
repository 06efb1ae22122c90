import { useLocalSearchParams } from 'expo-router';
import { PromotionForm } from '@/workspaces/promotions/promotionForm';

export default function EditPromotion() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <PromotionForm key={id} id={id} />;
}
