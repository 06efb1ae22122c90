import { useRouter } from 'expo-router';
import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { leadsToEarlier } from '@/ui/earlier';
import { ErrorLine } from '@/ui/errorLine';
import { Across, ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DigitField } from '@/ui/numberField';
import { fonts } from '@/ui/theme';
import { TypedDateField } from '@/ui/typedDateField';
import { useAction } from '@/ui/useAction';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { CurrencyField, PaidFromField } from '../cost/paidFrom';
import { avtoErr } from '../errors';
import { KmField, PriceField } from '../numbers';
import { fetchAvtoSettings } from '../settings';
import { DRIVES, FUELS, GEARBOXES, PURCHASE_CURRENCIES } from '../stages';
import { type AvtoVinDecode, createVehicle, decodeVin, fetchVehicle, patchVehicle } from '../vehicles';
import {
  type CarForm,
  carForm,
  decodedInto,
  fieldsOf,
  hasBadNumber,
  isWholeCar,
  keepVin,
  NEW_CAR,
  newCarOf,
  VIN_LENGTH,
} from './carForm';
import { WarrantyFields } from './warrantyFields';

type Fields = { form: CarForm; set: (change: Partial<CarForm> | ((form: CarForm) => Partial<CarForm>)) => void };

/** A new car, or the one with this id. */
export function VehicleForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(id === undefined ? '/avto/cars' : `/avto/car/${encodeURIComponent(id)}`);
  const isNew = id === undefined;
  const seesCosts = useAuthStore((s) => hasPerm(s.claims, 'avto.costs'));
  const car = useForm(isNew ? null : () => fetchVehicle(id), carForm, NEW_CAR, { errorText: avtoErr });
  const { form, set } = car;
  const money = isNew && seesCosts;

  const save = () => {
    if (form.origin === 'purchase' && form.purchase_date === null) return car.refuse(t('mobile.avto2.err_date'));
    if (hasBadNumber(form, money)) return car.refuse(t('mobile.crm2.bad_number'));
    if (!isNew) return car.act('save', () => patchVehicle(id, fieldsOf(form)), close);
    const open = (made: string) => leave(() => router.replace({ pathname: '/avto/car/[id]', params: { id: made } }));
    return car.act(
      'save',
      () => createVehicle(newCarOf(form, money)).catch(leadsToEarlier(open)),
      (made) => open(made.id),
    );
  };

  return (
    <FormScreen record={car} saveLabel={t('avto.save')} onSave={save} disabled={!isWholeCar(form)}>
      {isNew && (
        <ChoiceChips
          options={['purchase', 'customer']}
          selected={form.origin}
          onSelect={(origin) => set({ origin, purchase_date: form.purchase_date ?? '' })}
          labelOf={(origin) => codeText('avto.origin_', origin)}
        />
      )}
      <WhatItIs form={form} set={set} isNew={isNew} />
      {form.origin === 'purchase' && (
        <>
          <Purchase form={form} set={set} money={money} />
          <FormSection icon="tag-outline" title={t('avto.sec_sale')}>
            <PriceField
              label={t('avto.list_price')}
              value={form.list_price}
              onChange={(list_price) => set({ list_price })}
            />
            <PriceField
              label={t('avto.min_price')}
              value={form.min_price}
              onChange={(min_price) => set({ min_price })}
            />
            <WarrantyFields form={form} set={set} />
          </FormSection>
        </>
      )}
      <FormSection>
        <Field multiline label={t('avto.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}

function WhatItIs({ form, set, isNew }: Fields & { isNew: boolean }) {
  const { t } = useTranslation();
  const text = (name: 'trim' | 'generation' | 'engine' | 'colour') => (
    <Field label={t(`avto.${name}`)} value={form[name]} onChangeText={(typed) => set({ [name]: typed })} />
  );
  /** Pressed again, a choice is taken back. */
  const choice = <N extends 'fuel' | 'gearbox' | 'drive'>(name: N, options: readonly NonNullable<CarForm[N]>[]) => (
    <ChoiceChips<string>
      label={t(`avto.${name}`)}
      options={options}
      selected={form[name]}
      onSelect={(chosen) => set({ [name]: chosen === form[name] ? null : chosen })}
      labelOf={(code) => codeText(`avto.${name}_`, code)}
    />
  );
  return (
    <FormSection icon="car-outline" title={t('avto.car')}>
      <Field
        required
        label={`VIN · ${form.vin.length}/${VIN_LENGTH}`}
        value={form.vin}
        onChangeText={(vin) => set({ vin: keepVin(vin) })}
        editable={isNew}
        autoCapitalize="characters"
        autoCorrect={false}
        autoComplete="off"
        style={s.vin}
      />
      {isNew && <Decoder vin={form.vin} set={set} />}
      <Field required label={t('avto.make')} value={form.make} onChangeText={(make) => set({ make })} />
      <Field required label={t('avto.model')} value={form.model} onChangeText={(model) => set({ model })} />
      <Across>
        <DigitField most={4} label={t('avto.year')} value={form.year} onChange={(year) => set({ year })} />
        {text('trim')}
      </Across>
      <Across>
        {text('generation')}
        {text('engine')}
      </Across>
      {choice('fuel', FUELS)}
      {choice('gearbox', GEARBOXES)}
      {choice('drive', DRIVES)}
      {text('colour')}
      <KmField
        label={t('avto.mileage_km')}
        value={form.mileage_km}
        onChange={(mileage_km) => set({ mileage_km })}
        keyboardType="number-pad"
      />
      <Field
        label={t('avto.plate')}
        value={form.plate}
        onChangeText={(plate) => set({ plate })}
        autoCapitalize="characters"
      />
    </FormSection>
  );
}
/** Fills in what the VIN tells, and says whether the car is there already. */
function Decoder({ vin, set }: { vin: string; set: Fields['set'] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, error, run } = useAction(avtoErr);
  const [found, setFound] = useState<AvtoVinDecode | null>(null);
  const held = useRef(vin);
  useLayoutEffect(() => {
    held.current = vin;
  });
  const decode = () =>
    run('decode', async () => {
      const answer = await decodeVin(vin);
      if (held.current !== vin) return; // it was corrected meanwhile
      setFound(answer);
      set((form) => decodedInto(form, answer));
    });
  const there = found?.existing_vehicle_id;
  return (
    <>
      <Button
        look="soft"
        icon="magnify"
        spin="label"
        label={t('avto.decode_vin')}
        busy={busy !== null}
        disabled={vin.length !== VIN_LENGTH}
        onPress={decode}
      />
      {error && <ErrorLine text={error} />}
      {there && (
        <Notice
          tone="orange"
          icon="alert-outline"
          text={`${t('avto.vin_exists')} ${t('avto.open_card')}`}
          onPress={() => router.navigate({ pathname: '/avto/car/[id]', params: { id: there } })}
        />
      )}
      {found && !found.decoded && !there && <Notice tone="grey" text={t('avto.vin_not_decoded')} />}
    </>
  );
}

type PurchaseProps = Fields & {
  /** Whether what was paid for it is asked for. */
  money: boolean;
};

function Purchase({ form, set, money }: PurchaseProps) {
  const { t } = useTranslation();
  return (
    <FormSection icon="gavel" title={t('avto.sec_purchase')}>
      <Field
        label={t('avto.country_hint')}
        value={form.source_country}
        onChangeText={(source_country) => set({ source_country })}
        maxLength={2}
        autoCapitalize="characters"
        autoCorrect={false}
      />
      <Field
        label={t('avto.source_seller')}
        value={form.source_seller}
        onChangeText={(source_seller) => set({ source_seller })}
      />
      <Field label={t('avto.lot_no')} value={form.lot_no} onChangeText={(lot_no) => set({ lot_no })} />
      <TypedDateField
        label={t('avto.purchase_date')}
        value={form.purchase_date}
        onChange={(purchase_date) => set({ purchase_date })}
        placeholder={t('mobile.avto2.date_ph')}
        invalidText={t('mobile.avto2.err_date')}
      />
      <Field label={t('avto.location')} value={form.location} onChangeText={(location) => set({ location })} />
      {money && <PurchaseMoney form={form} set={set} />}
    </FormSection>
  );
}

function PurchaseMoney({ form, set }: Fields) {
  const { t } = useTranslation();
  const settings = useFresh(fetchAvtoSettings, { focus: false }); // without them there is no hint
  const usual = settings.data?.default_usd_rate;
  return (
    <>
      <PriceField
        label={t('avto.purchase_price')}
        value={form.purchase_price}
        onChange={(purchase_price) => set({ purchase_price })}
      />
      <PriceField
        label={t('avto.auction_fee')}
        value={form.auction_fee}
        onChange={(auction_fee) => set({ auction_fee })}
      />
      <CurrencyField
        options={PURCHASE_CURRENCIES}
        value={form.currency}
        onChange={(currency) => set({ currency })}
        rate={form.rate}
        onRate={(rate) => set({ rate })}
        placeholder={form.currency === 'USD' && usual ? String(usual) : undefined}
      />
      <PaidFromField hint value={form.paid} onChange={(paid) => set({ paid })} />
    </>
  );
}

const s = StyleSheet.create({ vin: { ...fonts.mono, letterSpacing: 2 } });
