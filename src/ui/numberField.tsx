import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { Field, type FieldProps } from './form';
import { isBadMoney, isBadNumber, type Kept, keepDigits, keepNumber } from './numbers';

type NumberFieldProps = Omit<FieldProps, 'value' | 'onChange' | 'onChangeText'> & {
  value: string;
  onChange: (text: string) => void;
};
type DecimalFieldProps = NumberFieldProps & Kept;

/** Given `t`, so that a change of language reads the text anew. */
const faultOf = (t: TFunction, isBad: (text: string) => boolean, text: string) =>
  isBad(text) ? t('mobile.crm2.bad_number') : null;

function Typed({
  isBad,
  onChange,
  comma = 'keep',
  minus,
  decimals,
  ...field
}: DecimalFieldProps & { isBad: typeof isBadNumber }) {
  const { t } = useTranslation();
  return (
    <Field
      keyboardType="decimal-pad"
      selectTextOnFocus
      {...field}
      fault={field.fault ?? faultOf(t, isBad, field.value)}
      onChangeText={(text) => onChange(keepNumber(text, { comma, minus, decimals }))}
    />
  );
}

/** A quantity, a rate, a percentage: the typed text, marked while it is no number. */
export const DecimalField = (field: DecimalFieldProps) => <Typed {...field} isBad={isBadNumber} />;

/** An amount of money. */
export const MoneyField = (field: DecimalFieldProps) => <Typed {...field} isBad={isBadMoney} />;

/** A code or a whole number: digits only. */
export const DigitField = ({ onChange, ...field }: NumberFieldProps) => (
  <Field keyboardType="number-pad" {...field} onChangeText={(text) => onChange(keepDigits(text))} />
);
