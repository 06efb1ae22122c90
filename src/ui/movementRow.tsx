import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { money, serverQty } from './format';
import { InnerRow } from './innerRow';
import { kit } from './styles';
import type { Press } from './tap';
import { colors, TINT } from './theme';

type Props = {
  title: string;
  notes: (string | null | undefined)[];
  /** A mark under the notes, such as where the movement comes from. */
  mark?: ReactNode;
  out: boolean;
  quantity: Amount | null;
  price?: Amount | null;
  balance: Amount | null | undefined;
  first: boolean;
  onPress?: Press;
};

/** One movement of goods: what it was, and what it left. */
export function MovementRow({ title, notes, mark, out, quantity, price, balance, first, onPress }: Props) {
  const { t } = useTranslation();
  return (
    <InnerRow
      first={first}
      title={title}
      right={
        <View style={s.end}>
          <Text style={[kit.amount, out ? s.out : s.in]}>
            {(out ? '−' : '+') + serverQty(quantity).replace('-', '')}
          </Text>
          {price != null && <Text style={kit.muted}>{money(price)}</Text>}
          <Text style={kit.muted}>{`${t('mobile.arch3.tl.balance')}: ${serverQty(balance)}`}</Text>
        </View>
      }
      onPress={onPress}
    >
      {notes.filter(Boolean).map((note) => (
        <Text key={note} style={kit.muted} numberOfLines={2}>
          {note}
        </Text>
      ))}
      {mark}
    </InnerRow>
  );
}

const s = StyleSheet.create({
  end: { alignItems: 'flex-end', maxWidth: '48%' },
  in: { color: TINT.green.fg },
  out: { color: colors.danger },
});
