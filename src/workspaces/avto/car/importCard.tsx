import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { joined } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { Track } from '@/ui/track';
import { alertText, carTitle, vinTail } from '../cars';
import type { ImportCar } from '../shipments';
import { StagePill } from './carLine';

/** A car on its way: where it is, how far it has come, and what is wrong. */
export function ImportCard({ car }: { car: ImportCar }) {
  const { t } = useTranslation();
  const router = useRouter();
  const late = car.alerts.length > 0;
  return (
    <Tap
      onPress={() => router.navigate({ pathname: '/avto/car/[id]', params: { id: car.id } })}
      style={[kit.card, s.card, late && s.late]}
    >
      <View style={s.line}>
        <Text style={[kit.title, s.name]} numberOfLines={2}>
          {carTitle(car)}
        </Text>
        <StagePill stage={car.stage} />
      </View>
      <Text style={kit.muted}>
        {joined(`VIN ${vinTail(car)}`, car.source_country, t('mobile.avto.in_stage_days', { n: car.days_in_stage }))}
      </Text>
      <View style={s.line}>
        <View style={kit.fill}>
          <Track share={car.progress / 100} />
        </View>
        <Text style={kit.muted}>{`${car.progress}%`}</Text>
      </View>
      <Text style={kit.muted}>{`${t('avto.docs')}: ${car.docs_received}/${car.docs_total}`}</Text>
      {late && <Text style={kit.error}>{joined(...car.alerts.map((alert) => alertText(t, alert)))}</Text>}
    </Tap>
  );
}

const s = StyleSheet.create({
  card: { gap: 6, padding: 14 },
  late: { borderColor: colors.dangerBorder, backgroundColor: TINT.red.bg },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flexShrink: 1, flexGrow: 1 },
});
