import { useTranslation } from 'react-i18next';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { ChoiceField } from '@/workspaces/manufacturing/choiceField';
import { ProductChoice, productLine } from '@/workspaces/manufacturing/productField';
import { restErr } from '@/workspaces/restaurant/errors';
import { goodsFault, goodsOf } from '@/workspaces/restaurant/goods/lines';
import { QtyRows } from '@/workspaces/restaurant/qtyRows';
import { RestaurantSwitcher } from '@/workspaces/restaurant/restaurantPage';
import { createTransfer } from '@/workspaces/restaurant/stock';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const START = { from: null as string | null, to: null as string | null, rows: [productLine()] };

/** Carries goods from one store to another. */
export default function NewTransfer() {
  const { t } = useTranslation();
  const close = useClose('/restaurant/transfers');
  const place = useRestaurant();
  const record = useForm(null, () => START, START, { errorText: restErr });
  const { form, set, refuse } = record;
  useAskBack(() => goodsOf(form.rows).length > 0);
  const save = () => {
    const { from, to, rows } = form;
    if (!place.rid) return refuse(place.whyNone());
    if (!from || !to) return refuse(t('mobile.rest2.tr.err_loc'));
    const fault = goodsFault(rows);
    if (fault) return refuse(t(fault));
    const body = { restaurant_id: place.rid, from_location_id: from, to_location_id: to, lines: goodsOf(rows) };
    return record.act('save', () => createTransfer(body), close);
  };
  const end = (name: 'from' | 'to') => (
    <ChoiceField
      required
      from="places"
      title={t(`mobile.rest2.tr.${name}`)}
      value={form[name]}
      onChange={(id) => set({ [name]: id })}
    />
  );
  return (
    <ProductChoice codes>
      <FormScreen record={record} saveLabel={t('mobile.rest2.tr.transfer')} onSave={save}>
        <RestaurantSwitcher />
        <FormSection icon="swap-horizontal" title={t('mobile.rest2.tr.stores')}>
          {end('from')}
          {end('to')}
        </FormSection>
        <FormSection icon="package-variant-closed" title={t('mobile.rest2.bo.lines')}>
          <QtyRows rows={form.rows} onChange={(rows) => set({ rows })} />
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
