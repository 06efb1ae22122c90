import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ResultPage } from '@/ui/resultPage';
import { useClose } from '@/ui/useClose';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { termsText } from './rules';

/** What the server has booked. */
export function VanReceipt({ order, name }: { order: SalesOrder; name?: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/field/[id]', params: { id: order.customer_id } });
  return (
    <ResultPage
      icon="check-circle"
      tone="green"
      title={t('mobile.field.van_done')}
      lines={[name]}
      closeLabel={t('mobile.field.van_receipt_back')}
      onClose={close}
    >
      <Panel gap={4}>
        <Pair label={t('mobile.field.van_receipt_doc')} value={order.doc_no} none="—" />
        <Pair label={t('mobile.field.van_receipt_total')} value={money(order.total)} bold="value" line="above" />
        <Pair label={t('mobile.field.van_receipt_pay')} value={termsText(order.payment_terms)} none="—" line="above" />
      </Panel>
    </ResultPage>
  );
}
