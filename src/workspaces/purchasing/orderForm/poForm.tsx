import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchPurchasePrices, type PurchasePrice } from '@/core/catalog';
import { fetchLocations } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { alert } from '@/platform/alert';
import { FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { inCurrency, isForeign, joined, unbroken, useStatusLabel } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { LineForm } from '@/ui/lineForm';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { PlaceField } from '@/ui/placeField';
import { loadRecent, RECENT_SUPPLIERS, recentFirst, rememberRecent } from '@/ui/recent';
import { useAfterScans } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useLines } from '@/ui/useLines';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { AddGoods } from '../addGoods';
import { fmtQty } from '../amounts';
import { purErr } from '../errors';
import { createPurchaseOrder, fetchPurchaseOrder, type PurchaseOrder, updatePurchaseOrder } from '../orders';
import { fetchSuppliers } from '../suppliers';
import { OrderLine } from './line';
import { faultOf, lineAsSent, linesFromPO, type POFormLine, payloadOf, tallyOf, withPrices } from './lines';
import { useOrderGoods } from './useOrderGoods';

/** What there is to choose from. */
const load = async () => {
  const [suppliers, places, recent] = await Promise.all([
    fetchSuppliers(),
    fetchLocations(),
    loadRecent(RECENT_SUPPLIERS),
  ]);
  return { suppliers, places, recent };
};
type Known = Awaited<ReturnType<typeof load>>;

const only = <T extends { id: string }>(rows: readonly T[]) => (rows.length === 1 ? rows[0].id : null);
const NO_PRICES: ReadonlyMap<string, PurchasePrice> = new Map();

/** Writes an order to a supplier, or changes the one with `editId`. */
export function POForm({ editId, presetSupplierId }: { editId?: string; presetSupplierId?: string }) {
  const known = useFresh(load, { focus: false });
  const record = useRecord(editId ? () => fetchPurchaseOrder(editId) : null, {
    focus: false,
    stays: true,
    errorText: (e, name) => purErr(e, name, name && !editId ? 'mobile.purchasing.couldnt_create' : undefined),
    terms: (order) => {
      const { supplier_id, location_id, status, lines } = order;
      return [status, payloadOf({ supplier_id, location_id, save_as_draft: true }, linesFromPO(lines), order)];
    },
  });
  // Without the record, an empty form would be saved over it.
  if (!known.data || record.missing) {
    const error = known.error ?? record.error;
    return <PageState error={error} onRetry={() => Promise.all([known.reload(), record.reload()])} />;
  }
  return <Form known={known.data} record={record} presetSupplierId={presetSupplierId} />;
}

type Props = { known: Known; record: ReturnType<typeof useRecord<PurchaseOrder>>; presetSupplierId?: string };

