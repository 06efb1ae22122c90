import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { type HeldFile, sendHeld, useHeldFiles, useHeldPhotos } from '@/core/heldFiles';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { HeldFiles } from '@/ui/heldFiles';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { Timeline } from '@/ui/timeline';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { CarCosts } from '@/workspaces/avto/car/costs';
import { CarHead, CarPrices, CarWarnings } from '@/workspaces/avto/car/head';
import { eventLines, stepsOf } from '@/workspaces/avto/car/history';
import { Lifetime } from '@/workspaces/avto/car/lifetime';
import { CarPapers, CarPhotos } from '@/workspaces/avto/car/papers';
import { carTitle } from '@/workspaces/avto/cars';
import { avtoErr } from '@/workspaces/avto/errors';
import { type DocType, isOurs } from '@/workspaces/avto/stages';
import {
  type AvtoVehicle,
  type AvtoVehicleEvent,
  fetchLifetime,
  fetchVehicle,
  fetchVehicleEvents,
  uploadVehicleFile,
} from '@/workspaces/avto/vehicles';

const EVENTS = 15; // of a longer history the newest

export default function CarCard() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const [loads, setLoads] = useState(0);
  const record = useRecord(
    async () => {
      const [car, events] = await Promise.all([fetchVehicle(id), fetchVehicleEvents(id)]);
      setLoads((n) => n + 1);
      return { car, events };
    },
    { errorText: avtoErr },
  );
  useHeader({ title: carTitle(record.data?.car) });
  /** The purpose of a photo names what is on it: "photo", or the type of a paper after "document:". */
  const send = (one: HeldFile) => {
    const [kind, doc] = one.purpose.split(':');
    return record.act(one.purpose, () =>
      sendHeld(one, () =>
        uploadVehicleFile(id, one.file, kind === 'document' ? 'document' : 'photo', (doc as DocType) || null),
      ),
    );
  };
  const route = `/avto/car/${id}`;
  const take = useHeldPhotos(route, send);
  const nameOf = ({ purpose }: HeldFile) => {
    const [, doc] = purpose.split(':');
    return doc ? codeText('avto.doc_', doc) : t('avto.ev_photo');
  };
  const waiting = useHeldFiles(route).length > 0 && <HeldFiles place={route} nameOf={nameOf} onSend={send} />;
  return (
    <RecordPage record={record} waiting={waiting}>
      {({ car, events }) => <Loaded car={car} loads={loads} events={events} take={take} waiting={waiting} />}
    </RecordPage>
  );
}

type Props = {
  car: AvtoVehicle;
  /** How often it was loaded: what it has brought in all is loaded after it. */
  loads: number;
  events: readonly AvtoVehicleEvent[];
  take: (purpose: string) => Promise<void>;
  /** The photos that are still to be sent. */
  waiting: ReactNode;
};

function Loaded({ car, loads, events, take, waiting }: Props) {
  const { t } = useTranslation();
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const lifetime = useFresh(car.costs ? () => fetchLifetime(car.id) : null, { focus: false, watch: String(loads) });
  const snap = (doc?: DocType) => take(doc ? `document:${doc}` : 'photo:');
  return (
    <>
      <CarHead car={car} />
      <CarWarnings car={car} />
      <Panel title={t('mobile.avto.timeline')}>
        <Timeline joined steps={stepsOf(car)} />
      </Panel>
      <CarPrices car={car} />
      {car.costs && !lifetime.error && !!lifetime.data?.lines.length && <Lifetime lifetime={lifetime.data} />}
      {car.costs && <CarCosts id={car.id} costs={car.costs} adds={manages && isOurs(car.stage)} />}
      <CarPapers documents={car.documents} snap={manages ? snap : null} />
      {waiting && <Panel>{waiting}</Panel>}
      <CarPhotos car={car} snap={manages ? snap : null} />
      {events.length > 0 && (
        <Panel title={t('avto.tab_events')}>
          {events.slice(0, EVENTS).map((event) => {
            const [what, when] = eventLines(event);
            return (
              <View key={event.id}>
                <Text style={kit.text}>{what}</Text>
                <Text style={kit.muted}>{when}</Text>
              </View>
            );
          })}
        </Panel>
      )}
    </>
  );
}
