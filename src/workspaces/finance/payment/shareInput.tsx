import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { Field } from '@/ui/form';
import { isBadShare } from './split';

type Props = { name: string; value: string; onChange: (text: string) => void; disabled?: boolean };

/** The part of a payment that one debt or one branch gets. */
export function ShareInput({ name, value, onChange, disabled }: Props) {
  const { t } = useTranslation();
  return (
    <Field
      accessibilityLabel={name}
      value={value}
      onChangeText={onChange}
      fault={isBadShare(value) ? t('mobile.crm2.bad_number') : null}
      keyboardType="decimal-pad"
      placeholder="0.00"
      selectTextOnFocus
      editable={!disabled}
      style={styles.input}
    />
  );
}

const styles = StyleSheet.create({ input: { width: 112, textAlign: 'right' } });
