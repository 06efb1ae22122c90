import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDateTime, NONE, serverQty } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { OrderButton } from '../openOrder';
import type { QualityCheck } from '../qualityChecks';
import { RESULT_TONE } from './specs';

/** What is checked, and how. */
export function CheckFacts({ check }: { check: QualityCheck }) {
  const { t } = useTranslation();
  const type = codeText('mobile.mfg2.qual.ptype.', check.point_type);
  return (
    <Panel>
      <Pill label={codeText('mobile.mfg2.qual.result.', check.result)} tone={toneOf(RESULT_TONE, check.result)} />
      <Pair label={t('mobile.mfg2.qual.point')} value={check.point_name || type} />
      <Pair label={t('mobile.mfg2.qual.type')} value={type} />
      <Pair label={t('mobile.mfg2.qual.product')} value={check.product_name} none="—" />
      <Pair label={t('mobile.mfg2.qual.lot')} value={check.lot_no} none="—" />
      <Pair label={t('mobile.mfg2.qual.order')} value={check.po_no} none="—" />
      <Pair label={t('mobile.mfg2.qual.supplier')} value={check.supplier_name} none="hide" />
      <Pair label={t('mobile.mfg2.qual.created')} value={fmtDateTime(check.created_at)} />
      {check.po_qc_hold && <Pair label={t('mobile.mfg2.qual.qc_hold')} value={t('mobile.mfg2.qual.qc_hold_on')} />}
      {check.instructions && <Text style={kit.text}>{check.instructions}</Text>}
      <OrderButton id={check.po_id} no={check.po_no} />
    </Panel>
  );
}

/** Who has decided, and what follows from it. */
export function DecisionFacts({
  check: { checked_by_name, checked_at, qty, ncr_id, ncr_no },
}: {
  check: QualityCheck;
}) {
  const { t } = useTranslation();
  const router = useRouter();
  const opens = useMenuAllowed()('/manufacturing/quality/ncr'); // an operator decides, too
  const ncr = t('mobile.mfg2.qual.open_ncr', { no: ncr_no ?? '' });
  return (
    <Panel title={t('mobile.mfg2.qual.decision_title')}>
      <Text style={kit.text}>
        {t('mobile.mfg2.qual.decided_by', { name: checked_by_name || NONE, at: fmtDateTime(checked_at) })}
      </Text>
      <Pair label={t('mobile.mfg2.qual.qty')} value={serverQty(qty)} />
      {ncr_id && !opens && <Text style={kit.text}>{ncr}</Text>}
      {ncr_id && opens && (
        <Button
          look="soft"
          tone="red"
          leads
          icon="alert-octagon-outline"
          label={ncr}
          onPress={() => router.navigate({ pathname: '/manufacturing/quality/ncr/[id]', params: { id: ncr_id } })}
        />
      )}
    </Panel>
  );
}
