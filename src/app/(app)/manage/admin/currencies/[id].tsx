import { useLocalSearchParams } from 'expo-router';
import { CurrencyForm } from '@/workspaces/admin/reference/currencyForm';

export default function EditCurrencyScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <CurrencyForm key={id} id={id} />;
}
