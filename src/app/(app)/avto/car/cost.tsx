import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { CapturedPhoto } from '@/core/photo';
import { takePhotoFor, useRecoveredForm } from '@/core/photoForm';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from '@/ui/button';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { aboveZero } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import {
  CurrencyField,
  isBadRate,
  type PaidChoice,
  PaidFromField,
  paidAccount,
  rateOf,
} from '@/workspaces/avto/cost/paidFrom';
import { addCostWithReceipt, addShipmentCost } from '@/workspaces/avto/costs';
import { avtoErr } from '@/workspaces/avto/errors';
import { isBadPrice, PriceField } from '@/workspaces/avto/numbers';
import { COST_TYPES, type CostType } from '@/workspaces/avto/stages';

const CURRENCIES = ['AZN', 'USD', 'EUR'] as const;
/** A price is paid for one car. */
const SHARED_TYPES = COST_TYPES.filter((type) => type !== 'price');

const START = {
  type: null as CostType | null,
  amount: '',
  currency: 'AZN' as (typeof CURRENCIES)[number],
  rate: '',
  paid: 'owed' as PaidChoice,
  payee: '',
  description: '',
};
type Form = typeof START;

export default function AddCost() {
  const { id = '', shipment, n } = useParams();
  return shipment ? <OfShipment key={shipment} id={shipment} cars={Number(n) || 0} /> : <OfCar key={id} id={id} />;
}

const useCost = () => useForm(null, (typed: Form) => typed, START, { errorText: avtoErr });

const bodyOf = (form: Form, cost_type: CostType) => ({
  cost_type,
  amount: aboveZero(form.amount),
  currency: form.currency,
  rate: rateOf(form.currency, form.rate),
  payee: form.payee.trim() || null,
  description: form.description.trim() || null,
  paid_account: paidAccount(form.paid),
});
/** What can be sent; null as long as something is missing or no number. */
function costOf(form: Form) {
  const isBad = isBadPrice(form.amount) || !aboveZero(form.amount) || isBadRate(form.currency, form.rate);
  return form.type && !isBad ? bodyOf(form, form.type) : null;
}

function OfCar({ id }: { id: string }) {
  const { t } = useTranslation();
  const card = `/avto/car/${encodeURIComponent(id)}` as const;
  const close = useClose(card);
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const [photo, setPhoto] = useState<CapturedPhoto | null>(null);
  const cost = useCost();
  const body = costOf(cost.form);
  const route = `/avto/car/cost?id=${encodeURIComponent(id)}`;
  useRecoveredForm<Form>(route, { fields: cost.set, photo: (_, taken) => setPhoto(taken) });
  const snap = async () => {
    const taken = await takePhotoFor({ route, tag: 'receipt' }, cost.form);
    if (taken) setPhoto(taken);
  };
  return (
    <FormScreen
      record={cost}
      saveLabel={t('avto.add_cost')}
      disabled={!body || !manages}
      onSave={async () => {
        if (body) await cost.act('save', () => addCostWithReceipt(id, body, photo), close);
      }}
    >
      <CostFields types={COST_TYPES} form={cost.form} set={cost.set} />
      <FormSection>
        <FieldLabel>{t('mobile.avto.receipt_photo')}</FieldLabel>
        {photo ? (
          <>
            <View style={s.photo}>
              <RemoteImage contain uri={photo.uri} />
            </View>
            <Button look="line" tone="red" label={t('avto.remove')} onPress={() => setPhoto(null)} />
          </>
        ) : (
          <Button look="soft" icon="camera-outline" label={t('mobile.avto.snap_receipt')} onPress={snap} />
        )}
      </FormSection>
    </FormScreen>
  );
}

function OfShipment({ id, cars }: { id: string; cars: number }) {
  const { t } = useTranslation();
  const close = useClose(`/avto/shipment/${encodeURIComponent(id)}`);
  const may = useAuthStore((s) => hasPerm(s.claims, 'avto.manage') && hasPerm(s.claims, 'avto.costs'));
  const cost = useCost();
  const body = costOf(cost.form);
  useHeader({ title: t('avto.split_cost') });
  return (
    <FormScreen
      record={cost}
      saveLabel={t('avto.split_cost')}
      disabled={!body || !may}
      onSave={async () => {
        if (body) await cost.act('save', () => addShipmentCost(id, body), close);
      }}
    >
      <Text style={kit.muted}>{t('avto.split_hint', { n: cars })}</Text>
      <CostFields types={SHARED_TYPES} form={cost.form} set={cost.set} />
    </FormScreen>
  );
}

type FieldsProps = { types: readonly CostType[]; form: Form; set: (change: Partial<Form>) => void };

function CostFields({ types, form, set }: FieldsProps) {
  const { t } = useTranslation();
  return (
    <FormSection>
      <ChoiceChips
        label={t('avto.cost_type')}
        required
        options={types}
        selected={form.type}
        onSelect={(type) => set({ type })}
        labelOf={(type) => codeText('avto.cost_', type)}
      />
      <PriceField
        required
        label={t('avto.amount')}
        placeholder="0.00"
        value={form.amount}
        onChange={(amount) => set({ amount })}
      />
      <CurrencyField
        options={CURRENCIES}
        value={form.currency}
        onChange={(currency) => set({ currency })}
        rate={form.rate}
        onRate={(rate) => set({ rate })}
        placeholder={t('mobile.avto.rate_default')}
      />
      <PaidFromField hint value={form.paid} onChange={(paid) => set({ paid })} />
      <Field label={t('avto.payee')} value={form.payee} onChangeText={(payee) => set({ payee })} />
      <Field
        label={t('avto.description')}
        value={form.description}
        onChangeText={(description) => set({ description })}
      />
    </FormSection>
  );
}

const s = StyleSheet.create({ photo: { height: 220, borderRadius: 12, overflow: 'hidden' } });
