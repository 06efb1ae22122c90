import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Note } from '@/ui/cards';
import { anyError } from '@/ui/errors';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { SaleCreditBlock } from '@/workspaces/credit/sale/saleBlock';
import { fetchSaleReturns } from '@/workspaces/pos/till';
import { useApiErrorText } from '@/workspaces/sales/errors';
import { ReturnButton, SaleReceipt } from '@/workspaces/sales/sale/actions';
import { SaleFacts, SaleHead, SalePayments, SaleReturns, SaleTotals } from '@/workspaces/sales/sale/facts';
import { figuresOf } from '@/workspaces/sales/sale/figures';
import { FiscalEventsCard } from '@/workspaces/sales/sale/fiscalEvents';
import { SaleLines } from '@/workspaces/sales/sale/lines';
import { fetchSaleDetail } from '@/workspaces/sales/sales';

/** A posted sale. It can't be changed, only returned. */
export default function SaleDetailScreen() {
  const { id } = useParams<{ id: string }>();
  return <SaleCard key={id} id={id} />;
}

function SaleCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const costs = useAuthStore(({ claims }) => hasPerm(claims, 'inventory.cost.view'));
  const mayRetry = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.run'));
  const apiText = useApiErrorText();
  const { data, error, refreshing, reload, busy, act } = useRecord(() => fetchSaleDetail(id), {
    title: t('mobile.sales2.action_failed'),
    errorText: (e, action) => (action ? apiText(e) : anyError(e)),
  });
  const back = useFresh(() => fetchSaleReturns(id));
  const returns = back.data ?? [];
  useHeader({ title: data?.doc_no || t('mobile.sales2.sale') });
  const load = (pull?: boolean) => {
    back.reload();
    return reload(pull);
  };
  return (
    <RecordPage record={{ data, error: data ? null : error, refreshing, reload: load }}>
      {(sale) => {
        const figures = figuresOf(sale, returns);
        return (
          <>
            <SaleHead sale={sale} />
            <SaleFacts sale={sale} tendered={figures.tendered} />
            <SaleReceipt sale={sale} busy={busy} act={act} />
            <ReturnButton sale={sale} />
            <SectionLabel>{t('mobile.sales2.lines')}</SectionLabel>
            <SaleLines lines={sale.lines} costs={costs} />
            <SalePayments tenders={sale.tenders} />
            <SaleCreditBlock saleId={id} />
            <SaleTotals sale={sale} profit={costs ? figures.profit : null} />
            <SaleReturns sale={sale} returns={returns} figures={figures} costs={costs} />
            <FiscalEventsCard saleId={id} canRetry={mayRetry} onRetried={() => reload()} />
            <Note>{t('mobile.sales2.read_only_notice')}</Note>
          </>
        );
      }}
    </RecordPage>
  );
}
