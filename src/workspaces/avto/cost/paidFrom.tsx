import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips } from '@/ui/form';
import { DecimalField } from '@/ui/numberField';
import { dotted, isBadNumber, num } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import type { PaidFrom } from '../costs';

// What a car, a cost or a buy-back is paid with.

const PAID_CHOICES = ['owed', 'cash', 'card', 'transfer'] as const;
export type PaidChoice = (typeof PAID_CHOICES)[number];
/** As it is sent: null for what is still owed. */
export const paidAccount = (choice: PaidChoice): PaidFrom => (choice === 'owed' ? null : choice);

type PaidProps = { value: PaidChoice; onChange: (choice: PaidChoice) => void; hint?: boolean };

export function PaidFromField({ value, onChange, hint }: PaidProps) {
  const { t } = useTranslation();
  return (
    <View style={{ gap: 6 }}>
      <ChoiceChips
        label={t('avto.paid_from')}
        options={PAID_CHOICES}
        selected={value}
        onSelect={onChange}
        labelOf={(choice) => codeText('avto.paid_', choice)}
      />
      {hint && <Text style={kit.muted}>{t('avto.paid_hint')}</Text>}
    </View>
  );
}

const isManat = (currency: string) => currency === 'AZN';
/** Whether a rate that shows is no rate. None at all is fine: the company's own then counts. */
export const isBadRate = (currency: string, rate: string): boolean =>
  !isManat(currency) && rate.trim() !== '' && (isBadNumber(rate) || !(num(rate) > 0));
/** The rate as it is sent; null where none was typed, or none is needed. */
export const rateOf = (currency: string, rate: string): string | null =>
  isManat(currency) ? null : dotted(rate) || null;

type CurrencyProps<C extends string> = {
  options: readonly C[];
  value: C;
  onChange: (currency: C) => void;
  rate: string;
  onRate: (rate: string) => void;
  /** What counts where no rate is typed. */
  placeholder?: string;
};

/** The currency of an amount, and its rate where it has one. Before it is sent, ask `isBadRate`. */
export function CurrencyField<C extends string>({
  options,
  value,
  onChange,
  rate,
  onRate,
  placeholder,
}: CurrencyProps<C>) {
  const { t } = useTranslation();
  const choose = (next: C) => {
    if (next === value) return;
    onChange(next);
    onRate(''); // the one typed was the other currency's
  };
  return (
    <>
      <ChoiceChips label={t('avto.currency')} options={options} selected={value} onSelect={choose} />
      {!isManat(value) && (
        <DecimalField
          label={t('avto.rate_hint', { c: value })}
          value={rate}
          onChange={onRate}
          placeholder={placeholder}
          isBad={(text) => isBadRate(value, text)}
        />
      )}
    </>
  );
}
