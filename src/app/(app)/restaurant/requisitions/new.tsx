import { useTranslation } from 'react-i18next';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { TypedDateField } from '@/ui/typedDateField';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { useProducts } from '@/workspaces/manufacturing/lists';
import { ProductChoice, productLine } from '@/workspaces/manufacturing/productField';
import { restErr } from '@/workspaces/restaurant/errors';
import { goodsFault, goodsOf } from '@/workspaces/restaurant/goods/lines';
import { QtyRows } from '@/workspaces/restaurant/qtyRows';
import { createRequisition } from '@/workspaces/restaurant/requisitions';
import { RestaurantSwitcher } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

/** `needed_by` is null while what is typed is no date. */
const START = { rows: [productLine()], needed_by: '' as string | null, note: '' };

/** Asks the company to buy goods for a restaurant. */
export default function NewRequisition() {
  const { t } = useTranslation();
  const close = useClose('/restaurant/requisitions');
  const place = useRestaurant();
  const products = useProducts().data?.byId;
  const record = useForm(null, () => START, START, { errorText: restErr });
  const { form, set, refuse } = record;
  useAskBack(() => goodsOf(form.rows).length > 0);
  const save = () => {
    if (!place.rid) return refuse(place.whyNone());
    const fault = goodsFault(form.rows);
    if (fault) return refuse(t(fault));
    if (form.needed_by === null) return refuse(t('mobile.rest2.bad_date'));
    const body = {
      restaurant_id: place.rid,
      needed_by: form.needed_by || null,
      note: form.note.trim() || null,
      lines: goodsOf(form.rows).map((line) => ({ ...line, uom: products?.get(line.product_id)?.unit || 'pcs' })),
    };
    return record.act('save', () => createRequisition(body), close);
  };
  return (
    <ProductChoice codes>
      <FormScreen record={record} saveLabel={t('mobile.rest2.req.submit')} onSave={save}>
        <RestaurantSwitcher />
        <FormSection icon="cart-outline" title={t('mobile.rest2.bo.lines')}>
          <QtyRows rows={form.rows} onChange={(rows) => set({ rows })} />
        </FormSection>
        <FormSection>
          <TypedDateField
            label={t('mobile.rest2.req.needed_by')}
            value={form.needed_by}
            onChange={(needed_by) => set({ needed_by })}
            invalidText={t('mobile.rest2.bad_date')}
            placeholder={t('mobile.rest2.date_ph')}
          />
          <Field multiline label={t('mobile.rest2.bo.note')} value={form.note} onChangeText={(note) => set({ note })} />
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
