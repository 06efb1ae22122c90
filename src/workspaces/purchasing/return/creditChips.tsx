import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips } from '@/ui/form';
import { kit } from '@/ui/styles';

export const CREDITS = ['advance', 'cash'] as const;
export type Credit = (typeof CREDITS)[number];

type Props = { value: Credit; onChange: (credit: Credit) => void };

/** Whether the supplier keeps the money for later goods or gives it back. */
export function CreditChips({ value, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <ChoiceChips
        options={CREDITS}
        selected={value}
        onSelect={onChange}
        labelOf={(one) => t(`mobile.pur2.ret.credit_${one}`)}
      />
      <Text style={kit.muted}>{t(`mobile.pur2.ret.credit_${value}_hint`)}</Text>
    </>
  );
}
