import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Field } from '@/ui/form';
import { fromList } from '@/ui/listRecordForm';
import { DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { fonts } from '@/ui/theme';
import { useForm } from '@/ui/useRecord';
import { taxErr } from '../errors';
import { FormSheet } from '../formSheet';
import { type DeclarationLine, fetchDeclLines, saveDeclLine } from '../mapping';

const formOf = ({ line_code, label, sort_order, active }: DeclarationLine) => ({
  line_code,
  label,
  order: String(sort_order),
  active,
});

type Props = { line: DeclarationLine; onClose: () => void; onSaved: () => void };

export function LineSheet({ line, onClose, onSaved }: Props) {
  const { t } = useTranslation();
  const record = useForm(() => fromList(fetchDeclLines(), line.id), formOf, formOf(line), { errorText: taxErr });
  const { form, set } = record;
  const [line_code, label] = [form.line_code.trim(), form.label.trim()];
  const save = () => {
    const body = { line_code, label, sort_order: Number(form.order) || 0, active: form.active };
    return record.act('save', () => saveDeclLine(line.id, body), onSaved);
  };
  return (
    <FormSheet
      title={codeText('tax.code.', line.tax_code)}
      record={record}
      disabled={!line_code || !label}
      onSave={save}
      onClose={onClose}
    >
      <Field
        required
        label={t('tax.line_code')}
        value={form.line_code}
        onChangeText={(text) => set({ line_code: text })}
      />
      <Field
        required
        multiline
        label={t('tax.line_label')}
        value={form.label}
        onChangeText={(text) => set({ label: text })}
      />
      <DigitField label={t('tax.order')} value={form.order} onChange={(order) => set({ order })} />
      <Text style={kit.muted}>
        {`${t('tax.source')}: `}
        <Text style={fonts.mono}>{line.source_key}</Text>
      </Text>
    </FormSheet>
  );
}
