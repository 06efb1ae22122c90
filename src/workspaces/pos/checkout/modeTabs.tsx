import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import type { Mode } from './tender';

const MODE_TEXT = {
  cash: 'mobile.pos2.pay_cash',
  card: 'mobile.pos2.pay_card',
  credit: 'mobile.pos2.pay_credit',
  partner: 'mobile.pos2.pay_partner_credit',
  internal: 'mobile.pos2.pay_internal_credit',
  split: 'mobile.pos2.pay_split',
} as const;

type Props = { modes: readonly Mode[]; value: Mode; onChange: (mode: Mode) => void };

/** The ways to pay, all in view and in little room: the keypad has to fit below them. */
export function ModeTabs({ modes, value, onChange }: Props) {
  const { t } = useTranslation();
  const rows = modes.length > 4 ? [modes.slice(0, 3), modes.slice(3)] : [modes];
  return (
    <View>
      {rows.map((row) => (
        <ChipSet
          key={row[0]}
          look="segment"
          tabs
          options={row}
          value={value}
          onChange={onChange}
          labelOf={(mode) => t(MODE_TEXT[mode])}
        />
      ))}
    </View>
  );
}
