import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import { LongPage } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { carTitle } from '@/workspaces/avto/cars';
import { km } from '@/workspaces/avto/numbers';
import { CarStage, dueText, EstimateLink } from '@/workspaces/portal/carParts';
import { fetchPortalCar, type PortalCar, type PortalCarOrder } from '@/workspaces/portal/cars';
import { portalError } from '@/workspaces/portal/shared';

/** A car of the customer: what is booked, what is due, and what was done. */
export default function PortalCarScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id = '' } = useParams();
  const { data, error, refreshing, reload } = useFresh(() => fetchPortalCar(id), {
    question: id,
    errorText: portalError,
  });
  useHeader({ title: data ? carTitle(data.car) : '' });
  const path = data?.booking_path;
  const book = (path: string) =>
    router.navigate({ pathname: '/portal/cars/book', params: { path, plate: data?.car.plate ?? '' } });
  return (
    <LongPage error={error} refreshing={refreshing} onRefresh={() => reload(true)} waits={data === null}>
      {data && <Facts car={data.car} />}
      {path && <Button size="l" icon="calendar-clock" label={t('portal.book_service')} onPress={() => book(path)} />}
      {data?.bookings.map(({ id, starts_at, service }) => (
        <Panel key={id} gap={4} edge={TINT.blue.fg}>
          <Text style={kit.strong}>{t('portal.booked_for', { when: fmtDateTime(starts_at) })}</Text>
          {!!service && <Text style={kit.text}>{service}</Text>}
        </Panel>
      ))}
      {!!data?.reminders.length && (
        <Panel fill="orange" title={t('portal.next_service')} gap={4}>
          {data.reminders.map((due) => (
            <Text key={dueText(due)} style={kit.text}>
              {dueText(due)}
            </Text>
          ))}
        </Panel>
      )}
      {data && <SectionLabel>{t('portal.history')}</SectionLabel>}
      {data?.orders.length === 0 && <Text style={kit.muted}>{t('portal.no_history')}</Text>}
      {data?.orders.map((order) => (
        <Visit key={order.id} order={order} />
      ))}
    </LongPage>
  );
}

function Facts({ car }: { car: PortalCar['car'] }) {
  const { t } = useTranslation();
  const { plate, vin, mileage_km, engine, colour, warranty } = car;
  return (
    <Panel gap={4}>
      <Text style={kit.heading}>{carTitle(car)}</Text>
      <Text style={kit.text}>{joined(plate, vin && `VIN ${vin}`)}</Text>
      <Text style={kit.muted}>
        {joined(
          mileage_km !== null && `${t('portal.mileage')}: ${km(mileage_km)}`,
          engine && `${t('portal.engine')}: ${engine}`,
          colour,
        )}
      </Text>
      {warranty && (
        <Text style={[kit.text, { color: warranty.active ? TINT.green.fg : colors.textMuted }]}>
          {joined(`${t('portal.warranty')}: ${fmtDate(warranty.until)}`, !!warranty.km && km(warranty.km))}
        </Text>
      )}
    </Panel>
  );
}

/** What the workshop did at one visit. */
function Visit({ order }: { order: PortalCarOrder }) {
  const { t } = useTranslation();
  const { wo_no, stage, created_at, delivered_at, mileage_km, complaint, jobs, total, estimate_path } = order;
  return (
    <Panel gap={6}>
      <View style={s.head}>
        <Text style={kit.strong}>{joined(fmtDate(delivered_at || created_at), wo_no)}</Text>
        <CarStage stage={stage} />
      </View>
      {mileage_km !== null && <Text style={kit.muted}>{km(mileage_km)}</Text>}
      {!!complaint && <Text style={kit.text}>{complaint}</Text>}
      {jobs
        .filter((job) => job.approval !== 'declined')
        .map(({ name, amount }, i) => (
          <View key={`${i} ${name}`} style={s.line}>
            <Text style={[kit.text, kit.fill]}>{name}</Text>
            <Text style={kit.amount}>{money(amount)}</Text>
          </View>
        ))}
      <View style={[s.line, kit.divided, s.total]}>
        <Text style={[kit.strong, kit.fill]}>{t('svcA.total')}</Text>
        <Text style={kit.amount}>{money(total)}</Text>
      </View>
      <EstimateLink path={estimate_path} />
    </Panel>
  );
}

const s = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 8 },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: 10 },
  total: { paddingTop: 6 },
});
