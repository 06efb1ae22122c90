import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { type HeldFile, holdFile, sendHeld, useHeldFiles, useHeldPhotos } from '@/core/heldFiles';
import { codeText } from '@/i18n/codeText';
import type { FilePart } from '@/platform/files';
import { Button } from '@/ui/button';
import { fmtDateTime, fmtTime, joined, NONE } from '@/ui/format';
import { HeldFiles } from '@/ui/heldFiles';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, toneOf } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { CarPhoto } from '@/workspaces/avto/car/carPhoto';
import { carTitle } from '@/workspaces/avto/cars';
import { avtoErr } from '@/workspaces/avto/errors';
import { km } from '@/workspaces/avto/numbers';
import { type DriveRecord, FinishBox, SignBox, StartBox } from '@/workspaces/avto/sale/driveSteps';
import { TD_TONE } from '@/workspaces/avto/salesKit';
import {
  type AvtoTestDrive,
  type DriveFile,
  fetchTestDrive,
  testDriveAction,
  uploadTestDriveFile,
} from '@/workspaces/avto/testDrives';

export default function TestDriveCard() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

/** The photo of the licence and the signature. What could not be sent waits, also while the drive doesn't load. */
function useDriveFiles(id: string, record: DriveRecord) {
  const { t } = useTranslation();
  const route = `/avto/sales/drive/${id}`;
  const held = useHeldFiles(route);
  const send = (one: HeldFile) =>
    record.act(one.purpose, () => sendHeld(one, () => uploadTestDriveFile(id, one.purpose as DriveFile, one.file)));
  const snap = useHeldPhotos(route, send);
  const sign = async (draw: () => Promise<FilePart>) => {
    const file = await draw().catch((e) => record.refuse(avtoErr(e)));
    if (file) await send(await holdFile(route, file, 'signature'));
  };
  const isSigning = record.busy === 'signature' || held.some(({ purpose }) => purpose === 'signature');
  const nameOf = ({ purpose }: HeldFile) => t(purpose === 'signature' ? 'svcA.customer_signature' : 'salesA.licence');
  const waiting = held.length > 0 && <HeldFiles place={route} nameOf={nameOf} onSend={send} />;
  return { snap, sign, isSigning, waiting };
}

function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const record = useRecord(() => fetchTestDrive(id), {
    errorText: avtoErr,
    terms: ({ status }, action) => (action === 'licence' || action === 'signature' ? undefined : status),
  });
  useHeader({ title: record.data ? t('salesA.test_drive') : '' });
  const files = useDriveFiles(id, record);
  return (
    <RecordPage record={record} waiting={files.waiting}>
      {(drive) => <Loaded drive={drive} record={record} {...files} />}
    </RecordPage>
  );
}

type Props = { drive: AvtoTestDrive; record: DriveRecord } & ReturnType<typeof useDriveFiles>;

function Loaded({ drive, record, snap, sign, isSigning, waiting }: Props) {
  const { t } = useTranslation();
  const { id, status, vehicle_id, licence_file_id, signature_file_id } = drive;
  const isActive = status === 'booked' || status === 'started';
  return (
    <>
      <Head drive={drive} />
      {waiting && <Panel>{waiting}</Panel>}
      {(isActive || licence_file_id) && (
        <Panel title={t('salesA.licence')}>
          {licence_file_id && (
            <>
              <Text style={s.done}>✓ {t('salesA.photo_taken')}</Text>
              <CarPhoto vehicleId={vehicle_id} fileId={licence_file_id} fit="contain" style={s.photo} />
            </>
          )}
          {isActive && (
            <Button
              look={licence_file_id ? 'soft' : 'fill'}
              icon="camera-outline"
              label={t('salesA.take_licence')}
              busy={record.busy === 'licence'}
              onPress={() => snap('licence')}
            />
          )}
        </Panel>
      )}
      {status === 'booked' && <StartBox drive={drive} record={record} />}
      {signature_file_id ? (
        <Panel title={t('svcA.customer_signature')}>
          <Text style={s.done}>✓ {t('salesA.signed')}</Text>
          <CarPhoto vehicleId={vehicle_id} fileId={signature_file_id} fit="contain" style={[s.photo, s.paper]} />
        </Panel>
      ) : (
        isActive && !isSigning && <SignBox onSigned={sign} />
      )}
      {status === 'started' && <FinishBox drive={drive} record={record} />}
      {isActive && (
        <Button
          look="line"
          tone="red"
          label={t('avto.cancel')}
          busy={record.busy === 'cancel'}
          onPress={() => record.act('cancel', () => testDriveAction(id, 'cancel', {}))}
        />
      )}
    </>
  );
}

function Head({ drive }: { drive: AvtoTestDrive }) {
  const { t } = useTranslation();
  const { vehicle, customer, status, starts_at, ends_at, start_km, fuel_pct, end_km } = drive;
  return (
    <Panel gap={4}>
      <Text style={kit.heading}>{carTitle(vehicle) || NONE}</Text>
      <Pill label={codeText('salesA.td_', status)} tone={toneOf(TD_TONE, status)} />
      <Text style={kit.text}>{`${fmtDateTime(starts_at)}–${fmtTime(ends_at)}`}</Text>
      <Text style={kit.muted}>{joined(customer?.name, customer?.phone)}</Text>
      {start_km !== null && (
        <Text style={kit.text}>
          {t('salesA.started_km', { n: km(start_km), fuel: fuel_pct === null ? NONE : `${fuel_pct}%` })}
        </Text>
      )}
      {status === 'done' && end_km !== null && (
        <Text style={s.done}>{t('salesA.drive_done', { a: km(start_km) || NONE, b: km(end_km) })}</Text>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  done: { ...kit.text, color: TINT.green.fg },
  photo: { width: '100%', height: 180, borderRadius: 12 },
  paper: { backgroundColor: colors.surface },
});
