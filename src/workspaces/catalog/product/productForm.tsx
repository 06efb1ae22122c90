import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import {
  deleteProduct,
  fetchCostMethod,
  fetchPriceHistory,
  fetchProductCost,
  fetchProductRecord,
  type PriceChange,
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
import { dec } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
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

type Loaded = { draft: ProductDraft; imageUrl: string | null; created: string | null; updated: string | null };

const whyNot = errText('product');

/** What the server keeps of a product, beside the card's own draft. */
function useLoaded(id: string | undefined, seesCost: boolean) {
  const [loaded, setLoaded] = useState<Loaded | null>(null);
  const [loadError, setLoadError] = useState<string | null>(null);
  const [cost, setCost] = useState({ text: '', baseline: '' });
  const [method, setMethod] = useState<string | null>(null);
  const [prices, setPrices] = useState<PurchasePriceRow[]>([]);
  const [history, setHistory] = useState<PriceChange[]>([]);

  useEffect(() => {
    if (!id) return;
    const ignore = () => {}; // the card goes on without it
    Promise.all([fetchProductRecord(id), fetchUoms().catch(() => [])]).then(
      ([record, units]) => {
        const text = dec(record.cost_price);
        setCost({ text, baseline: text });
        setLoaded({
          draft: productDraft(record, units),
          imageUrl: (record.image_url as string) || null,
          created: record.created_at as string | null,
          updated: record.updated_at as string | null,
        });
      },
      (e) => setLoadError(whyNot(e)),
    );
    fetchPriceHistory(id).then(setHistory, ignore);
    if (!seesCost) return;
    fetchCostMethod(id).then(setMethod, ignore);
    fetchProductCost<{ purchase_prices?: PurchasePriceRow[] }>(id).then(
      (c) => setPrices(c.purchase_prices ?? []),
      ignore,
    );
  }, [id, seesCost]);

  const editable = method === null || method === 'avco';
  const shownHistory = history.filter((row) => seesCost || row.field !== 'cost_price');
  return { loaded, loadError, setLoaded, cost: { ...cost, editable }, setCost, prices, history: shownHistory };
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
  const { loaded, loadError, setLoaded, cost, setCost, prices, history } = useLoaded(id, seesCost);
  const [draft, setDraft] = useState<ProductDraft | null>(id ? null : newDraft(initialBarcode));
  const { busy, error: message, setError: setMessage, run } = useAction(whyNot);
  const close = useClose('/manage/inventory/catalog');
  const [printing, setPrinting] = useState(false);

  if (id && loaded && !draft) setDraft(loaded.draft);
  const pieces = options.units.find((u) => u.active && u.code === 'pcs')?.id;
  if (!id && draft && !draft.uom_id && pieces) setDraft({ ...draft, uom_id: pieces });
  if (!draft) return <PageState error={loadError} />;

  type Change = Partial<ProductDraft> | ((now: ProductDraft) => Partial<ProductDraft>);
  const update = (change: Change) =>
    setDraft((now) => now && { ...now, ...(typeof change === 'function' ? change(now) : change) });
  const section = { draft, set: update as (change: Partial<ProductDraft>) => void };

  const named = draft.name_az.trim() !== '';
  const ready = named && !promoFault(draft) && !weighedFault(draft) && !reorderFault(draft);
  const save = () => {
    if (!draft.uom_id) return setMessage(t('mobile.inv2.product.unit_required'));
    if (altIncomplete(draft)) return setMessage(t('mobile.inv2.product.alt_incomplete'));
    const sent = { ...cost, editable: cost.editable && seesCost };
    if (hasBadNumber(draft, sent)) return setMessage(t('mobile.crm2.bad_number'));
    const body = productBody(draft, loaded?.draft ?? null, options.units, sent);
    return run('save', async () => {
      await saveProduct(id, body);
      close();
    });
  };
  const remove = async () => {
    const sure = await ask({
      title: t('mobile.products.delete_confirm_title'),
      message: t('mobile.products.delete_confirm_message'),
      yes: t('mobile.products.delete'),
      danger: true,
    });
    if (!sure || !id) return;
    await deleteProduct(id).then(close, (e) => setMessage(whyNot(e, 'delete')));
  };

  const showsHistory = id && history.length > 0 && !hidden('section.price_history');

  return (
    <>
      <FormScreen
        saveLabel={t('mobile.products.save')}
        onSave={save}
        saving={busy !== null}
        disabled={!ready}
        error={message}
        onDelete={id ? remove : undefined}
        deleteLabel={t('mobile.products.delete')}
      >
        {id && loaded && (
          <ProductPhoto
            productId={id}
            imageUrl={loaded.imageUrl}
            onChanged={(imageUrl) => setLoaded({ ...loaded, imageUrl })}
          />
        )}
        <BasicSection {...section} options={options} onError={(e) => setMessage(whyNot(e, 'barcode'))} />
        <GroupingSection {...section} options={options} />
        <PricingSection {...section} options={options} />
        <PlacePricesSection {...section} options={options} />
        {seesCost && (
          <CostSection id={id} cost={cost} prices={prices} onChange={(text) => setCost((c) => ({ ...c, text }))} />
        )}
        <SecondUnitSection {...section} options={options} />
        <ScaleSection {...section} update={update} />
        <PromotionSection {...section} />
        <ReorderSection {...section} />
        <FormSection icon="cog-outline" title={t('mobile.mgmt.status')} subtitle={t('mobile.mgmt.status_sub')}>
          <ToggleRow
            title={t('mobile.products.active')}
            subtitle={t('mobile.mgmt.active_sub')}
            value={draft.active}
            onChange={(active) => update({ active })}
          />
          {loaded && (
            <Text style={kit.muted}>
              {t('mobile.inv2.product.stamps', {
                created: fmtDateTime(loaded.created),
                updated: fmtDateTime(loaded.updated),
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
