import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { Across, Field } from '@/ui/form';
import { keepDigits } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useDeliveryText } from '../text';
import type { ImportProfile } from '../wholesale';

export const PROFILE_FIELDS = ['header_row', 'code_col', 'name_col', 'price_col', 'stock_col', 'barcode_col'] as const;

/** As the server gets it: a header may hold blanks, but not at its ends. */
export const ready = ({ header_row, ...columns }: ImportProfile): ImportProfile => ({
  header_row,
  code_col: columns.code_col?.trim() || null,
  name_col: columns.name_col?.trim() || null,
  price_col: columns.price_col?.trim() || null,
  stock_col: columns.stock_col?.trim() || null,
  barcode_col: columns.barcode_col?.trim() || null,
});
export const alike = (a: ImportProfile, b: ImportProfile) =>
  PROFILE_FIELDS.every((name) => (a[name] || null) === (b[name] || null));

type Props = {
  columns: ImportProfile;
  onChange: (columns: ImportProfile) => void;
  onSave: () => void;
  busy: boolean;
  off: boolean;
};

/** In which columns the supplier writes what. */
export function Columns({ columns, onChange, onSave, busy, off }: Props) {
  const { dl, m } = useDeliveryText();
  const { code_col, price_col, stock_col } = ready(columns);
  const typed = (name: (typeof PROFILE_FIELDS)[number], text: string): ImportProfile =>
    name === 'header_row'
      ? { ...columns, header_row: Number(keepDigits(text)) || 1 }
      : { ...columns, [name]: text.trim() ? text : null };
  const field = (name: (typeof PROFILE_FIELDS)[number]) => (
    <Field
      key={name}
      label={dl(`col_${name}`)}
      value={String(columns[name] ?? '')}
      onChangeText={(text) => onChange(typed(name, text))}
      keyboardType={name === 'header_row' ? 'number-pad' : 'default'}
      selectTextOnFocus={name === 'header_row'}
      autoCapitalize="characters"
      autoCorrect={false}
      maxLength={80}
      editable={!off}
    />
  );
  return (
    <Panel title={m('columns_title')}>
      {[0, 2, 4].map((from) => (
        <Across key={from}>{PROFILE_FIELDS.slice(from, from + 2).map(field)}</Across>
      ))}
      <Text style={kit.muted}>{dl('columns_hint')}</Text>
      <Button
        look="soft"
        icon="content-save-outline"
        label={dl('save_columns')}
        busy={busy}
        disabled={!code_col || !price_col || !stock_col}
        onPress={onSave}
      />
    </Panel>
  );
}
