import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import {
  deleteProduct,
  fetchCostMethod,
  fetchPriceHistory,
  fetchProductCost,
  fetchProductRecord,
  saveProduct,
} from '@/core/catalog';
import { fetchUoms } from '@/core/company/units';
import { hasPerm, useAuthStore } from '@/core/session';
import { useUiHidden } from '@/core/uiLayout';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Icon, type IconName } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { errText } from '../errors';
import { LabelPrintSheet } from '../label/printSheet';
import { ProductPhoto } from '../productPhoto';
import {
  altIncomplete,
  hasBadNumber,
  newDraft,
  type ProductDraft,
  productBody,
  productDraft,
  promoFault,
  reorderFault,
  weighedFault,
} from './draft';
import { BasicSection, GroupingSection, PlacePricesSection, PricingSection } from './mainSections';
import {
  CostSection,
  PromotionSection,
  type PurchasePriceRow,
  ReorderSection,
  ScaleSection,
  SecondUnitSection,
} from './ruleSections';
import { useOptions } from './useOptions';

const whyNot = errText('product');
const ONCE = { focus: false };

/** With the units, by which a record without the id of its own is found. */
const load = async (id: string) => {
  const [record, units] = await Promise.all([fetchProductRecord(id), fetchUoms().catch(() => [])]);
  return { record, there: productDraft(record, units) };
};
type Loaded = Awaited<ReturnType<typeof load>>;
const toForm = ({ there }: Loaded): ProductDraft => ({ ...there, location_prices: {} });

/** What the card shows of a product besides. It goes on without it. */
function useMore(id: string | undefined, seesCost: boolean) {
  const costs = id && seesCost;
  const method = useFresh(costs ? () => fetchCostMethod(id) : null, ONCE).data;
  const cost = useFresh(costs ? () => fetchProductCost<{ purchase_prices?: PurchasePriceRow[] }>(id) : null, ONCE);
  const history = useFresh(id ? () => fetchPriceHistory(id) : null, ONCE).data ?? [];
  return {
    setsCost: seesCost && (method === null || method === 'avco'),
    prices: cost.data?.purchase_prices ?? [],
    history: history.filter((row) => seesCost || row.field !== 'cost_price'),
  };
}

type MoreRowProps = { icon: IconName; title: string; first?: boolean; onPress: () => void };

const MoreRow = ({ icon, ...row }: MoreRowProps) => (
  <InnerRow
    {...row}
    lead={<Icon name={icon} size={22} color={colors.primary} />}
    right={<Icon name="chevron-right" size={22} color={colors.textMuted} />}
  />
);

