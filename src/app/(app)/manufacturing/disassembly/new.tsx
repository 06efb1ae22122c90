import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChoiceChips, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { createDisassembly } from '@/workspaces/manufacturing/conversions';
import { Output } from '@/workspaces/manufacturing/convert/output';
import {
  emptyOutput,
  filledOutputs,
  isBadOutput,
  METHODS,
  type Method,
  type OutputForm,
  outputsOf,
} from '@/workspaces/manufacturing/convert/outputs';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';

const START = {
  ...{ source: null as string | null, qty: '1', method: 'quantity' as Method },
  outputs: [emptyOutput(), emptyOutput()],
};

/** Takes a product apart into others, and waste. */
export default function NewDisassembly() {
  const { t } = useTranslation();
  const close = useClose('/manufacturing/disassembly');
  const record = useForm(null, () => START, START, { errorText: mfgErr });
  const { form, set, refuse } = record;
  const { source, qty, method, outputs } = form;
  useAskBack(() => filledOutputs(outputs).length > 0);
  const patch = (key: string, change: Partial<OutputForm>) =>
    set({ outputs: outputs.map((line) => (line.key === key ? { ...line, ...change } : line)) });
  const save = () => {
    if (!source) return refuse(t('mobile.mfg2.da.err_source'));
    const lines = filledOutputs(outputs);
    if (lines.length === 0) return refuse(t('mobile.mfg2.da.err_outputs'));
    if (isBadQty(qty) || lines.some((line) => isBadOutput(method, line))) return refuse(t('mobile.crm2.bad_number'));
    const input = {
      ...{ source_product_id: source, source_qty: dotted(qty) || '1' },
      ...{ allocation_method: method, outputs: outputsOf(method, lines) },
    };
    return record.act('save', () => createDisassembly(input), close);
  };
  return (
    <ProductChoice>
      <FormScreen record={record} saveLabel={t('mobile.mfg2.da.execute')} onSave={save}>
        <FormSection icon="package-variant-closed" title={t('mobile.mfg2.da.source')}>
          <ProductField
            required
            title={t('mobile.mfg2.da.source')}
            value={source}
            onChange={(id) => set({ source: id })}
          />
          <QtyField label={t('mobile.mfg2.da.source_qty')} value={qty} onChange={(text) => set({ qty: text })} />
          <ChoiceChips
            label={t('mobile.mfg2.da.method')}
            options={METHODS}
            selected={method}
            onSelect={(way) => set({ method: way })}
            labelOf={(way) => codeText('mobile.mfg2.alloc.', way)}
          />
          <Text style={kit.muted}>{t('mobile.mfg2.da.share_hint')}</Text>
        </FormSection>
        {outputs.map((line, i) => (
          <Output
            key={line.key}
            no={i + 1}
            line={line}
            method={method}
            set={(change) => patch(line.key, change)}
            onRemove={
              outputs.length > 1 ? () => set({ outputs: outputs.filter(({ key }) => key !== line.key) }) : undefined
            }
          />
        ))}
        <Button
          look="soft"
          icon="plus"
          label={t('mobile.mfg2.da.add_output')}
          onPress={() => set({ outputs: [...outputs, emptyOutput()] })}
        />
      </FormScreen>
    </ProductChoice>
  );
}
