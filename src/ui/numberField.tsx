import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { Field, type FieldProps } from './form';
import {
  isBadAmount,
  isBadMoney,
  isBadNumber,
  isBadQty,
  isNoNumber,
  type Kept,
  keepDigits,
  keepNumber,
} from './numbers';
import { useNumberInput } from './strayCodes';

type NumberFieldProps = Omit<FieldProps, 'value' | 'onChange' | 'onChangeText'> & {
  value: string;
  onChange: (text: string) => void;
};
type DecimalFieldProps = NumberFieldProps &
  Kept & {
    /** What is marked, where the form has a rule of its own. */
    isBad?: (text: string) => boolean;
    /** Outlined only: there is no room for a text, or it stands elsewhere. */
    terse?: boolean;
  };

/** Given `t`, so that a change of language reads the text anew. */
const faultOf = (t: TFunction, isBad: (text: string) => boolean, text: string) =>
  isBad(text) ? t('mobile.crm2.bad_number') : null;

/** A rate, a percentage, a measure: the typed text, marked while it is no number. */
export function DecimalField({
  isBad = isBadNumber,
  onChange,
  comma = 'keep',
  minus,
  decimals,
  terse,
  ...field
}: DecimalFieldProps) {
  const { t } = useTranslation();
  const fault = field.fault ?? faultOf(t, isBad, field.value);
  /** What may mean thousands is marked as it stands: without its last digit it would be another amount. */
  const kept = (text: string) => {
    const whole = keepNumber(text, { comma, minus });
    return isBad(whole) && !isNoNumber(whole) ? whole : keepNumber(text, { comma, minus, decimals });
  };
  const typing = useNumberInput({ ...field, onChange, keep: kept });
  return (
    <Field
      keyboardType={minus ? 'numeric' : 'decimal-pad'} // the second has no minus
      selectTextOnFocus
      {...field}
      {...typing}
      fault={terse && fault ? '' : fault}
    />
  );
}

/** How many, or how much of something. Before it is saved, ask `isBadQty`. */
export const QtyField = (field: DecimalFieldProps) => <DecimalField isBad={isBadQty} {...field} />;

/** An amount of money. Before it is saved, ask `isBadMoney`; `isBadAmount` where `comma` makes it a point. */
export const MoneyField = (field: DecimalFieldProps) => (
  <DecimalField isBad={(field.comma ?? 'keep') === 'keep' ? isBadMoney : isBadAmount} {...field} />
);

/** A code or a whole number: digits only. */
export function DigitField({ onChange, most, ...field }: NumberFieldProps & { most?: number }) {
  const typing = useNumberInput({ ...field, onChange, keep: (text) => keepDigits(text, most) });
  return <Field keyboardType="number-pad" {...field} {...typing} />;
}
