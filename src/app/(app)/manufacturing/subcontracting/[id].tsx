import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { NONE } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { Materials, NextStep } from '@/workspaces/manufacturing/subcontract/actions';
import { Details, UnitCost } from '@/workspaces/manufacturing/subcontract/facts';
import { currentStep } from '@/workspaces/manufacturing/subcontract/rules';
import { Steps } from '@/workspaces/manufacturing/subcontract/steps';
import { fetchSubcontract, type Subcontract } from '@/workspaces/manufacturing/subcontracts';
import { SC_TONE, scStatusText } from '@/workspaces/manufacturing/texts';

export default function SubcontractScreen() {
  const { id } = useParams<{ id: string }>();
  return <Card key={id} id={id} />;
}

/** What somebody agrees to who moves an order on. */
const terms = ({ status, qty, received_qty, service_cost, lines, ...order }: Subcontract) => [
  status,
  ...[qty, received_qty, service_cost].map(Number),
  ...[order.source_location_name, order.vendor_location_name, order.fg_location_name], // where the goods go
  lines.map((line) => [line.id, Number(line.required_qty), Number(line.at_vendor)]),
];

function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const acts = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.subcontract'));
  const record = useRecord(() => fetchSubcontract(id), { question: id, errorText: mfgErr, terms });
  useHeader({ title: record.data?.sc_no ?? t('mobile.mfg2.hub.subcontracting') });
  const { busy, act, refuse } = record;
  const block = { acts, busy, act, refuse };
  return (
    <RecordPage record={record}>
      {(order) => (
        <>
          <Panel>
            <View style={kit.row}>
              <Pill label={scStatusText(order.status)} tone={toneOf(SC_TONE, order.status)} />
            </View>
            <Text style={kit.heading}>{order.product_name || NONE}</Text>
            {order.status !== 'cancelled' && <Steps current={currentStep(order)} />}
          </Panel>
          <NextStep order={order} {...block} />
          {order.status === 'invoiced' && (
            <Notice
              tone="green"
              text={[t('mobile.mfg2.ctl.sc.done_hint'), order.payable_id && t('mobile.mfg2.ctl.sc.payable_created')]
                .filter(Boolean)
                .join(' ')}
            />
          )}
          <Materials order={order} {...block} />
          <UnitCost order={order} />
          <Details order={order} />
        </>
      )}
    </RecordPage>
  );
}
