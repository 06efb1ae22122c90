import { useTranslation } from 'react-i18next';
import { Across, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty, num } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { ChoiceField } from '@/workspaces/manufacturing/choiceField';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { createReorderRule, type ReorderRuleInput } from '@/workspaces/manufacturing/mrp';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';

type Form = Omit<ReorderRuleInput, 'product_id'> & { product_id: string | null };
const START: Form = { product_id: null, location_id: null, min_level: '', max_level: '', preferred_supplier_id: null };

/** Below how much of a product is ordered, and up to how much. */
export default function ReorderRuleForm() {
  const { t } = useTranslation();
  const close = useClose('/manufacturing/mrp');
  const record = useForm(null, () => START, START, { errorText: mfgErr });
  const { form, set } = record;
  const { product_id } = form;
  const save = () => {
    const [min_level, max_level] = [dotted(form.min_level), dotted(form.max_level)];
    if (!product_id || !min_level || !max_level) return record.refuse(t('mobile.mfg2.m1.mrp.err_fields'));
    if ([form.min_level, form.max_level].some(isBadQty)) return record.refuse(t('mobile.mfg2.errors.bad_qty'));
    if (!(num(max_level) > num(min_level))) return record.refuse(t('mobile.mfg2.w3.max_gt_min'));
    return record.act('save', () => createReorderRule({ ...form, product_id, min_level, max_level }), close);
  };
  return (
    <ProductChoice>
      <FormScreen record={record} saveLabel={t('common.save')} onSave={save}>
        <FormSection icon="chart-timeline-variant" title={t('mobile.mfg2.m1.mrp.rules')}>
          <ProductField
            required
            title={t('mobile.mfg2.po.product')}
            value={product_id}
            onChange={(id) => set({ product_id: id })}
          />
          <ChoiceField
            from="places"
            title={t('mobile.mfg2.w3.warehouse')}
            none={t('mobile.mfg2.m1.mrp.all_wh')}
            value={form.location_id}
            onChange={(location_id) => set({ location_id })}
          />
          <Across>
            <QtyField
              required
              label={t('mobile.mfg2.m1.mrp.min')}
              value={form.min_level}
              onChange={(min_level) => set({ min_level })}
            />
            <QtyField
              required
              label={t('mobile.mfg2.m1.mrp.max')}
              value={form.max_level}
              onChange={(max_level) => set({ max_level })}
            />
          </Across>
          <ChoiceField
            from="suppliers"
            title={t('mobile.mfg2.m1.po.pick_supplier')}
            none="—"
            value={form.preferred_supplier_id}
            onChange={(preferred_supplier_id) => set({ preferred_supplier_id })}
          />
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
