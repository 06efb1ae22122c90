import { useLocalSearchParams } from 'expo-router';
import { PartnerForm } from '@/workspaces/credit/partnerForm';

export default function EditPartnerScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <PartnerForm key={id} id={id} />;
}
