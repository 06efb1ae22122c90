import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchLocations } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { addDays } from '@/ui/days';
import { Field, FormSection } from '@/ui/form';
import { joined, money, qty, unbroken } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { LineForm } from '@/ui/lineForm';
import { isBadMoney, isBadQty, isNoNumber } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { useAfterScans } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose, useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useLines } from '@/ui/useLines';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { useFreeStock, useStoreFacts, usualSource } from '@/workspaces/distribution/place/facts';
import { LimitCard } from '@/workspaces/distribution/place/limitCard';
import { PlaceLineCard } from '@/workspaces/distribution/place/line';
import {
  depositAfter,
  lastGiven,
  linesLike,
  type PlaceLine,
  sentLines,
  totalOf,
  unitsOf,
  withProduct,
} from '@/workspaces/distribution/place/lines';
import { ProductAdder } from '@/workspaces/distribution/productAdder';
import { useManagesDeposits } from '@/workspaces/distribution/rights';
import { createPlacementFull, fetchStores } from '@/workspaces/distribution/stores';

const ONCE = { focus: false };
const WEEK = 7;

export default function PlaceStockScreen() {
  const { store } = useParams<{ store?: string }>();
  return <PlaceStock key={store} preset={store} />;
}

function PlaceStock({ preset }: { preset: string | undefined }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(
    preset ? { pathname: '/manage/distribution/store/[id]', params: { id: preset } } : '/manage/distribution/stores',
  );
  const manages = useManagesDeposits();
  const mayExceed = useAuthStore(({ claims }) => hasPerm(claims, 'consignment.limit.override'));
  const now = useToday();

  const known = useRecord(fetchStores, { ...ONCE, stays: true });
  const { refuse } = known;
  const locations = useFresh(fetchLocations, ONCE);
  const stores = (known.data ?? []).filter(({ id, active }) => active || id === preset);
  const places = (locations.data ?? []).filter((place) => place.active && !place.is_damaged_bucket);

  const [storeId, setStoreId] = useState(preset ?? null);
  const [pickedSource, setPickedSource] = useState<string | null>(null); // untouched, these two are the shop's own
  const [pickedDay, setPickedDay] = useState('');
  const form = useLines<PlaceLine>(() => []);
  const { lines, change } = form;
  useAskBack(form.hasTypedRows);
  const [waiting, setWaiting] = useState(0);
  const after = useAfterScans(waiting);
  const [note, setNote] = useState('');
  const [override, setOverride] = useState({ on: false, reason: '' });
  const locked = known.sending || after.waits;

  const store = stores.find(({ id }) => id === storeId);
  const { about, sold, debt } = useStoreFacts(store);
  const placements = about?.placements ?? [];
  const source = pickedSource ?? usualSource(places, about);
  const day = pickedDay || store?.next_reconcile_date || (store && addDays(now, store.reconcile_every_days ?? WEEK));
  const free = useFreeStock(
    source,
    lines.map((line) => line.product_id),
  );

  const total = totalOf(lines);
  const deposit = store && depositAfter(store, lines);
  const allowed = mayExceed && override.on && override.reason.trim() !== '';
  const blocked = deposit?.over === true && !allowed;
  const given = lastGiven(placements);

  const pickStore = (id: string | null) => {
    setStoreId(id);
    setPickedSource(null);
    setPickedDay('');
  };
  const submit = (in_transit: boolean) => {
    refuse(null);
    if (!store) return refuse(t('mobile.dist4.form.err_store'));
    if (!source) return refuse(t('cons.place.err_source'));
    const all = form.newest(); // a scan may have brought more since the press
    const sent = sentLines(all);
    if (sent.length === 0) return refuse(t('cons.place.err_lines'));
    // A quantity that can't be read at all only leaves its line out.
    const bad = all.find(({ qty, price }) => (isBadQty(qty) && !isNoNumber(qty)) || isBadMoney(price));
    if (bad) return refuse(`${bad.name}: ${t('mobile.crm2.bad_number')}`);
    const { over } = depositAfter(store, all);
    if (over && !allowed) {
      return refuse(t(mayExceed ? 'mobile.dist4.form.override_reason_required' : 'mobile.dist4.form.no_override'));
    }
    const placement = {
      location_id: store.id,
      source_location_id: source,
      lines: sent,
      in_transit,
      note: note.trim() || null,
      next_reconcile_date: day || null,
      override_limit: over,
      override_reason: over ? override.reason.trim() : null,
    };
    const send = () =>
      createPlacementFull(placement).catch((e) => {
        free.reload(); // it may be less by now
        throw e;
      });
    return known.act(in_transit ? 'send' : 'now', send, ({ location_id: id = store.id }) =>
      preset ? close() : leave(() => router.replace({ pathname: '/manage/distribution/store/[id]', params: { id } })),
    );
  };
  const placeNow = () =>
    blocked ? refuse(t('mobile.dist4.form.override_reason_required')) : after.run(() => submit(false));

  const failed = [known, locations].find((one) => one.error && !one.data);
  return (
    <LineForm
      lines={lines}
      row={(line) => (
        <PlaceLineCard
          line={line}
          free={free.freeOf(line.product_id)}
          locked={locked}
          onChange={form.patch}
          onRemove={form.remove}
        />
      )}
      head={
        <>
          <Text style={kit.muted}>{t('mobile.dist4.form.not_sale_hint')}</Text>
          {failed && <PageState inline error={failed.error} onRetry={() => failed.reload()} />}
          <FormSection
            icon="truck-outline"
            title={t('mobile.dist4.form.title')}
            subtitle={t('mobile.dist4.form.not_sale')}
          >
            <SelectField
              title={t('mobile.dist4.form.to')}
              captioned
              required
              icon="storefront-outline"
              placeholder={t('mobile.dist4.form.err_store')}
              options={stores.map(({ id, name, customer_name }) => ({ id, label: joined(name, customer_name) }))}
              selectedId={storeId ?? undefined}
              onSelect={pickStore}
              disabled={locked}
            />
            {store && (
              <Text style={kit.muted}>
                {joined(
                  store.customer_name,
                  debt !== null && `${t('mobile.dist4.form.debt')}: ${money(debt)}`,
                  about?.overview?.expeditor_name &&
                    `${t('mobile.dist4.form.expeditor')}: ${about.overview.expeditor_name}`,
                )}
              </Text>
            )}
            <SelectField
              title={t('mobile.dist4.form.from')}
              captioned
              required
              icon="warehouse"
              placeholder={t('cons.place.err_source')}
              options={places.map(({ id, name }) => ({ id, label: name }))}
              selectedId={source ?? undefined}
              onSelect={setPickedSource}
              disabled={locked}
            />
            <DateField
              label={t('mobile.dist4.form.next_count')}
              value={day ?? ''}
              onChange={setPickedDay}
              disabled={locked}
            />
            {store?.reconcile_every_days ? (
              <Text style={kit.muted}>{t('mobile.dist4.form.every', { n: store.reconcile_every_days })}</Text>
            ) : null}
          </FormSection>
        </>
      }
      add={
        <FormSection icon="barcode-scan" title={t('mobile.mgmt.po_add_products')} subtitle={t('mobile.dist.add_sub')}>
          <ProductAdder
            onAdd={(product) => change((all) => withProduct(all, product, placements))}
            onWaiting={setWaiting}
            onMissing={(code) => after.stop(() => refuse(t('mobile.pos.not_in_catalog', { code })))}
            disabled={locked}
          />
          <View style={kit.wrap}>
            <Button
              label={t('mobile.dist4.form.copy_last')}
              icon="content-copy"
              look="soft"
              size="s"
              disabled={locked || given.length === 0}
              onPress={() => change(() => linesLike(given))}
            />
            <Button
              label={t('mobile.dist4.form.refill_sold')}
              icon="refresh"
              look="soft"
              size="s"
              disabled={locked || sold.length === 0}
              onPress={() => change(() => linesLike(sold))}
            />
          </View>
        </FormSection>
      }
      tally={
        lines.length > 0 && (
          <Text style={kit.muted}>
            {t('mobile.dist4.form.summary', { n: lines.length, units: qty(unitsOf(lines)) })}
          </Text>
        )
      }
      empty={t('mobile.dist4.form.no_lines')}
      end={
        <>
          {deposit && (
            <LimitCard deposit={deposit} debt={debt} override={override} onOverride={setOverride} locked={locked} />
          )}
          <FormSection icon="note-text-outline" title={t('mobile.dist4.form.note')}>
            <Field
              placeholder={t('mobile.dist4.form.note_ph')}
              accessibilityLabel={t('mobile.dist4.form.note')}
              maxLength={500}
              multiline
              value={note}
              onChangeText={setNote}
              editable={!locked}
            />
          </FormSection>
        </>
      }
      error={known.refusal}
      button={
        <FooterButton
          label={unbroken(joined(t('mobile.dist4.form.send'), lines.length > 0 && money(total)))}
          onPress={() => after.run(() => submit(true))}
          busy={known.busy !== null || after.waits}
          disabled={!manages || blocked}
          secondaryLabel={t('mobile.dist4.form.now')}
          onSecondary={manages ? placeNow : undefined}
        />
      }
    />
  );
}
