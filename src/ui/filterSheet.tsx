import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { Button } from './button';
import { kit } from './styles';

type Props = { visible: boolean; onClose: () => void; onClear: () => void; children?: ReactNode };

/** The filters of a list. Each takes effect as soon as it changes; clearing leaves the sheet open. */
export function FilterSheet({ visible, onClose, onClear, children }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.mgmt.filters')}
      onClose={onClose}
      most="85%"
      foot={
        <View style={s.foot}>
          <Button look="soft" size="l" label={t('mobile.inv2.f.clear')} onPress={onClear} style={s.clear} />
          <Button size="l" label={t('mobile.inv2.f.done')} onPress={onClose} style={s.done} />
        </View>
      }
    >
      {children}
    </BottomSheet>
  );
}

export const FilterField = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={s.field}>
    <Text style={kit.muted}>{label}</Text>
    {children}
  </View>
);

const s = StyleSheet.create({
  foot: { flexDirection: 'row', gap: 10 },
  clear: { flex: 1 },
  done: { flex: 2 },
  field: { gap: 6 },
});
