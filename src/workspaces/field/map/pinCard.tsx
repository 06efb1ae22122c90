/*
 * Draws the card for one pin of the customer map: a heading, a line of details, three figures and
 * two buttons. PinCard keeps no state: what it shows is read from the pin, while closing the card
 * and opening the customer are left to the callbacks it is given. The directions button needs no
 * callback, as it passes the pin's place straight to openInMaps.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openInMaps } from '@/core/position';
import { Button } from '@/ui/button';
import { FitText } from '@/ui/fitText';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { type MapPin, placeOf } from '../customerMap';

type Props = { pin: MapPin; onOpen: () => void; onClose: () => void };

/** Who was pressed on the map. */
export function PinCard({ pin, onOpen, onClose }: Props) {
  // last_visit_at is cut to its first ten characters before formatting, which in an ISO timestamp
  // is the day without the time.
  const { t } = useTranslation();
  const { name, customer_no, district, deposit_value, debt, last_visit_at, expeditor_name } = pin;
  // Only the first shop can give the heading. With a shop "Alma Market" and a name "Zirvə" the
  // shop is the heading and the name moves to the line below; without a shop, or when both are
  // equal, the name isn't repeated there.
  const shop = pin.shop_names?.[0];
  return (
    <View style={s.card}>
      <View style={s.head}>
        <View style={kit.fill}>
          <Text style={kit.heading} numberOfLines={2}>
            {shop || name || NONE}
          </Text>
          <Text style={kit.muted} numberOfLines={2}>
            {joined(shop && shop !== name && name, customer_no, district)}
          </Text>
        </View>
        <Tap name={t('mobile.ui.close')} onPress={onClose}>
          <Icon name="close" color={colors.textMuted} />
        </Tap>
      </View>
      <View style={s.line}>
        <Value label={t('custmap.deposit')} value={money(deposit_value)} />
        <Value label={t('custmap.debt')} value={money(debt)} color={numberOf(debt) > 0 ? colors.danger : colors.text} />
        <Value label={t('custmap.last_visit')} value={last_visit_at ? fmtDate(last_visit_at.slice(0, 10)) : NONE} />
      </View>
      {expeditor_name ? (
        <Text style={kit.muted} numberOfLines={1}>
          {t('custmap.expeditor')}: {expeditor_name}
        </Text>
      ) : null}
      <View style={s.line}>
        <Button
          look="soft"
          leads
          label={t('mobile.field.open_map')}
          icon="directions"
          onPress={() => openInMaps(placeOf(pin), name ?? '')}
          style={kit.fill}
        />
        <Button leads label={t('custmap.open_customer')} onPress={onOpen} style={kit.fill} />
      </View>
    </View>
  );
}

/**
 * The figure comes in as finished text, so format and colour are the caller's choice. PinCard
 * passes the danger colour only for a debt above zero, so a debt of 0 looks like the deposit
 * beside it.
 */
const Value = ({ label, value, color = colors.text }: { label: string; value: string; color?: string }) => (
  <View style={kit.fill}>
    <FitText style={[kit.amount, { color }]}>{value}</FitText>
    <Text style={kit.muted} numberOfLines={1}>
      {label}
    </Text>
  </View>
);

const s = StyleSheet.create({
  card: { ...kit.card, gap: 10, padding: 14, boxShadow: '0px 2px 12px rgba(11,11,31,0.18)' },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  line: { flexDirection: 'row', gap: 10 },
});
