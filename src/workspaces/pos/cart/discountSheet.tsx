import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { minus, money } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type DiscountSpec, discountAmount, isOverCap } from '../pricing';

/** "−10%" or "−5,00 ₼". */
export const discountLabel = ({ type, value }: DiscountSpec) => (type === 'pct' ? `−${value}%` : `−${money(value)}`);

type Props = {
  visible: boolean;
  title: string;
  /** The amount that is discounted. */
  gross: number;
  initial: DiscountSpec | null;
  /** The most that this user may give, in percent. */
  cap: number | null;
  onSave: (discount: DiscountSpec | null) => void;
  onClose: () => void;
};

export function DiscountSheet({ visible, title, onClose, ...entry }: Props) {
  return (
    <BottomSheet visible={visible} title={title} onClose={onClose}>
      <Entry {...entry} onClose={onClose} />
    </BottomSheet>
  );
}

function Entry({ gross, initial, cap, onSave, onClose }: Omit<Props, 'visible' | 'title'>) {
  const { t } = useTranslation();
  const [type, setType] = useState(initial?.type ?? 'pct');
  const [text, setText] = useState(initial ? String(initial.value) : '');
  const entry: DiscountSpec = { type, value: numberOf(text) };
  const over = isOverCap(entry, gross, cap);
  const save = (discount: DiscountSpec | null) => {
    onSave(discount);
    onClose();
  };
  return (
    <View style={{ gap: 12 }}>
      <ChipSet
        options={['pct', 'amt'] as const}
        value={type}
        onChange={setType}
        labelOf={(one) => t(`mobile.pos2.discount_${one}`)}
        look="segment"
      />
      <MoneyField
        value={text}
        onChange={setText}
        placeholder="0"
        accessibilityLabel={t('mobile.pos2.discount')}
        autoFocus
        style={over && { borderColor: colors.danger }}
      />
      <Pair label={t('mobile.pos2.discount_preview')} value={minus(discountAmount(gross, entry))} />
      {cap !== null && Number.isFinite(cap) && (
        <Text style={over ? kit.error : kit.muted}>
          {t(over ? 'mobile.pos2.discount_over_cap' : 'mobile.pos2.discount_cap_hint', { cap })}
        </Text>
      )}
      <SheetFoot>
        <Button
          size="l"
          label={t('mobile.pos2.save')}
          disabled={over || isBadMoney(text)}
          onPress={() => save(entry.value > 0 ? entry : null)}
        />
        {initial && <Button size="l" look="soft" label={t('mobile.pos2.discount_remove')} onPress={() => save(null)} />}
      </SheetFoot>
    </View>
  );
}
