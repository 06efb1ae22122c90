import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { FieldLabel, FormSection } from '@/ui/form';
import { decimal, joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField, QtyField } from '@/ui/numberField';
import { dotted, isBadMoney, isBadQty } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { createRepacking } from '@/workspaces/manufacturing/conversions';
import { repackingCost } from '@/workspaces/manufacturing/convert/rules';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { useProducts } from '@/workspaces/manufacturing/lists';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';

const START = {
  ...{ source: null as string | null, sourceQty: '1', output: null as string | null, outputQty: '1' },
  ...{ packaging: '0', labor: '0' },
};

/** Puts a product into other packs. */
export default function NewRepacking() {
  const { t } = useTranslation();
  const close = useClose('/manufacturing/repacking');
  const record = useForm(null, () => START, START, { errorText: mfgErr });
  const { form, set, refuse } = record;
  const { source, output } = form;
  const products = useProducts().data?.byId;
  const { total, unit } = repackingCost(form, source ? products?.get(source)?.cost_price : null);
  const save = () => {
    if (!source || !output) return refuse(t('mobile.mfg2.rp.err_products'));
    if ([form.sourceQty, form.outputQty].some(isBadQty)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    if (isBadMoney(form.packaging, form.labor)) return refuse(t('mobile.crm2.bad_number'));
    const input = {
      ...{ source_product_id: source, source_qty: dotted(form.sourceQty) || '1' },
      ...{ output_product_id: output, output_qty: dotted(form.outputQty) || '1' },
      ...{ packaging_cost: dotted(form.packaging) || '0', labor_cost: dotted(form.labor) || '0' },
    };
    return record.act('save', () => createRepacking(input), close);
  };
  return (
    <ProductChoice>
      <FormScreen record={record} saveLabel={t('mobile.mfg2.rp.execute')} onSave={save}>
        <FormSection icon="package-variant-closed" title={t('mobile.mfg2.rp.source')}>
          <ProductField
            required
            title={t('mobile.mfg2.rp.source')}
            value={source}
            onChange={(id) => set({ source: id })}
          />
          <QtyField
            label={t('mobile.mfg2.rp.source_qty')}
            value={form.sourceQty}
            onChange={(sourceQty) => set({ sourceQty })}
          />
        </FormSection>
        <FormSection icon="package-variant" title={t('mobile.mfg2.rp.output')}>
          <ProductField
            required
            title={t('mobile.mfg2.rp.output')}
            value={output}
            onChange={(id) => set({ output: id })}
          />
          <QtyField
            label={t('mobile.mfg2.rp.output_qty')}
            value={form.outputQty}
            onChange={(outputQty) => set({ outputQty })}
          />
        </FormSection>
        <FormSection icon="cash" title={t('mobile.mfg2.rp.costs')}>
          <MoneyField
            label={t('mobile.mfg2.rp.packaging_cost')}
            value={form.packaging}
            onChange={(packaging) => set({ packaging })}
          />
          <MoneyField label={t('mobile.mfg2.rp.labor_cost')} value={form.labor} onChange={(labor) => set({ labor })} />
          <FieldLabel>{t('mobile.mfg2.bom.est_cost')}</FieldLabel>
          <Text style={kit.strong}>
            {joined(money(total), `${t('mobile.mfg2.rp.per_pack')}: ${decimal(unit, 4)} ₼`)}
          </Text>
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
