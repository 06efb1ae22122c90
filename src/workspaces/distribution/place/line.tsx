import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Across } from '@/ui/form';
import { joined, money, qty } from '@/ui/format';
import { MoneyField, QtyField } from '@/ui/numberField';
import { numberOf, roundMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type PlaceLine, worthOf } from './lines';

type Props = {
  line: PlaceLine;
  /** How much of it the warehouse has free; null while nobody knows. */
  free: number | null;
  locked: boolean;
  onChange: (key: string, change: Partial<PlaceLine>) => void;
  onRemove: (key: string) => void;
};

/** One product for the shop: how many, and at what price. */
export function PlaceLineCard({ line, free, locked, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { key, name, sub } = line;
  const there = free === null ? null : `${t('mobile.dist4.form.free')}: ${qty(free)}`;
  const short = free !== null && numberOf(line.qty) > free;
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={2}>
            {name}
          </Text>
          {sub || there ? <Text style={[kit.muted, short && s.short]}>{joined(sub, there)}</Text> : null}
        </View>
        <Text style={kit.amount}>{money(roundMoney(worthOf(line)))}</Text>
        <Bin name={`${t('mobile.mgmt.remove')}: ${name}`} disabled={locked} onPress={() => onRemove(key)} />
      </View>
      <Across>
        <QtyField
          label={t('cons.place.qty')}
          accessibilityLabel={`${name}: ${t('cons.place.qty')}`}
          value={line.qty}
          onChange={(text) => onChange(key, { qty: text })}
          fault={short ? there : undefined}
          editable={!locked}
        />
        <MoneyField
          label={t('mobile.dist4.form.price')}
          accessibilityLabel={`${name}: ${t('mobile.dist4.form.price')}`}
          placeholder={String(line.usualPrice)}
          value={line.price}
          onChange={(price) => onChange(key, { price })}
          editable={!locked}
        />
      </Across>
    </Panel>
  );
}

const s = StyleSheet.create({
  short: { color: colors.danger },
});
