import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { joined, NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useOpenOrder } from '../openOrder';
import type { LotTrace } from '../traces';
import { LotChip, Nothing, Source } from './parts';

/** A lot of a material: who brought it, and what was made of it. */
export function MaterialLot({ trace: { backward, used_in } }: { trace: LotTrace }) {
  const { t } = useTranslation();
  const openOrder = useOpenOrder();
  return (
    <>
      <Panel title={t('mobile.mfg4.trace.supplier_receipt')}>
        {backward.length === 0 && <Nothing text={t('mobile.mfg4.trace.no_receipt')} />}
        {backward.map((source, i) => (
          <Source key={`${i} ${source.grn_no}`} source={source} first={i === 0} />
        ))}
      </Panel>
      <Panel title={t('mobile.mfg4.trace.used_in')}>
        {used_in.length === 0 && <Nothing text={t('mobile.mfg4.trace.not_used')} />}
        {used_in.map(({ po_id, po_no, product_name, qty, fg_lots }, i) => (
          <View key={`${i} ${po_id}`} style={i > 0 && kit.divided}>
            <InnerRow
              first
              title={joined(po_no, product_name || NONE)}
              value={serverQty(qty)}
              onPress={openOrder(po_id)}
            />
            <View style={[kit.wrap, { paddingBottom: 10 }]}>
              {fg_lots.length === 0 && <Nothing text={t('mobile.mfg4.trace.no_fg_lots')} />}
              {fg_lots.map((lot) => (
                <LotChip key={lot} lot={lot} />
              ))}
            </View>
          </View>
        ))}
      </Panel>
    </>
  );
}
