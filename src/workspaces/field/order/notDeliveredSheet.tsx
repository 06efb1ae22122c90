import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ChoiceChips, Field } from '@/ui/form';
import { kit } from '@/ui/styles';

const REASONS = ['nd_absent', 'nd_closed', 'nd_refused', 'nd_short', 'nd_other'] as const;

type Props = {
  visible: boolean;
  busy: boolean;
  onClose: () => void;
  onDone: (reason: string, action: 'tomorrow' | 'cancel') => void;
};

/** Why an order did not change hands, and what becomes of it. */
export function NotDeliveredSheet({ visible, busy, onClose, onDone }: Props) {
  const { t } = useTranslation();
  const [code, setCode] = useState<(typeof REASONS)[number]>('nd_absent');
  const [typed, setTyped] = useState('');
  const reason = code === 'nd_other' ? typed.trim() : t(`mobile.deliver.${code}`);
  const off = busy || !reason;
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.deliver.nd_title')}
      onClose={onClose}
      foot={
        <View style={s.foot}>
          <Button
            size="l"
            look="soft"
            tone="red"
            style={s.cancel}
            label={t('mobile.deliver.nd_cancel')}
            disabled={off}
            onPress={() => onDone(reason, 'cancel')}
          />
          <Button
            size="l"
            style={s.tomorrow}
            label={t('mobile.deliver.nd_tomorrow')}
            disabled={off}
            onPress={() => onDone(reason, 'tomorrow')}
          />
        </View>
      }
    >
      <ChoiceChips options={REASONS} selected={code} onSelect={setCode} labelOf={(one) => t(`mobile.deliver.${one}`)} />
      {code === 'nd_other' && (
        <Field
          autoFocus
          multiline
          accessibilityLabel={t('mobile.deliver.nd_other_ph')}
          placeholder={t('mobile.deliver.nd_other_ph')}
          value={typed}
          onChangeText={setTyped}
        />
      )}
      <Text style={kit.muted}>{t('mobile.deliver.nd_hint')}</Text>
    </BottomSheet>
  );
}

const s = StyleSheet.create({
  foot: { flexDirection: 'row', gap: 10 },
  cancel: { flexGrow: 1, flexBasis: 108, paddingHorizontal: 8 },
  tomorrow: { flexGrow: 2, flexBasis: 150 },
});
