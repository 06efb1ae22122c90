import { useParams } from '@/ui/useParams';
import { CurrencyForm } from '@/workspaces/admin/reference/currencyForm';

export default function EditCurrencyScreen() {
  const { id } = useParams<{ id: string }>();
  return <CurrencyForm key={id} id={id} />;
}
