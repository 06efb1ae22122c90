import { useTranslation } from 'react-i18next';
import { Keyboard, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { OrderHead, OrderNews } from '@/workspaces/avto/order/head';
import { type Act, OrderJobs } from '@/workspaces/avto/order/jobs';
import { OrderParts } from '@/workspaces/avto/order/parts';
import { ReceptionAct } from '@/workspaces/avto/order/receptionAct';
import { isOrderOpen, type Step, stepsOf, termsOf } from '@/workspaces/avto/order/steps';
import { InspectionList } from '@/workspaces/avto/service/inspectionList';
import { useQueue } from '@/workspaces/avto/service/useQueue';
import { useWaitingPhotos } from '@/workspaces/avto/service/waitingPhotos';
import { type AvtoWorkOrder, fetchOrder, moveOrder, sendEstimate } from '@/workspaces/avto/serviceOrders';

export default function ServiceOrder() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

/** The time of the answer is kept: from then on the jobs' clocks go on by themselves. */
const shown = (order: AvtoWorkOrder) => ({ order, loadedAt: Date.now() });

/** A work order as the service adviser leads it, from the reception to the handover. */
function Card({ id }: { id: string }) {
  const record = useRecord(async () => shown(await fetchOrder(id)), {
    errorText: avtoErr,
    terms: ({ order }, action) => termsOf(order, action),
  });
  useQueue(record.reload);
  useHeader({ title: record.data?.order.wo_no ?? '' });
  const act: Act = (name, work) =>
    record.act(name, work, (answer) => {
      if (Object(answer).wo_no) record.setData(shown(answer as AvtoWorkOrder));
    });
  const route = `/avto/service/order/${id}`;
  return (
    <RecordPage record={record} waiting={useWaitingPhotos(id, route, record.reload)}>
      {({ order, loadedAt }) => (
        <>
          <OrderHead order={order} />
          <Steps order={order} busy={record.busy} act={act} />
          <OrderNews order={order} act={act} />
          <OrderJobs order={order} loadedAt={loadedAt} act={act} />
          <OrderParts order={order} busy={record.busy} act={act} />
          <Checklist order={order} route={route} reload={record.reload} />
          {order.reception && <ReceptionAct order={order} act={order.reception} route={route} run={act} />}
          <Totals totals={order.totals} />
          {isOrderOpen(order.stage) && <Cancel order={id} busy={record.busy} act={act} />}
        </>
      )}
    </RecordPage>
  );
}

type PartProps = { order: AvtoWorkOrder; busy: string | null; act: Act };

function Steps({ order, busy, act }: PartProps) {
  const { t } = useTranslation();
  const steps = stepsOf(order);
  if (steps.length === 0) return null;
  const take = ({ name, to }: Step) => {
    Keyboard.dismiss(); // a note of the checklist is saved when it is left: a closed order would refuse it
    return act(name, () => (to ? moveOrder(order.id, to) : sendEstimate(order)));
  };
  return (
    <View style={kit.wrap}>
      {steps.map((step) => (
        <Button
          key={step.name}
          look={step.main ? 'fill' : 'soft'}
          label={t(`svcA.${step.name}`)}
          busy={busy === step.name}
          onPress={() => take(step)}
          style={{ flexGrow: 1 }}
        />
      ))}
    </View>
  );
}

function Checklist({ order, route, reload }: { order: AvtoWorkOrder; route: string; reload: () => unknown }) {
  const { t } = useTranslation();
  if (order.inspection.length === 0) return null;
  return (
    <Panel title={t('svcA.inspection')} gap={0}>
      <InspectionList order={order} route={route} editable={isOrderOpen(order.stage)} reload={reload} />
    </Panel>
  );
}

function Totals({ totals }: Pick<AvtoWorkOrder, 'totals'>) {
  const { t } = useTranslation();
  return (
    <Panel>
      <Pair label={t('mobile.avto.labour')} value={money(totals.labour)} />
      <Pair label={t('svcA.parts')} value={money(totals.parts)} />
      <Pair label={t('svcA.total')} value={money(totals.total)} bold="both" line="above" />
    </Panel>
  );
}

function Cancel({ order, busy, act }: { order: string; busy: string | null; act: Act }) {
  const { t } = useTranslation();
  const label = t('svcA.cancel_order');
  const cancel = async () => {
    const question = { title: label, message: t('svcA.cancel_confirm'), no: t('common.no'), yes: label, danger: true };
    if (await ask(question)) await act('cancel_order', () => moveOrder(order, 'cancelled'));
  };
  return <Button look="line" tone="red" label={label} busy={busy === 'cancel_order'} onPress={cancel} />;
}
