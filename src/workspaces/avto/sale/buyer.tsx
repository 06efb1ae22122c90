import { useTranslation } from 'react-i18next';
import { Field } from '@/ui/form';

type Buyer = { name: string; phone: string };
type Props = {
  value: Buyer;
  onChange: (change: Partial<Buyer>) => void;
  /** Below the phone. */
  hint?: string;
};

/** Who it is for. The phone is what it takes. */
export function BuyerFields({ value, onChange, hint }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <Field label={t('svcA.customer_name')} value={value.name} onChangeText={(name) => onChange({ name })} />
      <Field
        required
        label={t('svcA.phone')}
        keyboardType="phone-pad"
        value={value.phone}
        onChangeText={(phone) => onChange({ phone })}
        helper={hint}
      />
    </>
  );
}
