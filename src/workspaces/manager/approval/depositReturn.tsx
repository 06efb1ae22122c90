import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { FormSection } from '@/ui/form';
import { fmtDate, joined, NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import type { DepositReturnRequest } from '@/workspaces/distribution/returnRequests';
import { decideReturnRequest, fetchReturnRequest } from '@/workspaces/distribution/returnRequests';
import { type Acts, DecisionForm, Loaded, useDecision } from './decision';

export const ReturnDecision = ({ id }: { id: string }) => (
  <Loaded
    load={() => fetchReturnRequest(id)}
    terms={({ store_id, warehouse_id, lines }) => [
      ...[store_id, warehouse_id],
      lines.map(({ product_id, qty }) => [product_id, qty]),
    ]}
    isDecided={({ status }) => status !== 'pending'}
    textKeys={(code) => (code === 'deposit_changed' ? ['mobile.mgr.ap_deposit_changed'] : [])}
  >
    {(request, acts) => <Decision request={request} acts={acts} />}
  </Loaded>
);

/** Goods on deposit that an agent wants to take back from a shop. */
function Decision({ request, acts }: { request: DepositReturnRequest; acts: Acts }) {
  const { t } = useTranslation();
  const decision = useDecision(acts, request.doc_no || t('mobile.mgr.ap_return'));
  const { id, lines } = request;
  const facts: [string, string | null | undefined][] = [
    [t('custpage.ret.store'), request.store_name],
    [t('cons.rr.to_warehouse'), request.warehouse_name],
    [t('cons.rr.original'), request.placement_doc_no],
    [t('cons.rr.reason'), request.reason],
    [t('mobile.mgr.ap_requested'), joined(request.requested_by_name, fmtDate(request.requested_at))],
  ];
  return (
    <DecisionForm
      decision={decision}
      approveLabel={t('cons.rr.approve')}
      approve={() => decideReturnRequest(id, 'approve')}
      reject={(reason) => decideReturnRequest(id, 'reject', reason)}
    >
      <Notice tone="purple" icon="information-outline" text={t('cons.rr.hint')} />
      <FormSection icon="store-outline" title={request.customer_name || NONE}>
        <View>
          {facts.map(([label, value]) => (
            <Pair key={label} none="hide" label={label} value={value} />
          ))}
        </View>
      </FormSection>
      <FormSection icon="package-variant" title={t('mobile.field.rr_goods')}>
        {lines.map((line, i) => (
          <InnerRow
            key={`${line.product_id} ${i}`}
            first={i === 0}
            title={line.product_name || line.sku || NONE}
            value={serverQty(line.qty)}
          />
        ))}
      </FormSection>
    </DecisionForm>
  );
}
