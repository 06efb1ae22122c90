import { StyleSheet, Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { CASH_KINDS, type CashKind } from '@/core/company/moneyPlaces';
import { money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { colors, TINT, type Tone } from '@/ui/theme';

/** How each kind of money place is drawn. */
export const KIND_VISUAL: Record<CashKind, { icon: IconName; tint: Tone }> = {
  drawer: { icon: 'cash-register', tint: 'blue' },
  safe: { icon: 'safe', tint: 'grey' },
  petty_cash: { icon: 'cash', tint: 'green' },
  bank: { icon: 'bank-outline', tint: 'purple' },
  owner_drawings: { icon: 'account-arrow-right-outline', tint: 'pink' },
  other: { icon: 'wallet-outline', tint: 'orange' },
};

/** The places by kind, in the usual order; kinds that the app does not know yet stand under "other". */
export const byKind = <T extends { kind: string }>(places: readonly T[]): { kind: CashKind; places: T[] }[] =>
  CASH_KINDS.map((kind) => ({
    kind,
    places: places.filter((place) => (CASH_KINDS.find((one) => one === place.kind) ?? 'other') === kind),
  })).filter((group) => group.places.length > 0);

export const signed = (amount: Amount, comesIn: boolean) => `${comesIn ? '+' : '−'}${money(amount)}`;
export const flowColor = (comesIn: boolean) => (comesIn ? TINT.green.fg : colors.danger);

/** Money that came in or went out. */
export const Flow = ({ amount, comesIn }: { amount: Amount; comesIn: boolean }) => (
  <Text style={[kit.amount, styles.flow, { color: flowColor(comesIn) }]}>{signed(amount, comesIn)}</Text>
);

const styles = StyleSheet.create({ flow: { textAlign: 'right' } });