export function ProductForm({ id, initialBarcode }: { id?: string; initialBarcode?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const hidden = useUiHidden('product');
  const options = useOptions();
  const seesCost = hasPerm(claims, 'inventory.cost.view');
  const { setsCost, prices, history } = useMore(id, seesCost);
  const record = useForm(id ? () => load(id) : null, toForm, newDraft(initialBarcode), {
    errorText: whyNot,
    terms: (now) => ({ ...toForm(now), cost: null }), // each delivery changes it
  });
  const { data: loaded, form, set, refuse } = record;
  const close = useClose('/manage/inventory/catalog');
  useAskBack(record.isChanged); // some 30 fields
  const [printing, setPrinting] = useState(false);

  const pieces = options.units.find((u) => u.active && u.code === 'pcs')?.id ?? null;
  const draft = { ...form, uom_id: form.uom_id ?? (id ? null : pieces) };
  const section = { draft, set };

  const named = draft.name_az.trim() !== '';
  const ready = named && !promoFault(draft) && !weighedFault(draft) && !reorderFault(draft);
  const save = () => {
    if (!draft.uom_id) return refuse(t('mobile.inv2.product.unit_required'));
    if (altIncomplete(draft)) return refuse(t('mobile.inv2.product.alt_incomplete'));
    if (hasBadNumber(draft, setsCost)) return refuse(t('mobile.crm2.bad_number'));
    return record.act(
      'save',
      (now: Loaded | null) => saveProduct(id, productBody(draft, now?.there ?? null, options.units, setsCost)),
      close,
    );
  };
  const remove = async (id: string) => {
    const sure = await ask({
      title: t('mobile.products.delete_confirm_title'),
      message: t('mobile.products.delete_confirm_message'),
      yes: t('mobile.products.delete'),
      danger: true,
    });
    if (sure) await record.act('delete', () => deleteProduct(id), close);
  };

  const showsHistory = id && history.length > 0 && !hidden('section.price_history');

  return (
    <>
      <FormScreen
        saveLabel={t('mobile.products.save')}
        onSave={save}
        record={record}
        disabled={!ready}
        onDelete={id ? () => remove(id) : undefined}
        deleteLabel={t('mobile.products.delete')}
      >
        {id && loaded && (
          <ProductPhoto
            productId={id}
            imageUrl={(loaded.record.image_url as string) || null}
            onChanged={(image_url) => record.setData({ ...loaded, record: { ...loaded.record, image_url } })}
          />
        )}
        <BasicSection {...section} options={options} onError={(e) => refuse(whyNot(e, 'barcode'))} />
        <GroupingSection {...section} options={options} />
        <PricingSection {...section} options={options} />
        <PlacePricesSection {...section} options={options} there={loaded?.there.location_prices ?? {}} />
        {seesCost && <CostSection {...section} id={id} editable={setsCost} prices={prices} />}
        <SecondUnitSection {...section} options={options} />
        <ScaleSection {...section} />
        <PromotionSection {...section} />
        <ReorderSection {...section} />
        <FormSection icon="cog-outline" title={t('mobile.mgmt.status')} subtitle={t('mobile.mgmt.status_sub')}>
          <ToggleRow
            title={t('mobile.products.active')}
            subtitle={t('mobile.mgmt.active_sub')}
            value={draft.active}
            onChange={(active) => set({ active })}
          />
          {loaded && (
            <Text style={kit.muted}>
              {t('mobile.inv2.product.stamps', {
                created: fmtDateTime(loaded.record.created_at as string | null),
                updated: fmtDateTime(loaded.record.updated_at as string | null),
              })}
            </Text>
          )}
        </FormSection>
        {id && hasPerm(claims, 'stock.adjust') && (
          <Button
            look="soft"
            size="l"
            leads
            icon="pencil-outline"
            label={t('mobile.inv2.adjust.title')}
            onPress={() => router.navigate({ pathname: '/manage/inventory/adjust', params: { product_id: id } })}
          />
        )}
        {id && (
          <FormSection icon="link-variant" title={t('mobile.inv2.product.more_title')}>
            <MoreRow
              first
              icon="map-marker-outline"
              title={t('mobile.inv2.product.more_stock')}
              onPress={() => router.navigate({ pathname: '/manage/inventory/product/[id]', params: { id } })}
            />
            <MoreRow
              icon="swap-horizontal"
              title={t('mobile.inv2.product.more_movements')}
              onPress={() =>
                router.navigate({
                  pathname: '/manage/inventory/catalog/movements/[id]',
                  params: { id, name: draft.name_az },
                })
              }
            />
            {hasPerm(claims, 'catalog.read', 'sales.read') && (
              <MoreRow
                icon="archive-outline"
                title={t('mobile.inv2.product.more_archive')}
                onPress={() =>
                  router.navigate({
                    pathname: '/manage/inventory/catalog/archive/[id]',
                    params: { id, name: draft.name_az },
                  })
                }
              />
            )}
            <MoreRow
              icon="printer-outline"
              title={t('mobile.inv2.product.more_label')}
              onPress={() => setPrinting(true)}
            />
          </FormSection>
        )}
        {showsHistory && (
          <FormSection icon="history" title={t('mobile.inv2.product.price_history')}>
            {history.map((row, i) => (
              <InnerRow
                key={`${row.changed_at}|${row.field}`}
                first={i === 0}
                title={codeText('mobile.inv2.product.ph_', row.field)}
                sub={fmtDateTime(row.changed_at)}
                value={`${money(row.old_value)} → ${money(row.new_value)}`}
              />
            ))}
          </FormSection>
        )}
      </FormScreen>
      {id && printing && <LabelPrintSheet productIds={[id]} onClose={() => setPrinting(false)} />}
    </>
  );
}
