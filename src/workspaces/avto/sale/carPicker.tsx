import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, StyleSheet, Text, View } from 'react-native';
import { joined, money, unbroken } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useFresh } from '@/ui/useFresh';
import { carTitle, vinTail } from '../cars';
import { avtoErr } from '../errors';
import { km } from '../numbers';
import type { Stage } from '../stages';
import { type AvtoCar, fetchVehicles } from '../vehicles';

type Props = {
  value: string | null | undefined;
  /** Gets the car, also that of a `value` given from the beginning; null once none is chosen. */
  onChange: (car: AvtoCar | null) => void;
  stages?: readonly Stage[];
};

const FOR_SALE: readonly Stage[] = ['for_sale'];
const SLICE = 20; // rows that are drawn at first, and whenever their end comes near

/** The cars that a customer can have. They scroll by themselves, so that the form below stays near. */
export function SaleCarPicker({ value = null, onChange, stages = FOR_SALE }: Props) {
  const { t } = useTranslation();
  const cars = useFresh(() => fetchVehicles({ stages }), {
    question: stages.join(','),
    focus: false,
    errorText: avtoErr,
  });
  const now = useRef({ value, onChange });
  useLayoutEffect(() => {
    now.current = { value, onChange };
  });
  const list = cars.data;
  useEffect(() => {
    const chosen = list?.find((car) => car.id === now.current.value);
    if (chosen) now.current.onChange(chosen);
  }, [list]);
  // It stays the same function, so that what is typed in the form does not draw the rows anew.
  const pick = useCallback((car: AvtoCar) => now.current.onChange(car.id === now.current.value ? null : car), []);
  if (list === null) return <PageState inline error={cars.error} onRetry={() => cars.reload()} />;
  if (list.length === 0) return <Text style={kit.muted}>{t('mobile.avto.no_cars_for_sale')}</Text>;
  return <Cars key={stages.join(',')} cars={list} value={value} pick={pick} />;
}

type CarsProps = { cars: readonly AvtoCar[]; value: string | null; pick: (car: AvtoCar) => void };

function Cars({ cars, value, pick }: CarsProps) {
  const page = useRef<ScrollView>(null);
  const [first] = useState(value); // where the list opens
  const [count, setCount] = useState(() => cars.findIndex((car) => car.id === first) + SLICE);
  const grow = ({ nativeEvent: at }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const left = at.contentSize.height - at.contentOffset.y - at.layoutMeasurement.height;
    if (left < 600 && count < cars.length) setCount(count + SLICE);
  };
  return (
    <ScrollView
      ref={page}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      onScroll={grow}
      scrollEventThrottle={100}
      style={s.box}
    >
      <View accessibilityRole="radiogroup" style={s.rows}>
        {cars.slice(0, count).map((car) => (
          <CarChoice
            key={car.id}
            car={car}
            on={car.id === value}
            pick={pick}
            onPlace={car.id === first ? (y) => page.current?.scrollTo({ y, animated: false }) : undefined}
          />
        ))}
      </View>
    </ScrollView>
  );
}

type ChoiceProps = { car: AvtoCar; on: boolean; pick: (car: AvtoCar) => void; onPlace?: (y: number) => void };

const CarChoice = ({ car, on, pick, onPlace }: ChoiceProps) => (
  <Tap
    role="radio"
    on={on}
    onPress={() => pick(car)}
    onLayout={onPlace && (({ nativeEvent }) => onPlace(nativeEvent.layout.y))}
    style={[kit.card, s.car, on && s.on]}
  >
    <RadioMark on={on} />
    <View style={kit.fill}>
      <View style={s.head}>
        <Text style={[kit.title, kit.fill]} numberOfLines={2}>
          {carTitle(car)}
        </Text>
        <Text style={kit.amount}>{unbroken(money(car.list_price))}</Text>
      </View>
      <Text style={kit.muted}>{joined(vinTail(car), car.colour, km(car.mileage_km))}</Text>
    </View>
  </Tap>
);

const s = StyleSheet.create({
  box: { maxHeight: 330, flexGrow: 0 }, // the last row is cut, which tells that there are more
  rows: { gap: 8 },
  car: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 12,
    paddingVertical: 9,
  },
  head: { flexDirection: 'row', gap: 8 },
  on: { borderColor: colors.primary },
});
