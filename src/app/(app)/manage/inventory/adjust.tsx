import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchActivePlaces } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { Across, Field, FormSection } from '@/ui/form';
import { qty, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { errText } from '@/workspaces/catalog/errors';
import { differenceOf, placesToAdjust } from '@/workspaces/inventory/adjustment';
import { adjustStock, fetchStockCard, type ProductStockCard, settleAdjustment } from '@/workspaces/inventory/stock';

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
  const { data, error: failed, busy: loading, reload } = useFresh(() => load(id), { focus: false, errorText: whyNot });
  const { busy, error, run } = useAction(whyNot);
  useStay(busy !== null);
  // `typed` is null until somebody changes the quantity: it then shows what is on record.
  const [form, setForm] = useState({ place: at, typed: null as string | null, reason: 'adjustment', date: '' });
  const set = (change: Partial<typeof form>) => setForm((now) => ({ ...now, ...change }));
  const [outdated, setOutdated] = useState<ProductStockCard | null>(null);
  if (!data) return <PageState error={failed} onRetry={async () => reload()} />;

  const { product } = data.card;
  const unit = uom(product.unit);
  const places = placesToAdjust(data.card, data.active);
  const place = places.find((one) => one.id === form.place);
  const difference = place ? differenceOf(form.typed, place.qty) : 0;
  const mustReload = outdated === data.card;
  const locked = busy !== null || !adjusts;

  const save = () =>
    run('save', async () => {
      if (!place) return;
      try {
        const body = {
          product_id: id,
          location_id: place.id,
          delta: difference,
          reason: form.reason.trim() || 'adjustment',
          doc_date: form.date || businessToday(),
        };
        await adjustStock(body, place.name);
      } catch (e) {
        // What is on record may have changed, by this very try: the difference counts from what it is now.
        setOutdated(data.card);
        reload();
        throw e;
      }
      close();
    });
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      saving={busy !== null}
      disabled={!adjusts || !place || !difference || mustReload}
      error={adjusts ? error : t('mobile.inv2.no_permission')}
    >
      <FormSection icon="cube-outline" title={product.name_az} subtitle={product.barcode ?? undefined}>
        <DocDateField doc="stock_adjustment" value={form.date} onChange={(date) => set({ date })} disabled={locked} />
        <SelectField
          title={t('mobile.inv2.adjust.location')}
          captioned
          required
          icon="storefront-outline"
          placeholder={t('mobile.inv2.adjust.pick_location')}
          options={places.map((one) => ({ id: one.id, label: `${one.name} · ${qty(one.qty)}` }))}
          selectedId={place?.id}
          onSelect={(id) => !locked && set({ place: id ?? undefined, typed: null })}
        />
        {place && (
          <>
            <Across>
              <Field label={t('mobile.inv2.adjust.current_qty')} value={`${qty(place.qty)} ${unit}`} editable={false} />
              <DecimalField
                label={t('mobile.inv2.adjust.new_qty')}
                required
                value={form.typed ?? qty(place.qty)}
                onChange={(typed) => set({ typed })}
                editable={!locked}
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
              editable={!locked}
            />
          </>
        )}
        {mustReload && (
          <Button look="soft" icon="refresh" label={t('common.retry')} busy={loading} onPress={() => reload()} />
        )}
      </FormSection>
    </FormScreen>
  );
}

const colorOf = (difference: number) => (difference > 0 ? TINT.green.fg : difference < 0 ? colors.danger : colors.text);
