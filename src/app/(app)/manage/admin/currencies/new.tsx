import { CurrencyForm } from '@/workspaces/admin/reference/currencyForm';

export default function NewCurrencyScreen() {
  return <CurrencyForm />;
}
