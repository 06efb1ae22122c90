import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { decimal, fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { SearchList } from '@/ui/searchList';
import { kit } from '@/ui/styles';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { StagePill } from '@/workspaces/avto/service/pills';
import { vehicleName } from '@/workspaces/avto/serviceKit';
import { type AvtoWorkOrderRow, fetchOrders, type WoStage } from '@/workspaces/avto/serviceOrders';

/** The chips, with the stages that each asks for: the server's own choice without any. */
const STAGES = {
  active: [],
  received: ['received', 'diagnosis'],
  approval: ['approval'],
  in_work: ['in_work', 'paused', 'waiting_parts'],
  ready: ['ready'],
  delivered: ['delivered'],
} as const satisfies Record<string, readonly WoStage[]>;
type Chip = keyof typeof STAGES;

/** The cars of the workshop by their work orders. */
export default function ServiceOrders() {
  const { t } = useTranslation();
  return (
    <SearchList<AvtoWorkOrderRow[], AvtoWorkOrderRow, Chip>
      load={(q, chip) => fetchOrders({ q, stages: STAGES[chip] })}
      rowsOf={(rows) => rows}
      keyOf={(order) => order.id}
      row={(order) => <OrderRow order={order} />}
      filters={Object.keys(STAGES) as Chip[]}
      first="active"
      labelOf={(chip) => t(`svcA.f_${chip}`)}
      placeholder={t('svcA.search_ph')}
      head={() => <AvtoTabs active="orders" />}
      empty={t('svcA.no_orders')}
      errorText={avtoErr}
    />
  );
}

function OrderRow({ order }: { order: AvtoWorkOrderRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, wo_no, stage, kind, vehicle, customer_name, bay_name, planned_start } = order;
  return (
    <Panel
      gap={4}
      title={vehicleName(vehicle) || wo_no}
      onPress={() => router.navigate({ pathname: '/avto/service/order/[id]', params: { id } })}
    >
      <Text style={kit.text}>{joined(wo_no, customer_name, bay_name)}</Text>
      <Text style={kit.muted}>
        {joined(
          `${t('svcA.jobs')}: ${order.jobs_done}/${order.jobs_total}`,
          t('svcA.norm_n', { n: decimal(Number(order.norm_hours)) }),
          planned_start && fmtDateTime(planned_start),
        )}
      </Text>
      <View style={kit.wrap}>
        <StagePill stage={stage} />
        {kind !== 'customer' && <Pill label={codeText('svcA.kind_', kind)} tone="grey" />}
        {order.approval_pending && <Pill label={t('svcA.needs_approval')} tone="orange" />}
        {order.comeback && <Pill label={t('svcA.comeback')} tone="red" />}
      </View>
    </Panel>
  );
}
