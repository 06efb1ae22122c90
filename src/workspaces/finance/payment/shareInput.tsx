import { StyleSheet } from 'react-native';
import { MoneyField } from '@/ui/numberField';

type Props = { name: string; value: string; onChange: (text: string) => void };

/** The part of a payment that one debt or one branch gets. */
export function ShareInput({ name, value, onChange }: Props) {
  return (
    <MoneyField accessibilityLabel={name} value={value} onChange={onChange} placeholder="0.00" style={styles.input} />
  );
}

const styles = StyleSheet.create({ input: { width: 112, textAlign: 'right' } });
