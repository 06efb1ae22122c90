import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { kit } from '@/ui/styles';
import { Track } from '@/ui/track';

/** How far the agent has come with the order. */
export function Progress({ step }: { step: 1 | 2 }) {
  const { t } = useTranslation();
  return (
    <View style={s.progress}>
      <Text style={kit.muted}>{`${step} / 2 · ${t(`mobile.field.order_step${step}`)}`}</Text>
      <Track share={step / 2} height={6} />
    </View>
  );
}

const s = StyleSheet.create({ progress: { gap: 6 } });
