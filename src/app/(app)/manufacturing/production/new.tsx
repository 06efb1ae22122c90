import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, FormSection } from '@/ui/form';
import { decimal, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty, num, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchBoms } from '@/workspaces/manufacturing/boms';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { chosenBom, PRIORITIES, usableBoms } from '@/workspaces/manufacturing/order/rules';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';
import { createProductionOrder, type ProductionOrder } from '@/workspaces/manufacturing/productionOrders';

const START = {
  product_id: null as string | null,
  bom_id: null as string | null,
  qty: '1',
  priority: '3',
  /** Null while what is typed is no date. */
  due: '' as string | null,
  start: '' as string | null,
};

/** Plans to make so much of a product. */
export default function NewProductionOrder() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const record = useForm(null, () => START, START, { errorText: mfgErr });
  const { form, set, refuse } = record;
  const { product_id } = form;
  const recipes = useFresh(product_id ? async () => usableBoms(await fetchBoms({ product_id })) : null, {
    question: product_id ?? '',
    focus: false,
    errorText: mfgErr,
  });
  const boms = product_id ? (recipes.data ?? []) : [];
  const bom = chosenBom(boms, form.bom_id);
  const cost = bom?.estimated_cost_per_unit ?? null;
  const save = () => {
    const { due, start } = form;
    if (!product_id) return refuse(t('mobile.mfg2.po.err_no_product'));
    if (!(num(form.qty) > 0) || isBadQty(form.qty)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    if (due === null) return refuse(t('mobile.mfg2.bad_date'));
    if (start === null) return refuse(t('mobile.mfg2.w3.bad_datetime'));
    if (!recipes.data) return refuse(recipes.error ?? t('mobile.mfg2.po.recipes_loading'));
    const input = {
      ...{ product_id, planned_qty: dotted(form.qty), bom_id: bom?.id ?? null, priority: Number(form.priority) },
      ...{ due_date: due || null, planned_start: start || null },
    };
    return record.act(
      'save',
      () => createProductionOrder(input),
      ({ id }: Pick<ProductionOrder, 'id'>) =>
        leave(() => router.replace({ pathname: '/manufacturing/production/[id]', params: { id } })),
    );
  };
  return (
    <ProductChoice>
      <FormScreen record={record} saveLabel={t('mobile.mfg2.po.create')} onSave={save}>
        <FormSection
          icon="package-variant-closed"
          title={t('mobile.mfg2.po.product')}
          subtitle={t('mobile.mfg2.po.new_hint')}
        >
          <ProductField
            required
            title={t('mobile.mfg2.po.product')}
            value={product_id}
            onChange={(id) => {
              refuse(null); // it may have been about the other product
              set({ product_id: id, bom_id: null });
            }}
          />
          {(boms.length > 1 || (product_id && recipes.error)) && (
            <>
              <ListField
                list={recipes}
                captioned
                icon="file-tree-outline"
                title={t('mobile.mfg2.po.recipe')}
                options={boms.map(({ id, name, version, is_default }) => ({
                  id,
                  label: `${name} · v${version}${is_default ? ` (${t('mobile.mfg2.bom.default')})` : ''}`,
                }))}
                selectedId={bom?.id}
                onSelect={(bom_id) => set({ bom_id })}
              />
              <Text style={kit.muted}>{t('mobile.mfg2.po.recipe_hint')}</Text>
            </>
          )}
          <QtyField
            required
            label={t('mobile.mfg2.po.planned_qty')}
            value={form.qty}
            onChange={(qty) => set({ qty })}
          />
          {cost !== null && (
            <Text style={kit.muted}>
              {t('mobile.mfg2.po.material_batch', {
                batch: money(Number(cost) * numberOf(form.qty)),
                unit: `${decimal(cost, 4)} ₼`,
              })}
            </Text>
          )}
        </FormSection>
        <FormSection icon="calendar-clock" title={t('mobile.mfg2.po.planning')}>
          <ChoiceChips
            label={t('mobile.mfg2.po.priority')}
            options={PRIORITIES}
            selected={form.priority}
            onSelect={(priority) => set({ priority })}
            labelOf={(priority) => codeText('mobile.mfg2.prio.', priority)}
          />
          <TypedDateField
            withTime
            label={t('mobile.mfg2.ord.plan.planned_start')}
            value={form.start}
            onChange={(start) => set({ start })}
            invalidText={t('mobile.mfg2.w3.bad_datetime')}
          />
          <TypedDateField
            label={t('mobile.mfg2.po.due_date')}
            value={form.due}
            onChange={(due) => set({ due })}
            invalidText={t('mobile.mfg2.bad_date')}
          />
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
