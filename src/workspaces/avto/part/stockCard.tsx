import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { joined, NONE, serverQty } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { type AvtoPart, type PartStock, setBin } from '../parts';
import { plainCapitals } from '../reception/draft';

export type PartActs = {
  busy: string | null;
  act: (name: string, work: () => Promise<unknown>, after?: () => void) => Promise<unknown>;
};

/** Where the part lies, how much of it is free, and in which bin. */
export function StockCard({ part, record }: { part: AvtoPart; record: PartActs }) {
  const { t } = useTranslation();
  const [edited, setEdited] = useState<{ place: string; bin: string } | null>(null);
  const { stock, reserved, on_order, min_qty, max_qty } = part;
  const save = (place: string, bin: string) =>
    record.act(
      'bin',
      () => setBin(part.id, place, bin.trim() || null),
      () => setEdited(null),
    );
  const limits = min_qty !== null && `${t('partsA.min_max')}: ${serverQty(min_qty)} / ${serverQty(max_qty)}`;
  return (
    <Panel title={t('partsA.stock_title')}>
      {stock.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
      {stock.map((line) => (
        <View key={line.location_id} style={s.place}>
          <PlaceLine line={line} />
          {edited?.place === line.location_id ? (
            <Locked on={record.busy !== null}>
              <View style={kit.row}>
                <View style={kit.fill}>
                  <Field
                    autoFocus
                    accessibilityLabel={t('partsA.bin')}
                    placeholder="A-01-3"
                    autoCapitalize="characters"
                    autoCorrect={false}
                    value={edited.bin}
                    onChangeText={(bin) => setEdited({ ...edited, bin: plainCapitals(bin) })}
                  />
                </View>
                <Button
                  label={t('avto.save')}
                  busy={record.busy === 'bin'}
                  onPress={() => save(line.location_id, edited.bin)}
                />
              </View>
            </Locked>
          ) : (
            <Tap onPress={() => setEdited({ place: line.location_id, bin: line.bin ?? '' })}>
              <Text style={kit.link}>{joined(`${t('partsA.bin')}: ${line.bin || NONE}`, t('avto.edit'))}</Text>
            </Tap>
          )}
        </View>
      ))}
      <Text style={kit.muted}>
        {joined(
          `${t('partsA.reserved')}: ${serverQty(reserved)}`,
          `${t('partsA.on_order')}: ${serverQty(on_order)}`,
          limits,
        )}
      </Text>
    </Panel>
  );
}

function PlaceLine({ line: { location, on_hand, reserved, available } }: { line: PartStock }) {
  const { t } = useTranslation();
  return (
    <Pair
      label={location}
      sub={joined(`${t('partsA.stock')} ${serverQty(on_hand)}`, `${t('partsA.reserved')} ${serverQty(reserved)}`)}
      value={serverQty(available)}
      bold="value"
      color={numberOf(available) > 0 ? TINT.green.fg : colors.danger}
    />
  );
}

const s = StyleSheet.create({ place: { gap: 4, paddingBottom: 6 } });
