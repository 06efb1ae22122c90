import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { courierKey, useFeaturesStore } from '@/core/features';
import { telUrl } from '@/core/phone';
import { textOf } from '@/i18n/i18n';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useNow } from '@/ui/useDay';
import { COURIER_TONE, type LiveCourier, minutesSince } from './couriers';
import { useDeliveryText } from './text';

/** The texts that speak of couriers as this company calls them. */
export function useCourierText() {
  const { i18n } = useTranslation();
  const label = useFeaturesStore((s) => s.courierLabel);
  return (key: string) => textOf(courierKey(key, label), { lng: i18n.language });
}

/** Who the courier is, what he does now and how far his day is. */
export function CourierHead({ courier, address }: { courier: LiveCourier; address?: boolean }) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const { current_order: now, returned_today: back } = courier;
  const since = minutesSince(now?.departed_at, useNow());
  return (
    <>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.heading}>{courier.name}</Text>
          <Text style={kit.muted}>
            {dl('done_total', { done: courier.done_today, total: courier.total_today })}
            {address && back !== 0 && ` · ${dl('st_returned')}: ${back}`}
          </Text>
        </View>
        <Pill label={dl(`cs_${courier.status}`)} tone={COURIER_TONE[courier.status] ?? 'grey'} />
      </View>
      {now && (
        <Text style={kit.text}>
          {[
            `${dl('current_order')}: ${now.doc_no}`,
            address && now.address,
            since !== null && t('mobile.delivery.since', { min: since }),
          ]
            .filter(Boolean)
            .join(' · ')}
        </Text>
      )}
    </>
  );
}

export function CallButton({ phone, label }: { phone: string; label: string }) {
  return (
    <Button
      size="s"
      look="soft"
      tone="green"
      icon="phone-outline"
      label={label}
      leads
      onPress={() => openLink(telUrl(phone))}
    />
  );
}
