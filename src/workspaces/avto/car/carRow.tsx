import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { joined, money, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { carTitle, vinTail } from '../cars';
import type { AvtoCar } from '../vehicles';
import { StagePill } from './carLine';
import { CarPhoto } from './carPhoto';

export const marginInk = (margin: string | number) => ({ color: TINT[Number(margin) < 0 ? 'red' : 'green'].fg });

/** A car on the stock board. */
export function CarRow({ car }: { car: AvtoCar }) {
  const { t } = useTranslation();
  const router = useRouter();
  const price = car.sold_price ?? car.list_price;
  return (
    <Tap
      onPress={() => router.navigate({ pathname: '/avto/car/[id]', params: { id: car.id } })}
      style={[kit.card, s.row]}
    >
      <CarPhoto vehicleId={car.id} fileId={car.cover_photo_id} style={s.photo} />
      <View style={s.texts}>
        <Text style={kit.title} numberOfLines={2}>
          {carTitle(car)}
        </Text>
        <Text style={kit.muted} numberOfLines={1}>
          {joined(vinTail(car), car.plate, car.stock_no)}
        </Text>
        <View style={s.line}>
          <StagePill stage={car.stage} />
          <Text style={kit.muted}>{t('avto.days_n', { n: car.days_in_stock })}</Text>
        </View>
        <Text style={price === null ? kit.muted : kit.amount} numberOfLines={2}>
          {price === null ? t('mobile.avto.no_list_price') : money(price)}
        </Text>
        {car.landed_cost !== null && (
          <Text style={kit.muted}>{unbroken(`${t('mobile.avto.cost_short')} ${money(car.landed_cost)}`)}</Text>
        )}
        {car.margin !== null && (
          <Text style={[kit.muted, marginInk(car.margin)]}>{unbroken(`${t('avto.margin')} ${money(car.margin)}`)}</Text>
        )}
      </View>
      <Icon name="chevron-right" size={22} color={colors.textMuted} />
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.row, padding: 12 },
  photo: { width: 84, height: 72, borderRadius: 12 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
});
