import { useTranslation } from 'react-i18next';
import { Across, Field } from '@/ui/form';

type Props = {
  lot: string;
  /** The last day of use, as it is typed. */
  expiry: string;
  set: (change: { lot?: string; expiry?: string }) => void;
};

/** The batch that finished goods belong to, and how long they keep. */
export function LotFields({ lot, expiry, set }: Props) {
  const { t } = useTranslation();
  return (
    <Across>
      <Field
        label={t('mobile.mfg2.po.lot')}
        selectTextOnFocus
        placeholder={t('mobile.mfg2.po.lot_ph')}
        autoCapitalize="characters"
        value={lot}
        onChangeText={(lot) => set({ lot })}
      />
      <Field
        label={t('mobile.mfg2.po.expiry')}
        placeholder={t('mobile.common.date_ph')}
        keyboardType="numbers-and-punctuation"
        value={expiry}
        onChangeText={(expiry) => set({ expiry })}
      />
    </Across>
  );
}
