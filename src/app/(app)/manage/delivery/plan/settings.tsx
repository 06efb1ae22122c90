import { Text } from 'react-native';
import { FormSection, ToggleRow } from '@/ui/form';
import { DecimalField } from '@/ui/numberField';
import { dotted, isBadNumber, isNoNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type DeliverySettings, isSpeed, isWhole, typedNumber } from '@/workspaces/delivery/settings';
import { SettingsPage, useSettingsForm } from '@/workspaces/delivery/settingsForm';
import { useDeliveryText } from '@/workspaces/delivery/text';

const toForm = (s: DeliverySettings) => ({
  auto: s.auto_plan,
  back: s.route_return_to_warehouse,
  lat: s.warehouse_lat ?? '',
  lng: s.warehouse_lng ?? '',
  gps: String(s.gps_interval_s),
  lost: String(s.location_lost_min),
  stop: String(s.stop_minutes),
  speed: String(s.avg_speed_kmh),
});
type Form = ReturnType<typeof toForm>;

const EMPTY: Form = { auto: false, back: false, lat: '', lng: '', gps: '', lost: '', stop: '', speed: '' };

export default function PlanSettingsScreen() {
  const { rt, m } = useDeliveryText();
  const settings = useSettingsForm(toForm, EMPTY);
  const { form, change } = settings;
  const save = () => {
    const [gps, lost, stop, speed] = [form.gps, form.lost, form.stop, form.speed].map(typedNumber);
    const rules = [
      { ok: isWhole(gps, 15, 120), name: 's_gps', lo: 15, hi: 120 },
      { ok: isWhole(lost, 3, 120), name: 's_lost', lo: 3, hi: 120 },
      { ok: isWhole(stop, 0, 120), name: 's_stop_min', lo: 0, hi: 120 },
      { ok: isSpeed(speed), name: 's_speed', lo: 1, hi: 200 },
    ];
    const wrong = rules.find((rule) => !rule.ok);
    return settings.save(wrong && m('err_range', { field: rt(wrong.name), lo: wrong.lo, hi: wrong.hi }), {
      auto_plan: form.auto,
      route_return_to_warehouse: form.back,
      gps_interval_s: gps,
      location_lost_min: lost,
      stop_minutes: stop,
      avg_speed_kmh: String(speed),
      warehouse_lat: dotted(form.lat) || null,
      warehouse_lng: dotted(form.lng) || null,
    });
  };
  const field = (name: 'lat' | 'lng' | 'gps' | 'lost' | 'speed' | 'stop', label: string, helper?: string) => (
    <DecimalField
      label={rt(label)}
      helper={helper}
      value={form[name]}
      onChange={(text) => change({ [name]: text })}
      minus={name === 'lat' || name === 'lng'}
      isBad={name === 'lat' || name === 'lng' ? isNoNumber : isBadNumber} // a place has many decimals
    />
  );
  return (
    <SettingsPage of={settings} text={rt} onSave={save}>
      <FormSection icon="map-marker-path" title={rt('settings_title')}>
        <ToggleRow
          title={rt('s_auto')}
          subtitle={rt('s_auto_hint')}
          value={form.auto}
          onChange={(auto) => change({ auto })}
        />
        <ToggleRow
          title={rt('s_return')}
          subtitle={rt('s_return_hint')}
          value={form.back}
          onChange={(back) => change({ back })}
        />
        {field('lat', 's_wh_lat')}
        {field('lng', 's_wh_lng')}
        {field('gps', 's_gps', '15–120')}
        {field('lost', 's_lost', '3–120')}
        {field('speed', 's_speed')}
        {field('stop', 's_stop_min', '0–120')}
        <Text style={kit.muted}>{rt(settings.record.data?.road_routing ? 's_road_on' : 's_road_off')}</Text>
        {!form.lat.trim() && <Text style={[kit.text, { color: colors.warning }]}>{rt('s_no_wh')}</Text>}
      </FormSection>
    </SettingsPage>
  );
}
