import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openSettings } from '@/platform/links';
import { getItem, setItem } from '@/platform/secureStore';
import { Button } from '@/ui/button';
import { fmtDateTime } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { CourierShift } from './calls';

const SEEN = 'courier_battery_tip_seen';

type Props = { shift: CourierShift; busy: boolean; onToggle: () => Promise<unknown> };

/** Whether the courier works now, with the button that begins and ends it. */
export function ShiftCard({ shift, busy, onToggle }: Props) {
  const { t } = useTranslation();
  const on = shift.on_shift;
  const since = shift.started_at ? ` ${fmtDateTime(shift.started_at)}` : '';
  return (
    <Panel fill={on ? 'green' : undefined}>
      <View style={s.card}>
        <View style={[kit.row, s.texts]}>
          <View style={[s.dot, { backgroundColor: on ? '#1F9D55' : colors.textMuted }]} />
          <View style={kit.fill}>
            <Text style={kit.title}>{t(on ? 'mobile.courier.shift_on' : 'mobile.courier.shift_off')}</Text>
            <Text style={kit.muted}>
              {on ? t('mobile.courier.shift_hint_on') + since : t('mobile.courier.shift_hint_off')}
            </Text>
          </View>
        </View>
        <Button
          label={t(on ? 'mobile.courier.shift_end' : 'mobile.courier.shift_start')}
          tone={on ? 'red' : 'purple'}
          busy={busy}
          onPress={onToggle}
          style={s.button}
        />
      </View>
    </Panel>
  );
}

/** Phones that save battery end the reports; shown until the courier has read it. */
export function BatteryTip() {
  const { t } = useTranslation();
  const [shown, setShown] = useState(false);
  useEffect(() => {
    getItem(SEEN).then(
      (seen) => setShown(!seen),
      () => {},
    );
  }, []);
  if (!shown) return null;
  const dismiss = () => {
    setShown(false);
    setItem(SEEN, '1').catch(() => {});
  };
  return (
    <Notice tone="orange" icon="battery-alert-variant-outline">
      <Text style={kit.strong}>{t('mobile.courier.battery_title')}</Text>
      <Text style={kit.text}>{t('mobile.courier.battery_body')}</Text>
      <View style={kit.wrap}>
        <Button size="s" look="soft" label={t('mobile.courier.battery_open')} leads onPress={() => openSettings()} />
        <Button size="s" look="soft" tone="grey" label={t('mobile.courier.battery_dismiss')} leads onPress={dismiss} />
      </View>
    </Notice>
  );
}

const s = StyleSheet.create({
  card: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  texts: { flexGrow: 100, flexBasis: 170 }, // on a narrow phone the button goes below
  dot: { width: 12, height: 12, borderRadius: 6 },
  button: { flexGrow: 1 },
});
