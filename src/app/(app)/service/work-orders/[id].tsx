import { useTranslation } from 'react-i18next';
import { Locked } from '@/ui/formScreen';
import { RecordPage } from '@/ui/recordPage';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import { Checklist } from '@/workspaces/service/order/checklist';
import { Files, useOrderPhotos } from '@/workspaces/service/order/files';
import { Banners, Costs, OrderHead } from '@/workspaces/service/order/head';
import { Expenses, Materials, Purchases, Times } from '@/workspaces/service/order/lines';
import { Assistants, Schedule } from '@/workspaces/service/order/plan';
import { terms } from '@/workspaces/service/order/rules';
import { Steps } from '@/workspaces/service/order/steps';
import { fetchWorkOrder } from '@/workspaces/service/workOrders';

export default function WorkOrderScreen() {
  const { id } = useParams<{ id: string }>();
  return <Card key={id} id={id} />;
}

/** A work order from the assignment to the last invoice. */
function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const record = useRecord(() => fetchWorkOrder(id), { errorText: svcErr, terms });
  useHeader({ title: record.data?.wo_no ?? t('mobile.svc2.wo.one') });
  const { busy, refusal, refuse, act } = record;
  const photos = useOrderPhotos(id, act);
  return (
    <RecordPage record={record} waiting={photos.waiting}>
      {(order) => {
        const block = { order, busy, refusal, refuse, act };
        return (
          <Locked on={record.sending}>
            <OrderHead {...block} />
            <Costs order={order} />
            <Banners order={order} />
            <Steps {...block} />
            <Schedule order={order} />
            <Assistants {...block} />
            <Checklist {...block} />
            <Materials {...block} />
            <Purchases {...block} />
            <Times {...block} />
            <Expenses {...block} />
            <Files {...block} {...photos} />
          </Locked>
        );
      }}
    </RecordPage>
  );
}
