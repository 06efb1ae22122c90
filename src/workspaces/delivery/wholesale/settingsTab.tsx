import { Text } from 'react-native';
import { fetchActivePlaces } from '@/core/company/places';
import { toLatLng } from '@/core/position';
import type { LatLng } from '@/platform/position';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { DecimalField, DigitField, MoneyField } from '@/ui/numberField';
import { isBadMoney } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { PinMap } from '@/ui/pinMap';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { type DeliverySettings, isSpeed, isWhole, typedNumber } from '../settings';
import { SettingsPage, useSettingsForm } from '../settingsForm';
import { useDeliveryText } from '../text';

export const ROUNDING_STEPS = ['0.01', '0.05', '0.10', '0.50', '1.00'] as const;

const toForm = (s: DeliverySettings) => ({
  warehouse: s.warehouse_location_id,
  markup: String(s.default_markup_pct),
  rounding: Number(s.price_rounding).toFixed(2),
  stale: String(s.wholesale_stale_days),
  margin: String(Math.round(Number(s.wholesale_safety_margin))),
  phone: s.store_phone ?? '',
  speed: String(s.avg_speed_kmh),
  stop: String(s.stop_minutes),
  fee: String(s.default_delivery_fee),
  pin: toLatLng(s.warehouse_lat, s.warehouse_lng),
});
type Form = ReturnType<typeof toForm>;
const EMPTY: Form = {
  warehouse: null,
  markup: '',
  rounding: '',
  stale: '',
  margin: '',
  phone: '',
  speed: '',
  stop: '',
  fee: '',
  pin: null,
};
const fixed = (n: number | undefined) => n?.toFixed(6) ?? null;

/** The company's rules for deliveries and wholesale prices. */
export function SettingsTab() {
  const { dl, m } = useDeliveryText();
  const settings = useSettingsForm(toForm, EMPTY);
  const { form, change, may } = settings;
  const places = useFresh(fetchActivePlaces, { focus: false }).data ?? [];
  const save = () => {
    const [markup, stale, margin, speed, stop, fee] = [
      ...[form.markup, form.stale, form.margin],
      ...[form.speed, form.stop, form.fee],
    ].map(typedNumber);
    const range = (name: string, lo: number, hi: number) => m('err_range', { field: dl(name), lo, hi });
    const number = (name: string) => m('err_number', { field: dl(name) });
    const wrong = [
      !(markup >= 0 && markup <= 1000) && range('set_default_markup_pct', 0, 1000),
      !isWhole(stale, 0, 365) && range('set_wholesale_stale_days', 0, 365),
      !isWhole(margin, 0) && number('set_wholesale_safety_margin'),
      !isSpeed(speed) && range('set_avg_speed_kmh', 1, 200),
      !isWhole(stop, 0, 120) && range('set_stop_minutes', 0, 120),
      !(fee >= 0 && !isBadMoney(form.fee)) && number('set_default_delivery_fee'),
    ].find(Boolean);
    return settings.save(wrong, {
      default_markup_pct: String(markup),
      price_rounding: form.rounding,
      wholesale_stale_days: stale,
      wholesale_safety_margin: String(margin),
      store_phone: form.phone.trim() || null,
      avg_speed_kmh: String(speed),
      stop_minutes: stop,
      default_delivery_fee: String(fee),
      warehouse_location_id: form.warehouse,
      warehouse_lat: fixed(form.pin?.latitude),
      warehouse_lng: fixed(form.pin?.longitude),
    });
  };
  const decimal = (name: 'markup' | 'speed', label: string) => (
    <DecimalField label={dl(label)} value={form[name]} onChange={(text) => change({ [name]: text })} />
  );
  const digits = (name: 'stale' | 'margin' | 'stop', label: string, helper: string) => (
    <DigitField label={dl(label)} helper={helper} value={form[name]} onChange={(text) => change({ [name]: text })} />
  );
  return (
    <SettingsPage of={settings} text={dl} onSave={save}>
      <FormSection icon="truck-delivery-outline" title={dl('settings_title')}>
        <SelectField
          title={dl('set_warehouse')}
          captioned
          icon="warehouse"
          placeholder="—"
          options={[
            { id: null, label: '—' },
            ...places.filter((one) => one.location_type === 'warehouse').map(({ id, name }) => ({ id, label: name })),
          ]}
          selectedId={form.warehouse}
          onSelect={(warehouse) => change({ warehouse })}
        />
        {decimal('markup', 'set_default_markup_pct')}
        <ChoiceChips
          label={dl('set_price_rounding')}
          options={ROUNDING_STEPS}
          labelOf={(step) => `${step} ₼`}
          selected={ROUNDING_STEPS.find((step) => step === form.rounding)}
          onSelect={(rounding) => change({ rounding })}
        />
        {digits('stale', 'set_wholesale_stale_days', '0–365')}
        {digits('margin', 'set_wholesale_safety_margin', dl('safety_hint'))}
        <Field
          label={dl('set_store_phone')}
          value={form.phone}
          onChangeText={(phone) => change({ phone })}
          keyboardType="phone-pad"
          maxLength={30}
        />
        {decimal('speed', 'set_avg_speed_kmh')}
        {digits('stop', 'set_stop_minutes', '0–120')}
        <MoneyField label={dl('set_default_delivery_fee')} value={form.fee} onChange={(fee) => change({ fee })} />
      </FormSection>
      <FormSection icon="map-marker-outline" title={dl('set_warehouse_pin')}>
        <PinMap value={form.pin} onChange={(pin: LatLng) => change({ pin })} hereLabel={m('here')} />
        {form.pin && may && (
          <Tap onPress={() => change({ pin: null })}>
            <Text style={kit.link}>{m('clear_pin')}</Text>
          </Tap>
        )}
      </FormSection>
      <Text style={kit.muted}>{dl('markup_hint')}</Text>
    </SettingsPage>
  );
}
