import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { kit } from '@/ui/styles';
import { findCoupon } from '../pricing';
import type { Promotion } from '../till';

type Props = {
  visible: boolean;
  promotions: readonly Promotion[];
  /** The name of the coupon of this sale. */
  applied: string | null;
  hasCoupon: boolean;
  onApply: (coupon: Promotion) => void;
  onRemove: () => void;
  onClose: () => void;
};

export function CouponSheet({ visible, onClose, ...entry }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} title={t('mobile.pos2.coupon.title')} onClose={onClose}>
      <Entry {...entry} onClose={onClose} />
    </BottomSheet>
  );
}

function Entry({ promotions, applied, hasCoupon, onApply, onRemove, onClose }: Omit<Props, 'visible'>) {
  const { t } = useTranslation();
  const [code, setCode] = useState('');
  const [unknown, setUnknown] = useState(false);
  const apply = () => {
    const coupon = findCoupon(code, promotions);
    if (!coupon) return setUnknown(code.trim() !== '');
    onApply(coupon);
    onClose();
  };
  return (
    <View style={{ gap: 12 }}>
      {applied && <Text style={kit.text}>{t('mobile.pos2.coupon.applied', { name: applied })}</Text>}
      <Field
        value={code}
        onChangeText={(text) => {
          setCode(text);
          setUnknown(false);
        }}
        placeholder={t('mobile.pos2.coupon.placeholder')}
        accessibilityLabel={t('mobile.pos2.coupon.placeholder')}
        autoCapitalize="characters"
        autoCorrect={false}
        autoFocus
        returnKeyType="done"
        onSubmitEditing={apply}
      />
      {unknown && <ErrorLine text={t('mobile.pos2.coupon.invalid')} />}
      <SheetFoot>
        <Button size="l" label={t('mobile.pos2.coupon.apply')} disabled={code.trim() === ''} onPress={apply} />
        {hasCoupon && (
          <Button
            size="l"
            look="soft"
            label={t('mobile.pos2.coupon.remove')}
            onPress={() => {
              onRemove();
              onClose();
            }}
          />
        )}
      </SheetFoot>
    </View>
  );
}
