import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtTime, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { AvtoPlanItem } from '../servicePlan';
import { StagePill } from './pills';

/** What a press on it opens: a work order's card, or the reception of a car that was booked. */
const hrefOf = (item: AvtoPlanItem): Href => {
  if (item.type === 'order') return { pathname: '/avto/service/order/[id]', params: { id: item.id } };
  const { id: booking, name, phone, plate, service_text } = item;
  return {
    pathname: '/avto/service/reception',
    params: { booking, name: name ?? '', phone: phone ?? '', plate: plate ?? '', note: service_text ?? '' },
  };
};

type Props = { item: AvtoPlanItem; first: boolean; movable: boolean };

/** A work order or a booking of the day plan. */
export function PlanRow({ item, first, movable }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { type, id, starts_at, ends_at, bay_id, service_text } = item;
  const isOrder = type === 'order';
  const label = isOrder ? joined(item.title, item.wo_no) : joined(item.name, item.plate) || t('svcA.booking');
  const move = () =>
    router.navigate({
      pathname: '/avto/service/move',
      params: { type, id, bay: bay_id ?? '', start: starts_at, ...(ends_at && { end: ends_at }), label },
    });
  return (
    <View style={[s.row, !first && kit.divided]}>
      <Tap onPress={() => router.navigate(hrefOf(item))} style={s.item}>
        <View style={s.time}>
          <Text style={kit.amount}>{fmtTime(starts_at)}</Text>
          <Text style={kit.muted}>{fmtTime(ends_at)}</Text>
        </View>
        <View style={s.texts}>
          <Text style={kit.title} numberOfLines={2}>
            {label}
          </Text>
          {!!service_text && (
            <Text style={kit.muted} numberOfLines={2}>
              {service_text}
            </Text>
          )}
          <View style={s.pills}>
            {isOrder ? (
              <>
                <StagePill stage={item.stage} />
                {item.kind !== 'customer' && <Pill label={codeText('svcA.kind_', item.kind)} tone="grey" />}
              </>
            ) : (
              <Pill label={joined(t('svcA.booking'), codeText('svcA.bs_', item.source))} tone="teal" />
            )}
          </View>
        </View>
        {!movable && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
      </Tap>
      {movable && (
        <Tap name={`${t('mobile.misc4.mv.title')}: ${label}`} onPress={move} style={s.move}>
          <Icon name="calendar-arrow-right" size={24} color={colors.primary} />
        </Tap>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  item: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 10 },
  time: { minWidth: 46 },
  texts: { flex: 1, gap: 3 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, paddingTop: 2 },
  move: { width: 44, minHeight: 44, alignItems: 'flex-end', justifyContent: 'center' },
});
