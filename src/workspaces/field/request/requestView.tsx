import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDateTime, NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { Timeline, type TimelineStep } from '@/ui/timeline';
import type { CustomerRequest } from '@/workspaces/customers/requests';
import type { DepositReturnRequest } from '@/workspaces/distribution/returnRequests';
import { StatusChip } from './inboxRow';

export type Asked = { kind: 'return'; of: DepositReturnRequest } | { kind: 'customer'; of: CustomerRequest };

/** A request to the office: what was asked, who decided, and what came of it. */
export function RequestView({ request }: { request: Asked }) {
  const { t } = useTranslation();
  const { status, customer_name, reject_reason } = request.of;
  return (
    <>
      <View style={kit.row}>
        <StatusChip status={status} />
        <Text style={[kit.heading, kit.fill]}>
          {customer_name || (request.kind === 'customer' ? request.of.name : NONE)}
        </Text>
      </View>
      {status === 'rejected' && reject_reason && (
        <Panel edge={colors.danger}>
          <Text style={kit.muted}>{t('mobile.field.admin_reason')}</Text>
          <Text style={kit.text}>{reject_reason}</Text>
        </Panel>
      )}
      <Panel caps title={t('mobile.field.rq_data')}>
        {request.kind === 'return' ? <ReturnData of={request.of} /> : <CustomerData of={request.of} />}
      </Panel>
      <Panel caps title={t('mobile.field.timeline')}>
        <Steps of={request.of} />
        <Text style={kit.muted}>
          {t(status === 'approved' ? `mobile.field.effect_${request.kind}` : 'mobile.field.effect_none')}
        </Text>
      </Panel>
    </>
  );
}

function ReturnData({ of }: { of: DepositReturnRequest }) {
  const { t } = useTranslation();
  return (
    <>
      {of.lines.map(({ product_id, product_name, sku, qty }, i) => (
        <Pair
          key={`${i} ${product_id}`}
          label={product_name || sku || NONE}
          value={t('mobile.dist.units', { count: numberOf(qty), qty: serverQty(qty) })}
          bold="value"
        />
      ))}
      <Pair label={t('cons.rr.to_warehouse')} value={of.warehouse_name} none={NONE} />
      <Pair label={t('mobile.field.store')} value={of.store_name} none={NONE} />
      <Pair label={t('cons.rr.original')} value={of.placement_doc_no} none="hide" />
      <Pair label={t('cons.rr.reason')} value={of.reason} none={NONE} />
    </>
  );
}

function CustomerData({ of }: { of: CustomerRequest }) {
  const { t } = useTranslation();
  return (
    <>
      <Pair label={t('mobile.field.cr_business')} value={of.name} none={NONE} />
      <Pair label={t('mobile.customers_form.phone')} value={of.phone} none={NONE} />
      <Pair label={t('mobile.field.contact')} value={of.contact_person} none="hide" />
      <Pair label={t('mobile.field.location')} value={of.address} none="hide" />
      <Pair label="VÖEN" value={of.tax_id} none="hide" />
      <Pair label={t('mobile.field.note')} value={of.note} none="hide" />
    </>
  );
}

function Steps({ of }: { of: Asked['of'] }) {
  const { t } = useTranslation();
  const { status, requested_at, decided_at, decided_by_name, resubmitted_by_id, resubmitted_by_doc_no } = of;
  const rejected = status === 'rejected';
  const decision = { who: decided_by_name || NONE, at: fmtDateTime(decided_at) };
  const steps: TimelineStep[] = [
    { text: t('mobile.field.tl_sent', { at: fmtDateTime(requested_at) }), tone: 'purple' },
  ];
  if (!decided_at) steps.push({ text: t('mobile.field.tl_waiting'), ahead: true });
  else if (rejected) steps.push({ text: t('mobile.field.tl_rejected', decision), tone: 'red' });
  else steps.push({ text: t('mobile.field.tl_approved', decision), tone: 'green' });
  if (rejected && resubmitted_by_id) {
    steps.push({ text: t('mobile.field.tl_resent', { doc: resubmitted_by_doc_no || NONE }), tone: 'purple' });
  }
  return <Timeline steps={steps} />;
}
