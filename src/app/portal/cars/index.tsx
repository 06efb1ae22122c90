import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { carTitle } from '@/workspaces/avto/cars';
import { km } from '@/workspaces/avto/numbers';
import { CarStage, dueText, EstimateLink } from '@/workspaces/portal/carParts';
import { fetchPortalCars, type PortalCarSummary } from '@/workspaces/portal/cars';
import { portalError } from '@/workspaces/portal/shared';

/** The customer's cars that the workshop knows. */
export default function PortalCars() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, refreshing, reload } = useFresh(() => fetchPortalCars(), { errorText: portalError });
  const path = data?.booking_path;
  return (
    <ListFrame
      items={data ? data.cars : null}
      keyOf={(car) => car.id}
      row={(car) => <CarCard car={car} />}
      error={error}
      errorAbove
      empty={t('portal.no_cars')}
      emptyIcon="car-outline"
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        !!path && (
          <Button
            size="l"
            icon="calendar-clock"
            label={t('portal.book_service')}
            onPress={() => router.navigate({ pathname: '/portal/cars/book', params: { path } })}
          />
        )
      }
    />
  );
}

function CarCard({ car }: { car: PortalCarSummary }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, plate, mileage_km, colour, visits, last_visit, warranty, open_order, next_reminder } = car;
  const open = () => router.navigate({ pathname: '/portal/cars/[id]', params: { id } });
  const until = warranty && `${t('portal.warranty')}: ${fmtDate(warranty.until)}${warranty.active ? ' ✓' : ''}`;
  return (
    <Panel gap={10}>
      <Tap onPress={open} style={kit.row}>
        <IconTile icon="car-outline" tint="teal" />
        <View style={kit.fill}>
          <Text style={kit.heading}>{carTitle(car)}</Text>
          <Text style={kit.muted}>{joined(plate, km(mileage_km), colour)}</Text>
        </View>
        <Icon name="chevron-right" size={22} color={colors.textMuted} />
      </Tap>
      {open_order && (
        <View style={s.open}>
          <Text style={kit.strong}>{t('portal.in_service', { no: open_order.wo_no })}</Text>
          <CarStage stage={open_order.stage} />
          <EstimateLink path={open_order.estimate_path} />
        </View>
      )}
      <Tap name={carTitle(car)} onPress={open} style={{ gap: 4 }}>
        <Text style={kit.muted}>
          {joined(t('portal.visits_n', { n: visits }), last_visit && fmtDate(last_visit), until)}
        </Text>
        {next_reminder && (
          <Text style={s.due}>
            {t('portal.next_service')}: {dueText(next_reminder)}
          </Text>
        )}
      </Tap>
    </Panel>
  );
}

const s = StyleSheet.create({
  open: { gap: 6, padding: 12, borderRadius: 12, backgroundColor: colors.bg },
  due: { ...kit.text, color: colors.warning },
});
