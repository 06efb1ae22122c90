/*
 * Shows a sheet in which one way of paying for an order is picked, and hands the choice to the
 * caller only on confirming. Two pieces of state carry it: the chosen way and the typed amount. At
 * each render partOf turns the typed text, the total and the least payment into an amount or null,
 * and null blocks the button while a part payment is chosen.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { money, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { partOf } from './deliveryRules';

/**
 * Way is what the sheet offers, DeliveryChoice what the caller receives. A part payment is no kind
 * of its own there: it goes out as cash with its own amount.
 */
type Way = 'credit' | 'cash' | 'card' | 'part';
export type DeliveryChoice = { kind: 'credit' } | { kind: 'pay'; method: 'cash' | 'card'; amount: number };

type OptionProps = { title: string; sub?: string; chosen: boolean; onPress: () => void };

const Option = ({ title, sub, chosen, onPress }: OptionProps) => (
  <Tap role="radio" on={chosen} onPress={onPress} style={[s.option, chosen && s.chosen]}>
    <View style={kit.fill}>
      <Text style={kit.title}>{title}</Text>
      {sub && <Text style={kit.muted}>{sub}</Text>}
    </View>
    {chosen && <Icon name="check" size={22} color={colors.primary} />}
  </Tap>
);

type Props = {
  visible: boolean;
  total: number;
  /** The least that the server wants paid; nothing then goes on credit as a whole. */
  minPay: number | null;
  note: string | null;
  onClose: () => void;
  onConfirm: (choice: DeliveryChoice) => void;
};

/** How an order is paid for as it changes hands. Closed and opened again, it keeps what was chosen. */
export function DeliverSheet({ visible, total, minPay, note, onClose, onConfirm }: Props) {
  const { t } = useTranslation();
  const pays = total > 0; // gifts alone cost nothing
  // A least payment counts only when there is something to pay. With a total of 0 credit is
  // therefore the one option on offer, whatever minPay says.
  const limited = minPay !== null && pays;
  // The starting values of both states are taken at mount only, so minPay has to be known by then.
  const [way, setWay] = useState<Way>(limited ? 'cash' : 'credit');
  // A least payment of 5 stands in the field as "5.00" from the start; null or 0 leaves it empty.
  const [typed, setTyped] = useState(minPay ? minPay.toFixed(2) : '');
  const part = partOf(typed, total, minPay);
  const amount = money(total);

  // For a total of 20, card gives a card payment of 20, and a part of 5 gives a cash payment of 5.
  // A part that is null falls through and confirms nothing, in line with the disabled button.
  const confirm = () => {
    if (way === 'credit') return onConfirm({ kind: 'credit' });
    if (way !== 'part') return onConfirm({ kind: 'pay', method: way, amount: total });
    if (part !== null) return onConfirm({ kind: 'pay', method: 'cash', amount: part });
  };
  // A press changes only the way, so a typed amount is still there after a switch to cash and
  // back.
  const option = (one: Way, title: string, sub?: string) => (
    <Option title={title} sub={sub} chosen={way === one} onPress={() => setWay(one)} />
  );
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.deliver.q_title', { amount: unbroken(amount) })}
      onClose={onClose}
      foot={
        <Button
          size="l"
          label={t('mobile.deliver.confirm')}
          disabled={way === 'part' && part === null}
          onPress={confirm}
        />
      }
    >
      {note && <Notice tone="red" text={note} />}
      {!limited && option('credit', t('mobile.deliver.credit'), t('mobile.deliver.credit_sub'))}
      {pays && (
        <>
          {option('cash', t('mobile.deliver.cash', { amount }))}
          {option('card', t('mobile.deliver.card', { amount }))}
          {option('part', t('mobile.deliver.part'), t('mobile.deliver.part_sub'))}
        </>
      )}
      {way === 'part' && (
        <MoneyField
          autoFocus
          accessibilityLabel={t('mobile.deliver.amount')}
          placeholder={t('mobile.deliver.amount')}
          value={typed}
          onChange={setTyped}
        />
      )}
    </BottomSheet>
  );
}

/**
 * The chosen style comes after option in the style array, so its border colour wins over the one
 * from kit.card.
 */
const s = StyleSheet.create({
  option: { ...kit.card, ...kit.row, minHeight: 52, borderRadius: 14, paddingHorizontal: 14, paddingVertical: 8 },
  chosen: { borderColor: colors.primary },
});
