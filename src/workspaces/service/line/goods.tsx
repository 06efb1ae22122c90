import { useTranslation } from 'react-i18next';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import type { Chosen } from '@/ui/listField';
import { MoneyField, QtyField } from '@/ui/numberField';
import { isBadQty } from '@/ui/numbers';
import { ProductField } from '../fields';
import { typedDec } from '../texts';
import { addMaterial, addPurchase } from '../workOrders';
import { LineScreen, useLine } from './lineScreen';

const qtyOf = (text: string) => typedDec(text, { positive: true, isBad: isBadQty });

/** A product to be issued from stock. */
export function NewMaterial({ id }: { id: string }) {
  const { t } = useTranslation();
  const line = useLine(id, { product: null as Chosen | null, qty: '1', billable: true });
  const { form, set } = line;
  const save = () => {
    const { product, qty, billable } = form;
    if (!product) return line.refuse(t('mobile.svc2.mat.err_product'));
    const planned_qty = qtyOf(qty);
    if (!planned_qty) return line.refuse(t('mobile.svc2.err_qty'));
    return line.save(() => addMaterial(id, { product_id: product.id, planned_qty, billable }));
  };
  return (
    <LineScreen line={line} right="material" onSave={save}>
      <FormSection
        icon="package-variant-closed"
        title={t('mobile.svc2.mat.title')}
        subtitle={t('mobile.svc2.mat.hint')}
      >
        <ProductField required value={form.product} onChange={(product) => set({ product })} />
        <QtyField label={t('mobile.svc2.pur.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
        <ToggleRow
          title={t('mobile.svc2.mat.billable')}
          value={form.billable}
          onChange={(billable) => set({ billable })}
        />
      </FormSection>
    </LineScreen>
  );
}

const PURCHASE = {
  product: null as Chosen | null,
  description: '',
  supplier: '',
  qty: '1',
  cost: '',
  to_stock: false,
  billable: true,
};

/** A part or service bought outside for the job. */
export function NewPurchase({ id }: { id: string }) {
  const { t } = useTranslation();
  const line = useLine(id, PURCHASE);
  const { form, set } = line;
  const { product } = form;
  const save = () => {
    const unit_cost = typedDec(form.cost);
    if (!unit_cost) return line.refuse(t('mobile.svc2.err_amount'));
    const qty = qtyOf(form.qty);
    if (!qty) return line.refuse(t('mobile.svc2.err_qty'));
    return line.save(() =>
      addPurchase(id, {
        product_id: product?.id ?? null,
        description: product ? null : form.description.trim() || null,
        supplier: form.supplier.trim() || null,
        qty,
        unit_cost,
        received_to_stock: product !== null && form.to_stock,
        billable: form.billable,
      }),
    );
  };
  return (
    <LineScreen line={line} right="purchase" onSave={save}>
      <FormSection icon="cart-outline" title={t('mobile.svc2.pur.title')} subtitle={t('mobile.svc2.pur.hint')}>
        <ProductField
          title={t('mobile.svc2.pur.product')}
          none={t('mobile.svc2.pur.free_item')}
          value={product}
          onChange={(next) => set(next ? { product: next } : { product: next, to_stock: false })}
        />
        {!product && (
          <Field
            label={t('mobile.svc2.pur.desc')}
            value={form.description}
            onChangeText={(description) => set({ description })}
          />
        )}
        <Field
          label={t('mobile.svc2.pur.supplier')}
          value={form.supplier}
          onChangeText={(supplier) => set({ supplier })}
        />
        <QtyField label={t('mobile.svc2.pur.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
        <MoneyField
          required
          label={t('mobile.svc2.pur.unit_cost')}
          placeholder="0.00"
          value={form.cost}
          onChange={(cost) => set({ cost })}
        />
        {product && (
          <ToggleRow
            title={t('mobile.svc2.pur.to_stock')}
            value={form.to_stock}
            onChange={(to_stock) => set({ to_stock })}
          />
        )}
        <ToggleRow
          title={t('mobile.svc2.pur.billable')}
          value={form.billable}
          onChange={(billable) => set({ billable })}
        />
      </FormSection>
    </LineScreen>
  );
}
