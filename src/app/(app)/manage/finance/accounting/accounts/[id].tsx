import { useTranslation } from 'react-i18next';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchChart } from '@/workspaces/accounting/accounts';
import { AccountEditor } from '@/workspaces/accounting/chart/editor';

export default function AccountScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const { data, error, reload } = useFresh(fetchChart, { focus: false, question: id });
  const account = data?.find((one) => one.id === id);
  useHeader({ title: account ? `${account.code} ${account.name}` : t('mobile.acc3.acc.add_account') });
  if (!data) return <PageState error={error} onRetry={reload} />;
  if (!account && id !== 'new') return <PageState error={t('mobile.mgmt.load_failed')} onRetry={reload} />;
  return <AccountEditor key={id} account={account ?? null} accounts={data} />;
}
