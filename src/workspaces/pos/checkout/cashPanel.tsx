import type { Dispatch, SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useUiHidden } from '@/core/uiLayout';
import { OneChip } from '@/ui/chipSet';
import { FitText } from '@/ui/fitText';
import { money, moneyWhole } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Keypad } from '@/ui/keypad';
import { amountOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { press, suggestedTenders } from './tender';

type Props = { due: number; value: string; onChange: Dispatch<SetStateAction<string>> };

/** What the customer hands over, and what he gets back. */
export function CashPanel({ due, value, onChange }: Props) {
  const { t } = useTranslation();
  const isHidden = useUiHidden('pos');
  const received = amountOf(value);
  const difference = received - due;
  const short = value !== '' && difference < -0.001;
  return (
    <View style={s.panel}>
      <View style={[kit.card, s.received]}>
        <Text style={[kit.muted, kit.fill]}>{t('mobile.pos.cash_received')}</Text>
        <FitText style={[s.amount, value === '' && { color: colors.textMuted }]}>{money(received)}</FitText>
        <Tap name={t('mobile.crm2.clear')} disabled={value === ''} onPress={() => onChange('')}>
          <Icon name="close-circle" size={26} color={value === '' ? colors.border : colors.textMuted} />
        </Tap>
      </View>
      {!isHidden('section.quick_amounts') && (
        <View style={s.notes}>
          {suggestedTenders(due).map((amount) => (
            <OneChip
              key={amount}
              look="pill"
              label={moneyWhole(amount)}
              on={received === amount}
              onPress={() => onChange(amount.toFixed(2))}
            />
          ))}
        </View>
      )}
      <Pair
        bold="both"
        label={t(short ? 'mobile.pos.still_due' : 'mobile.pos.change')}
        value={money(value === '' ? 0 : Math.abs(difference))}
        color={short ? colors.danger : undefined}
      />
      <Keypad corner="." onKey={(key) => onChange((typed) => press(typed, key))} />
    </View>
  );
}

const s = StyleSheet.create({
  panel: { gap: 8 },
  received: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 48, paddingHorizontal: 12 },
  amount: { ...kit.amount, fontSize: 24, flexShrink: 1 },
  notes: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
