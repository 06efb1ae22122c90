import { useLocalSearchParams } from 'expo-router';
import { OpeningAdvanceForm } from '@/workspaces/customers/openingAdvance/form';

export default function OpeningAdvanceDetail() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <OpeningAdvanceForm id={id} />;
}
