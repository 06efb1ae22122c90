import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchActivePlaces } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { Across, Field, FormSection } from '@/ui/form';
import { qty, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { QtyField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { errText } from '@/workspaces/catalog/errors';
import { differenceOf, placesToAdjust } from '@/workspaces/inventory/adjustment';
import { adjustStock, fetchStockCard, settleAdjustment } from '@/workspaces/inventory/stock';

const whyNot = errText('adjust');

const load = async (id: string) => {
  const [card, active] = await Promise.all([fetchStockCard(id), fetchActivePlaces().catch(() => [])]);
  return { card: (await settleAdjustment(id)) ? await fetchStockCard(id) : card, active };
};

type Params = { product_id?: string; location_id?: string };

export default function AdjustStockScreen() {
  const { product_id = '', location_id } = useParams<Params>();
  return <Adjustment key={product_id} id={product_id} at={location_id} />;
}

/** Puts the stock of one product at one place right: who stands at the shelf types what is there. */
function Adjustment({ id, at }: { id: string; at?: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/manage/inventory/product/[id]', params: { id } });
  const adjusts = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  // `typed` is null until somebody changes the quantity: it then shows what is on record.
  const [form, setForm] = useState({ place: at, typed: null as string | null, reason: 'adjustment', date: '' });
  const set = (change: Partial<typeof form>) => setForm((now) => ({ ...now, ...change }));
  const placeIn = ({ card, active }: Awaited<ReturnType<typeof load>>) =>
    placesToAdjust(card, active).find((one) => one.id === form.place);
  const record = useRecord(() => load(id), {
    focus: false,
    stays: true,
    errorText: whyNot,
    terms: (there) => placeIn(there)?.qty, // the difference counts from there
  });
  const { data } = record;
  if (!data) return <PageState error={record.error} onRetry={async () => record.reload()} />;

  const { product } = data.card;
  const unit = uom(product.unit);
  const places = placesToAdjust(data.card, data.active);
  const place = placeIn(data);
  const difference = place ? differenceOf(form.typed, place.qty) : 0;
  const save = async () => {
    if (!place) return;
    const body = {
      product_id: id,
      location_id: place.id,
      delta: difference,
      reason: form.reason.trim() || 'adjustment',
      doc_date: form.date || businessToday(),
    };
    await record.act('save', () => adjustStock(body, place.name), close);
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!adjusts || !place || !difference}
      error={adjusts ? record.refusal : t('mobile.inv2.no_permission')}
    >
      <FormSection icon="cube-outline" title={product.name_az} subtitle={product.barcode ?? undefined}>
        <DocDateField doc="stock_adjustment" value={form.date} onChange={(date) => set({ date })} disabled={!adjusts} />
        <SelectField
          title={t('mobile.inv2.adjust.location')}
          captioned
          required
          icon="storefront-outline"
          placeholder={t('mobile.inv2.adjust.pick_location')}
          options={places.map((one) => ({ id: one.id, label: `${one.name} · ${qty(one.qty)}` }))}
          selectedId={place?.id}
          onSelect={(id) => adjusts && set({ place: id ?? undefined, typed: null })}
        />
        {place && (
          <>
            <Across>
              <Field label={t('mobile.inv2.adjust.current_qty')} value={`${qty(place.qty)} ${unit}`} editable={false} />
              <QtyField
                label={t('mobile.inv2.adjust.new_qty')}
                required
                value={form.typed ?? qty(place.qty)}
                onChange={(typed) => set({ typed })}
                editable={adjusts}
              />
            </Across>
            <Text style={[kit.strong, { color: colorOf(difference) }]}>
              {`${t('mobile.inv2.adjust.difference')}: ${
                Number.isFinite(difference) ? `${difference > 0 ? '+' : ''}${qty(difference)} ${unit}` : '—'
              }`}
            </Text>
            <Field
              label={t('mobile.inv2.adjust.reason')}
              value={form.reason}
              onChangeText={(reason) => set({ reason })}
              editable={adjusts}
            />
          </>
        )}
      </FormSection>
    </FormScreen>
  );
}

const colorOf = (difference: number) => (difference > 0 ? TINT.green.fg : difference < 0 ? colors.danger : colors.text);
