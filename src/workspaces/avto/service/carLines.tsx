import { Text, View } from 'react-native';
import { joined } from '@/ui/format';
import { kit } from '@/ui/styles';
import { km } from '../numbers';
import { vehicleName } from '../serviceKit';
import type { AvtoServiceCar } from '../serviceOrders';

type Props = { car: AvtoServiceCar | null; mileage?: number | null };

/** A car by its name, with its VIN and what it has run. */
export const CarLines = ({ car, mileage }: Props) => (
  <View>
    <Text style={kit.heading}>{vehicleName(car) || '—'}</Text>
    {car && <Text style={kit.muted}>{joined(car.vin && `VIN ${car.vin}`, km(mileage))}</Text>}
  </View>
);
