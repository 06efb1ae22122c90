import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { TypedDateField } from '@/ui/typedDateField';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { CarLine } from '@/workspaces/avto/car/carLine';
import { avtoPartsErr } from '@/workspaces/avto/partsErrors';
import {
  type AvtoShipment,
  fetchWholeShipment,
  lastWholeShipment,
  patchShipment,
  type WholeShipment,
} from '@/workspaces/avto/shipments';

export default function ShipmentScreen() {
  const { id = '' } = useParams();
  return <Shipment key={id} id={id} />;
}

function Shipment({ id }: { id: string }) {
  const { t } = useTranslation();
  const [start] = useState(() => lastWholeShipment(id)); // the answer takes its time
  const record = useRecord(() => fetchWholeShipment(id), {
    start,
    errorText: avtoPartsErr,
    terms: ({ shipment }) => shipment?.eta ?? null,
  });
  useHeader({ title: record.data?.shipment?.ref ?? '' });
  const saveEta = (eta: string | null, done: () => void) =>
    record.act(
      'eta',
      () => patchShipment(id, { eta }),
      (shipment) => {
        record.setData({ shipment, cars: record.data?.cars ?? [] });
        done();
      },
    );
  return (
    <RecordPage record={record}>
      {({ shipment, cars }) =>
        shipment ? (
          <>
            <About shipment={shipment} saveEta={saveEta} refuse={record.refuse} busy={record.busy !== null} />
            <Cars shipment={shipment} cars={cars} />
          </>
        ) : (
          <PageState inline error={t('avto.not_found')} />
        )
      }
    </RecordPage>
  );
}

type AboutProps = {
  shipment: AvtoShipment;
  saveEta: (eta: string | null, done: () => void) => Promise<void>;
  refuse: (text: string | null) => void;
  busy: boolean;
};

function About({ shipment, saveEta, refuse, busy }: AboutProps) {
  const { t } = useTranslation();
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const [typed, setTyped] = useState<{ eta: string | null; from: string | null } | null>(null); // while it is being changed
  const { ref, kind, carrier, route_from, route_to, departure_date, eta, arrived_date } = shipment;
  const save = () => {
    if (!typed) return;
    if (typed.eta === null) return refuse(t('mobile.avto2.err_date'));
    return saveEta(typed.eta || null, () => setTyped(null));
  };
  return (
    <Panel gap={4}>
      <Text style={kit.heading}>{ref}</Text>
      <Text style={kit.muted}>{joined(codeText('avto.sk_', kind), carrier)}</Text>
      <Pair label={t('avto.route')} value={[route_from, route_to].filter(Boolean).join(' → ')} none="—" />
      <Pair label={t('avto.departure')} value={fmtDate(departure_date)} />
      {typed ? (
        <View style={{ gap: 8 }}>
          {eta !== typed.from && <Pair label="ETA" value={fmtDate(eta)} />}
          <TypedDateField
            autoFocus
            disabled={busy}
            label="ETA"
            value={typed.eta}
            onChange={(day) => setTyped({ ...typed, eta: day })}
            placeholder={t('mobile.avto2.date_ph')}
            invalidText={t('mobile.avto2.err_date')}
          />
          <Button size="s" label={t('avto.save')} busy={busy} onPress={save} />
        </View>
      ) : (
        <Pair
          label="ETA"
          value={
            manages ? (
              <View style={[kit.row, { gap: 6 }]}>
                <Text style={kit.text}>{fmtDate(eta)}</Text>
                <Icon name="pencil-outline" size={18} color={colors.primary} />
              </View>
            ) : (
              fmtDate(eta)
            )
          }
          onPress={manages ? () => setTyped({ eta: eta ?? '', from: eta }) : undefined}
        />
      )}
      <Pair label={t('avto.arrived')} value={fmtDate(arrived_date)} />
    </Panel>
  );
}

function Cars({ shipment: { id, ref }, cars }: { shipment: AvtoShipment; cars: WholeShipment['cars'] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const seesCosts = useAuthStore((s) => hasPerm(s.claims, 'avto.costs'));
  return (
    <>
      <Panel title={t('avto.cars_on_shipment')} gap={0}>
        {cars.length === 0 && <Text style={kit.muted}>—</Text>}
        {cars.map((car, i) => (
          <CarLine
            key={car.id}
            stage
            vin
            first={i === 0}
            car={car}
            onPress={() => router.navigate({ pathname: '/avto/car/[id]', params: { id: car.id } })}
          />
        ))}
      </Panel>
      {manages && cars.length > 0 && (
        <Button
          leads
          icon="truck-fast-outline"
          label={t('avto.move_all')}
          onPress={() => router.navigate({ pathname: '/avto/car/stage', params: { shipment: id, ref } })}
        />
      )}
      {manages && seesCosts && cars.length > 0 && (
        <Button
          leads
          look="soft"
          icon="call-split"
          label={t('avto.split_cost')}
          onPress={() => router.navigate(`/avto/car/cost?shipment=${encodeURIComponent(id)}&n=${cars.length}`)}
        />
      )}
    </>
  );
}
