import { useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { Locked } from '@/ui/formScreen';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { changeSeats, deleteTable, fetchTables, type RestaurantTable, rotateTableQr } from '../tables';
import { type RowPage, useRowStep } from '../useRowStep';
import { changedSeats } from './rules';

type Props = { restaurant: string; table: RestaurantTable; first: boolean };

/** A table for those who only look. */
export function TableRow({ table, first }: Omit<Props, 'restaurant'>) {
  const { t } = useTranslation();
  return (
    <View style={[s.row, !first && kit.divided]}>
      <Text style={[kit.title, kit.fill]}>{table.code}</Text>
      <Text style={kit.text}>{t('mobile.rest2.seats', { count: table.capacity })}</Text>
    </View>
  );
}

/** The same with what a manager can change. */
export function ManagedTable({ restaurant, table, first, page }: Props & { page: RowPage }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { id, code, capacity, qr_token } = table;
  // A colleague may have put a newer code on the table, which nobody means to close.
  const isAsSeen = async (signal: AbortSignal, action: string) =>
    action !== 'qr' ||
    (await fetchTables(restaurant, signal)).some((one) => one.id === id && one.qr_token === qr_token);
  const { busy, act } = useRowStep(page, table, isAsSeen);
  const seating = useRowStep(page, table); // starts when the field is left, often by pressing one of the buttons
  const [typed, setTyped] = useState<string | null>(null);

  const saveSeats = () => {
    if (typed === null) return;
    const seats = changedSeats(typed);
    if (seats === null) return; // it stays there, marked
    if (seats === capacity) return setTyped(null);
    return seating.act(
      'seats',
      () => changeSeats(restaurant, id, seats),
      () => setTyped(null),
    );
  };
  // Who goes back with the cursor still in the field has entered it, too.
  useEffect(() => (typed === null ? undefined : navigation.addListener('beforeRemove', saveSeats)));

  const renew = async () => {
    const agreed = await ask({
      title: t('mobile.rest2.floor.qr_new'),
      message: t('mobile.rest2.floor.qr_new_confirm'),
      yes: t('mobile.rest2.floor.qr_new'),
      danger: true,
    });
    if (agreed) await act('qr', () => rotateTableQr(restaurant, table));
  };
  const remove = async () => {
    const agreed = await ask({
      title: t('mobile.rest2.floor.del_table'),
      message: t('mobile.rest2.floor.del_table_confirm', { code }),
      yes: t('mobile.rest2.delete'),
      danger: true,
    });
    if (agreed) await act('delete', () => deleteTable({ id, restaurant_id: restaurant }));
  };
  return (
    <View style={[s.row, !first && kit.divided]}>
      <Text style={[kit.title, s.code]}>{code}</Text>
      <View style={s.controls}>
        <Field
          accessibilityLabel={`${code}: ${t('mobile.rest2.floor.capacity')}`}
          value={typed ?? String(capacity)}
          onChangeText={setTyped}
          onBlur={saveSeats}
          editable={seating.busy === null}
          keyboardType="number-pad"
          selectTextOnFocus
          maxLength={4}
          fault={typed !== null && changedSeats(typed) === null ? '' : null}
          style={s.seats}
        />
        <Text style={kit.muted}>{t('mobile.rest2.floor.persons')}</Text>
        <Locked on={busy !== null}>
          {qr_token && <Square icon="qrcode" name={`${code}: ${t('mobile.rest2.floor.qr_new')}`} onPress={renew} />}
          <Bin name={`${code}: ${t('mobile.rest2.floor.del_table')}`} onPress={remove} />
        </Locked>
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8, minHeight: 52, paddingVertical: 4 },
  code: { flexGrow: 1, flexShrink: 1 }, // a long one has a line of its own
  controls: { flexDirection: 'row', alignItems: 'center', gap: 8, marginLeft: 'auto' },
  seats: { width: 58, textAlign: 'center' },
});
