import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, fmtDateTime, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { ImportCard } from '@/workspaces/avto/car/importCard';
import { avtoErr } from '@/workspaces/avto/errors';
import { groupsOf } from '@/workspaces/avto/importBoard';
import { fetchImport, type ImportCar, type ImportEvent } from '@/workspaces/avto/shipments';
import type { CarShipment } from '@/workspaces/avto/vehicles';

const EVENTS = 10; // the newest

/** The head of a group, or one of its cars. */
type Row = { key: string; car: ImportCar } | { key: string; car: null; shipment: CarShipment | null };
const rowsOf = (cars: readonly ImportCar[]): Row[] =>
  groupsOf(cars).flatMap(({ key, shipment, cars }) => [
    { key: `group ${key}`, car: null, shipment },
    ...cars.map((car) => ({ key: car.id, car })),
  ]);

/** The cars on their way from abroad. */
export default function ImportBoard() {
  const { t } = useTranslation();
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const { data, error, refreshing, reload } = useFresh(fetchImport, { errorText: avtoErr });
  return (
    <ListFrame
      items={data && rowsOf(data.vehicles)}
      keyOf={(row) => row.key}
      row={(row) => (row.car ? <ImportCard car={row.car} /> : <GroupHead shipment={row.shipment} manages={manages} />)}
      error={error}
      errorAbove
      empty={t('avto.no_import')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <AvtoTabs active="import" />
          {manages && <AddButton label={t('mobile.hubu.shipment_new')} to={'/avto/shipment/new' as never} />}
        </>
      }
      foot={!!data?.events.length && <Events events={data.events.slice(0, EVENTS)} />}
    />
  );
}

function GroupHead({ shipment, manages }: { shipment: CarShipment | null; manages: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  if (!shipment) {
    return (
      <View style={s.head}>
        <Icon name="car-multiple" size={24} color={colors.textMuted} />
        <Text style={[kit.heading, kit.fill]}>{t('mobile.avto.no_shipment')}</Text>
      </View>
    );
  }
  const { id, ref, route_from, route_to, departure_date, eta } = shipment;
  const about = joined(
    route_from && route_to && `${route_from} → ${route_to}`,
    departure_date && `${t('avto.departure')} ${fmtDate(departure_date)}`,
    eta && t('avto.eta', { d: fmtDate(eta) }),
  );
  return (
    <View style={s.head}>
      <Icon name="ferry" size={24} color={colors.primary} />
      <Tap
        style={s.texts}
        onPress={() => router.navigate({ pathname: '/avto/shipment/[id]', params: { id } } as never)}
      >
        <Text style={[kit.heading, s.link]}>{`${ref} ›`}</Text>
        {about !== '' && <Text style={kit.muted}>{about}</Text>}
      </Tap>
      {manages && (
        <Button
          leads
          size="s"
          look="soft"
          label={t('avto.move_all')}
          onPress={() => router.navigate({ pathname: '/avto/car/stage', params: { shipment: id, ref } })}
        />
      )}
    </View>
  );
}

function Events({ events }: { events: readonly ImportEvent[] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const whatOf = ({ to_stage, message }: ImportEvent) =>
    to_stage
      ? codeText('avto.st_', to_stage)
      : `${t('avto.ev_document')}: ${message ? codeText('avto.doc_', message) : ''}`;
  return (
    <>
      <SectionLabel>{t('avto.recent_events')}</SectionLabel>
      <Panel gap={0}>
        {events.map((event, i) => (
          <InnerRow
            key={event.id}
            first={i === 0}
            lines={3}
            title={joined(event.vehicle, whatOf(event))}
            sub={joined(event.at && fmtDateTime(event.at), event.actor)}
            onPress={
              event.vehicle_id
                ? () => router.navigate(`/avto/car/${encodeURIComponent(event.vehicle_id ?? '')}`)
                : undefined
            }
          />
        ))}
      </Panel>
    </>
  );
}

const s = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10, paddingTop: 8 },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 160, gap: 2 },
  link: { color: colors.primary },
});
