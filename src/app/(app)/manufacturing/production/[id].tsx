import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ChoiceChips } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { RecordPage } from '@/ui/recordPage';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { type BlockProps, OrderActions } from '@/workspaces/manufacturing/order/actions';
import { OrderAudit } from '@/workspaces/manufacturing/order/audit';
import { OrderCost } from '@/workspaces/manufacturing/order/cost';
import { OrderFiles } from '@/workspaces/manufacturing/order/files';
import { Balance, OrderHead } from '@/workspaces/manufacturing/order/head';
import { Materials, Shortage, Substitution } from '@/workspaces/manufacturing/order/materials';
import { Operations, OrderRouting } from '@/workspaces/manufacturing/order/operations';
import { Planning } from '@/workspaces/manufacturing/order/planning';
import { Receipts } from '@/workspaces/manufacturing/order/receipts';
import type { OrderCard } from '@/workspaces/manufacturing/order/rules';
import { Variance } from '@/workspaces/manufacturing/order/variance';
import { fetchProductionOrder } from '@/workspaces/manufacturing/productionOrders';
import { fetchOrderWorkOrders } from '@/workspaces/manufacturing/workOrders';

export default function ProductionOrderScreen() {
  const { id } = useParams<{ id: string }>();
  return <Card key={id} id={id} />;
}

let readings = 0;
async function load(id: string): Promise<OrderCard> {
  const reading = fetchOrderWorkOrders(id).catch(() => null); // the order can be read without them
  const order = await fetchProductionOrder(id);
  const operations = await reading;
  return { ...order, operations: operations ?? [], isPartial: !operations, reading: ++readings };
}

/** What somebody agrees to who moves an order on. */
const terms = (order: OrderCard, action: string) => [
  order.status,
  ...[order.planned_qty, order.accepted_qty, order.qc_hold_qty].map(Number),
  order.materials.map((line) => [line.component_product_id, Number(line.required_qty)]),
  ['approve', 'release'].includes(action) && order.has_shortage,
  action === 'purchase' && order.materials.map((line) => [line.component_product_id, Number(line.shortage)]),
  action === 'consume' &&
    order.materials.map((line) => [line.component_product_id, Number(line.issued_qty), Number(line.consumed_qty)]),
  ['plan', 'dates'].includes(action) && [order.planned_start, order.due_date],
  // The minutes of one that runs grow by themselves.
  /^(finish|correct) /.test(action) &&
    order.operations.map((one) => [
      ...[one.id, one.status, Number(one.done_qty), Number(one.scrap_qty)],
      one.status === 'done' && Number(one.work_min),
    ]),
];

/** Without what grows by itself. */
const steady = ({ reading: _, operations, ...order }: OrderCard) => [
  order,
  operations.map(({ id, status, done_qty, scrap_qty }) => [id, status, done_qty, scrap_qty]),
];

const TABS = ['overview', 'operations', 'variance'] as const;

/** What is typed in another tab stays. */
const Tab = ({ on, children }: { on: boolean; children: ReactNode }) => (
  <View style={on ? { gap: 12 } : { display: 'none' }}>{children}</View>
);

/** A production order: where it stands, and the next step. */
function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const [done, setDone] = useState<string | null>(null);
  const [tab, setTab] = useState<(typeof TABS)[number]>('overview');
  const record = useRecord(() => load(id), { question: id, errorText: mfgErr, terms, steady });
  useHeader({ title: record.data?.po_no ?? t('mobile.mfg2.po.order') });
  const act: BlockProps['act'] = (name, work, after) => {
    setDone(null);
    return record.act(name, work, after);
  };
  const actInTurn: BlockProps['act'] = (name, work, after) => {
    setDone(null);
    return record.actInTurn(name, work, after);
  };
  const refuse = (why: string) => {
    setDone(null);
    record.refuse(why);
  };
  const block = { busy: record.busy, act, actInTurn, refuse, tell: setDone };
  return (
    <>
      {done && (
        <View style={{ paddingHorizontal: 16, paddingVertical: 8 }}>
          <Notice tone="green" text={done} onClose={() => setDone(null)} />
        </View>
      )}
      <RecordPage record={record}>
        {(order) => (
          <>
            <OrderHead order={order} />
            <Planning order={order} {...block} />
            <ChoiceChips
              options={TABS}
              selected={tab}
              onSelect={setTab}
              labelOf={(one) => t(`mobile.mfg2.ord.tab.${one}`)}
            />
            <Tab on={tab === 'overview'}>
              <Shortage order={order} {...block} />
              <OrderCost order={order} />
              <Balance order={order} />
              <Materials order={order} {...block} />
              <Substitution order={order} {...block} />
              <Receipts order={order} {...block} />
              <OrderActions order={order} {...block} />
              <OrderFiles order={order} onChange={() => record.reload()} />
            </Tab>
            <Tab on={tab === 'operations'}>
              <OrderRouting key={order.routing_id} order={order} {...block} />
              <Operations order={order} {...block} />
            </Tab>
            {tab === 'variance' && <Variance order={order} />}
            <OrderAudit order={order} />
          </>
        )}
      </RecordPage>
    </>
  );
}