function Form({ known, record, presetSupplierId }: Props) {
  const { t } = useTranslation();
  const { data: order, busy, refuse } = record;
  const [opened] = useState(order?.status);
  const statusLabel = useStatusLabel();
  const suppliers = known.suppliers.filter((one) => one.status !== 'inactive' || one.id === order?.supplier_id);
  const places = known.places.filter((one) => (one.active && !one.is_damaged_bucket) || one.id === order?.location_id);
  const close = useClose('/manage/purchasing/orders');
  const claims = useAuthStore((session) => session.claims);
  const seesCost = hasPerm(claims, 'inventory.cost.view');
  const [recent, setRecent] = useState(known.recent);
  const [chosen, setSupplier] = useState(
    () => suppliers.find(({ id }) => id === presetSupplierId)?.id ?? (order ? null : only(suppliers)),
  );
  const supplier = chosen ?? order?.supplier_id ?? null;
  const [picked, setPlace] = useState(() => (order ? null : only(places)));
  const place = picked ?? order?.location_id ?? null;
  const [draft, setDraft] = useState(true);
  const [waiting, setWaiting] = useState(0);
  const [saved, setSaved] = useState(false);
  const after = useAfterScans(waiting);
  const held = busy !== null || saved;
  const locked = held || after.waits;

  const form = useLines<POFormLine>(() => linesFromPO(order?.lines ?? []), order, lineAsSent);
  const { lines, change } = form;
  useAskBack(() => !saved && form.hasTypedRows());
  const foreign = isForeign(order?.currency_code); // last prices are in manats
  const last = useFresh(seesCost && supplier ? () => fetchPurchasePrices(supplier) : null, {
    question: supplier ?? '',
    focus: false,
  });
  const [prices, setPrices] = useState(NO_PRICES);
  useEffect(() => {
    setPrices(last.data ? new Map(last.data.map((price) => [price.product_id, price])) : NO_PRICES);
  }, [last.data]);
  const fill = foreign ? NO_PRICES : prices;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only prices that have just come fill anything in
  useEffect(() => {
    if (withPrices(lines, fill).some((line, i) => line !== lines[i])) change((all) => withPrices(all, fill));
  }, [fill]);
  const goods = useOrderGoods(form, { prices: fill, seesCost, onFail: after.stop });

  const chooseSupplier = (id: string | null) => {
    if (!id) return;
    refuse(null);
    setSupplier(id);
    setRecent((ids) => [id, ...ids.filter((one) => one !== id)]);
    rememberRecent(RECENT_SUPPLIERS, id);
  };

  const submit = async () => {
    const all = form.newest();
    if (!supplier) return refuse(t('mobile.purchasing.pick_supplier_first'));
    if (!place && order?.kind !== 'service') return refuse(t('mobile.purchasing.pick_location_first'));
    const fault = faultOf(all);
    if (fault?.key === 'bad_number') return refuse(`${fault.name}: ${t('mobile.crm2.bad_number')}`);
    if (fault) return refuse(t(`mobile.purchasing.${fault.key}`, { name: fault.name }));
    const choice = { supplier_id: supplier, location_id: place, save_as_draft: draft };
    if (order) {
      const change = (now: PurchaseOrder) => updatePurchaseOrder(order.id, payloadOf(choice, all, now));
      return record.act('save', change, close);
    }
    await record.act(
      'save',
      () => createPurchaseOrder(payloadOf(choice, all, null)),
      ({ doc_no, status }) => {
        setSaved(true);
        const isDraft = status === 'draft';
        const state = t(isDraft ? 'mobile.purchasing.saved_as_draft' : 'mobile.purchasing.confirmed');
        alert(
          t(isDraft ? 'mobile.purchasing.draft_saved_title' : 'mobile.purchasing.po_created_title'),
          `${doc_no || 'PO'} ${state}.`,
          [{ text: t('mobile.ui.ok'), onPress: close }],
        );
      },
    );
  };

  const tally = tallyOf(lines);
  const label = order
    ? t('mobile.pur2.po.save_changes')
    : t(draft ? 'mobile.purchasing.save_draft' : 'mobile.purchasing.create_confirm');
  return (
    <Sending value={locked}>
      <LineForm
        lines={lines}
        row={(line) => (
          <OrderLine line={line} price={prices.get(line.product_id)} onChange={form.patch} onRemove={form.remove} />
        )}
        head={
          <FormSection
            icon="truck-outline"
            title={t('mobile.purchasing.supplier')}
            subtitle={t('mobile.mgmt.po_supplier_sub')}
          >
            <SelectField
              title={t('mobile.purchasing.select_supplier')}
              placeholder={t('mobile.purchasing.choose_supplier')}
              options={recentFirst(suppliers, recent).map((one) => ({
                id: one.id,
                label: one.name,
                sub: joined(one.phone, one.voen),
                keywords: one.contact_person,
              }))}
              selectedId={supplier ?? undefined}
              onSelect={chooseSupplier}
            />
            <FieldLabel>{t('mobile.purchasing.deliver_to')}</FieldLabel>
            {places.length === 0 ? (
              <Text style={kit.muted}>{t('mobile.purchasing.no_locations')}</Text>
            ) : (
              <PlaceField
                title={t('mobile.purchasing.deliver_to')}
                placeholder={t('mobile.ui.select')}
                places={places}
                value={place}
                onChange={setPlace}
              />
            )}
          </FormSection>
        }
        add={
          <AddGoods
            title={t('mobile.mgmt.po_add_products')}
            subtitle={t('mobile.mgmt.po_add_products_sub')}
            scanLabel={t('mobile.purchasing.scan_label')}
            onPick={(product) => goods.addPickedProduct(product)}
            onScan={goods.handleScan}
            onWaiting={setWaiting}
            loadingScales={goods.loadingScales}
            locked={locked}
            held={held}
          />
        }
        banner={goods.banner}
        tally={
          <>
            {order && order.status !== opened && (
              <Notice tone="orange" text={joined(order.doc_no, statusLabel(order.status))} />
            )}
            <MineAgain record={form} />
            <View style={s.tally}>
              <Text style={kit.muted}>{t('mobile.purchasing.lines_count', { count: lines.length })}</Text>
              <Text style={kit.amount}>
                {unbroken(`${fmtQty(tally.qty)} · ${inCurrency(tally.total, order?.currency_code)}`)}
              </Text>
            </View>
          </>
        }
        empty={t('mobile.purchasing.empty_hint')}
        end={
          !order && (
            <FormSection>
              <ToggleRow
                title={t('mobile.purchasing.save_as_draft')}
                subtitle={t(draft ? 'mobile.purchasing.draft_hint_on' : 'mobile.purchasing.draft_hint_off')}
                value={draft}
                onChange={setDraft}
              />
            </FormSection>
          )
        }
        error={record.refusal}
        button={
          <FooterButton
            label={label}
            onPress={() => after.run(submit)}
            busy={busy !== null || after.waits}
            disabled={saved || !hasPerm(claims, 'po.write')}
          />
        }
      />
    </Sending>
  );
}

const s = StyleSheet.create({
  tally: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 12 },
});
