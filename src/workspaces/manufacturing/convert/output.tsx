import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Across, ToggleRow } from '@/ui/form';
import { DecimalField, MoneyField, QtyField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { ProductField } from '../productField';
import { hasShares, type Method, type OutputForm } from './outputs';

const SHARE = {
  quantity: 'mobile.mfg2.da.share_auto',
  percentage: 'mobile.mfg2.da.share_pct',
  manual: 'mobile.mfg2.da.share_amount',
  market: 'mobile.mfg2.da.share_auto',
} as const;

type Props = {
  /** From 1. */
  no: number;
  line: OutputForm;
  method: Method;
  set: (change: Partial<OutputForm>) => void;
  /** Missing for the only one. */
  onRemove?: () => void;
};

/** Something that a product is taken apart into. */
export function Output({ no, line, method, set, onRemove }: Props) {
  const { t } = useTranslation();
  const title = t('mobile.mfg2.da.output');
  const Share = method === 'manual' ? MoneyField : DecimalField;
  const typed = hasShares(method);
  return (
    <Panel gap={12}>
      <View style={[kit.row, { minHeight: 44 }]}>
        <Text style={[kit.title, kit.fill]}>{`${title} ${no}`}</Text>
        {onRemove && <Bin name={`${t('common.delete')}: ${title} ${no}`} onPress={onRemove} />}
      </View>
      <ToggleRow title={t('mobile.mfg2.da.waste')} value={line.waste} onChange={(waste) => set({ waste })} />
      {!line.waste && <ProductField title={title} value={line.product} onChange={(product) => set({ product })} />}
      <Across>
        <QtyField label={t('mobile.mfg2.da.qty')} value={line.qty} onChange={(qty) => set({ qty })} />
        <View style={{ opacity: typed ? 1 : 0.45 }}>
          <Share label={t(SHARE[method])} value={line.share} onChange={(share) => set({ share })} editable={typed} />
        </View>
      </Across>
    </Panel>
  );
}
