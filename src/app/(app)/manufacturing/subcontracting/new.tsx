import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, FormSection } from '@/ui/form';
import { money, NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField, QtyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import { useAskBack } from '@/ui/useAskBack';
import { useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { ChoiceField } from '@/workspaces/manufacturing/choiceField';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { ProductChoice, ProductField, ProductQtyLines } from '@/workspaces/manufacturing/productField';
import { bodyOf, faultOf, START } from '@/workspaces/manufacturing/subcontract/form';
import { createSubcontract } from '@/workspaces/manufacturing/subcontracts';

/** Has somebody else make a product. */
export default function NewSubcontract() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const record = useForm(null, () => START, START, { errorText: mfgErr });
  const { form, set } = record;
  useAskBack(() => form.lines.some((line) => line.product_id));
  const service = numberOf(form.qty) * numberOf(form.price);
  const save = () => {
    const fault = faultOf(form);
    if (fault) return record.refuse(t(fault));
    return record.act(
      'save',
      () => createSubcontract(bodyOf(form)),
      ({ id }) => leave(() => router.replace({ pathname: '/manufacturing/subcontracting/[id]', params: { id } })),
    );
  };
  const place = (name: 'source' | 'vendor' | 'fg') => (
    <ChoiceField
      from="places"
      none={NONE}
      title={t(`mobile.mfg2.ctl.sc.${name}_location`)}
      value={form[name]}
      onChange={(id) => set({ [name]: id })}
    />
  );
  return (
    <ProductChoice>
      <FormScreen record={record} saveLabel={t('mobile.mfg2.ctl.sc.create')} onSave={save}>
        <FormSection icon="truck-outline" title={t('mobile.mfg2.ctl.sc.new_title')}>
          <ChoiceField
            required
            from="suppliers"
            title={t('mobile.mfg2.ctl.sc.supplier')}
            value={form.supplier}
            onChange={(supplier) => set({ supplier })}
          />
          <ProductField
            required
            title={t('mobile.mfg2.ctl.product')}
            value={form.product}
            onChange={(product) => set({ product })}
          />
          <QtyField required label={t('mobile.mfg2.ctl.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
          <MoneyField
            label={t('mobile.mfg2.ctl.sc.service_price')}
            value={form.price}
            onChange={(price) => set({ price })}
          />
          {service > 0 && (
            <Text style={kit.muted}>{`${t('mobile.mfg2.ctl.sc.service_total')}: ${money(service)}`}</Text>
          )}
          {place('source')}
          {place('vendor')}
          {place('fg')}
          <TypedDateField
            label={t('mobile.mfg2.ctl.sc.due_date')}
            value={form.due}
            onChange={(due) => set({ due })}
            invalidText={t('mobile.mfg2.bad_date')}
          />
          <Field
            multiline
            label={t('mobile.mfg2.ctl.sc.notes')}
            value={form.notes}
            onChangeText={(notes) => set({ notes })}
          />
        </FormSection>
        <FormSection icon="package-variant" title={t('mobile.mfg2.ctl.sc.materials')}>
          {form.lines.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.ctl.sc.materials_from_bom')}</Text>}
          <ProductQtyLines
            lines={form.lines}
            onChange={(lines) => set({ lines })}
            productLabel={t('mobile.mfg2.ctl.sc.material')}
            qtyLabel={t('mobile.mfg2.ctl.qty')}
            addLabel={t('mobile.mfg2.ctl.sc.add_material')}
          />
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
