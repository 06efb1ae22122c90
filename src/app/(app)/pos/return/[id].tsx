import { useTranslation } from 'react-i18next';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { ReturnForm } from '@/workspaces/pos/return/returnForm';
import { isReturnable } from '@/workspaces/pos/return/rules';
import { fetchReturnableSale, fetchSaleReturns } from '@/workspaces/pos/till';

export default function SaleReturnScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const { data, error, reload } = useFresh(() => Promise.all([fetchReturnableSale(id), fetchSaleReturns(id)]), {
    question: id,
    focus: false,
  });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  const [sale, returns] = data;
  if (!isReturnable(sale)) {
    return <PageState error={t('mobile.pos2.returns.not_returnable', { status: sale.status })} />;
  }
  return <ReturnForm key={sale.id} sale={sale} returns={returns} onBooked={() => reload()} />;
}
