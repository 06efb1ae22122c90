import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { leadsToEarlier } from '@/ui/earlier';
import { Across, Field, FieldLabel, FormSection } from '@/ui/form';
import { lower, money, unbroken } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { TickLine } from '@/ui/tickBox';
import { useLeave } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { WarrantyFields } from '@/workspaces/avto/car/warrantyFields';
import { createDealAsSeen } from '@/workspaces/avto/deals';
import { avtoErr } from '@/workspaces/avto/errors';
import { KmField, PriceField } from '@/workspaces/avto/numbers';
import { BuyerFields } from '@/workspaces/avto/sale/buyer';
import { SaleCarPicker } from '@/workspaces/avto/sale/carPicker';
import { canOpenDeal, type DealForm, isBelowMin, NEW_DEAL, newDealOf } from '@/workspaces/avto/sale/dealForm';

export default function NewDealScreen() {
  const { lead, vehicle } = useParams();
  return <NewDeal key={`${lead} ${vehicle}`} lead={lead || null} vehicle={vehicle || null} />;
}

function NewDeal({ lead, vehicle }: { lead: string | null; vehicle: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const start = { ...NEW_DEAL, vehicle };
  const record = useForm(null, () => start, start, { errorText: avtoErr });
  const { form, set } = record;
  const { car } = form;
  const open = (id: string) => leave(() => router.replace(`/avto/sales/deal/${encodeURIComponent(id)}`));
  const save = async () => {
    const { vehicle } = form;
    if (vehicle === null) return;
    await record.act(
      'save',
      () =>
        createDealAsSeen(newDealOf(form, vehicle, lead), car, (now) => set({ car: now })).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  const listPrice = car?.list_price != null && unbroken(` (${lower(t('salesA.list_price'))} ${money(car.list_price)})`);
  return (
    <FormScreen record={record} saveLabel={t('salesA.create_deal')} onSave={save} disabled={!canOpenDeal(form, lead)}>
      <FormSection>
        <FieldLabel>{t('salesA.car_in_stock')}</FieldLabel>
        <SaleCarPicker value={form.vehicle} onChange={(next) => set({ vehicle: next?.id ?? null, car: next })} />
      </FormSection>
      {lead === null && (
        <FormSection>
          <BuyerFields value={form} onChange={set} />
        </FormSection>
      )}
      <FormSection>
        <PriceField
          label={t('salesA.sale_price') + (listPrice || '')}
          value={form.price}
          onChange={(price) => set({ price })}
        />
        {car?.min_price != null && (
          <Text style={kit.muted}>{unbroken(`${t('avto.min_price')}: ${money(car.min_price)}`)}</Text>
        )}
        {isBelowMin(form) && (
          <Notice tone="orange" text={t('salesA.below_min_hint')}>
            <Field
              placeholder={t('salesA.approval_note_ph')}
              accessibilityLabel={t('salesA.approval_note_ph')}
              value={form.approval_note}
              onChangeText={(approval_note) => set({ approval_note })}
            />
          </Notice>
        )}
        <TickLine
          label={t('salesA.has_trade_in')}
          on={form.has_trade_in}
          onChange={(has_trade_in) => set({ has_trade_in })}
        />
      </FormSection>
      {form.has_trade_in && <TradeIn form={form} set={set} />}
      <FormSection>
        <WarrantyFields form={form} set={set} />
      </FormSection>
    </FormScreen>
  );
}

/** The buyer's own car, which the dealership takes. */
function TradeIn({ form, set }: { form: DealForm; set: (change: Partial<DealForm>) => void }) {
  const { t } = useTranslation();
  return (
    <FormSection title={t('salesA.kpi_trade_in')}>
      <Field
        required
        label="VIN"
        autoCapitalize="characters"
        autoCorrect={false}
        value={form.vin}
        onChangeText={(vin) => set({ vin })}
      />
      <Across>
        <Field required label={t('avto.make')} value={form.make} onChangeText={(make) => set({ make })} />
        <Field required label={t('avto.model')} value={form.model} onChangeText={(model) => set({ model })} />
      </Across>
      <Across>
        <DigitField label={t('avto.year')} most={4} value={form.year} onChange={(year) => set({ year })} />
        <KmField label={t('avto.mileage_km')} value={form.mileage_km} onChange={(mileage_km) => set({ mileage_km })} />
      </Across>
      <PriceField required label={t('salesA.trade_in_value')} value={form.value} onChange={(value) => set({ value })} />
    </FormSection>
  );
}
