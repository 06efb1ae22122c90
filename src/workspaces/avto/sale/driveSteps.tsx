import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { FilePart } from '@/platform/files';
import { Button } from '@/ui/button';
import { Locked } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { type SignatureHandle, SignaturePad } from '@/ui/signature';
import { kit } from '@/ui/styles';
import { useAllAdded, useUnsaved } from '@/ui/unadded';
import type { useRecord } from '@/ui/useRecord';
import { isBadKm, KmField, readKm } from '../numbers';
import { type AvtoTestDrive, testDriveAction } from '../testDrives';
import { Choice } from './choice';
import { FUEL_LEVELS } from './driveForm';

// What is done with a test drive on its day.

export type DriveRecord = ReturnType<typeof useRecord<AvtoTestDrive>>;
type Props = { drive: AvtoTestDrive; record: DriveRecord };

/** The car leaves, once the driver's licence is photographed. */
export function StartBox({ drive, record }: Props) {
  const { t } = useTranslation();
  const [km, setKm] = useState('');
  const [fuel, setFuel] = useState<(typeof FUEL_LEVELS)[number] | null>(null);
  const typing = useRef(false);
  useEffect(() => {
    const known = drive.vehicle?.mileage_km;
    if (known && !typing.current) setKm((now) => now || String(known));
  }, [drive]); // each answer fills what is still empty
  const busy = record.busy === 'start';
  const start = () =>
    record.act('start', () => testDriveAction(drive.id, 'start', { start_km: readKm(km) || null, fuel_pct: fuel }));
  return (
    <Panel>
      <Locked on={busy}>
        <KmField
          label={t('salesA.start_km')}
          value={km}
          onChange={setKm}
          onFocus={() => {
            typing.current = true;
          }}
          onBlur={() => {
            typing.current = false;
          }}
        />
        <Choice
          label={t('svcA.fuel')}
          options={FUEL_LEVELS}
          value={fuel}
          onChange={setFuel}
          labelOf={(level) => `${level}%`}
        />
        {!drive.licence_file_id && <Text style={kit.muted}>{t('avto.err_licence_required')}</Text>}
        <Button
          label={t('salesA.start_drive')}
          disabled={!drive.licence_file_id || isBadKm(km)}
          busy={busy}
          onPress={start}
        />
      </Locked>
    </Panel>
  );
}

export function FinishBox({ drive, record }: Props) {
  const { t } = useTranslation();
  const [km, setKm] = useState('');
  const busy = record.busy === 'finish';
  const allAdded = useAllAdded(record.refuse);
  const finish = () => {
    if (allAdded()) record.act('finish', () => testDriveAction(drive.id, 'finish', { end_km: readKm(km) || null }));
  };
  return (
    <Panel>
      <Locked on={busy}>
        <KmField label={t('salesA.end_km')} value={km} onChange={setKm} />
        <Button label={t('salesA.finish_drive')} disabled={isBadKm(km)} busy={busy} onPress={finish} />
      </Locked>
    </Panel>
  );
}

/** `onSigned` gets what makes a file of the drawing. */
export function SignBox({ onSigned }: { onSigned: (draw: () => Promise<FilePart>) => Promise<unknown> }) {
  const { t } = useTranslation();
  const pad = useRef<SignatureHandle>(null);
  const [isEmpty, setEmpty] = useState(true);
  useUnsaved(t('mobile.avto.signature_unsaved'), !isEmpty);
  const save = async () => {
    if (pad.current) await onSigned(pad.current.toFile);
  };
  return (
    <Panel title={t('svcA.customer_signature')}>
      <SignaturePad ref={pad} height={200} onChange={setEmpty} />
      <Button look="soft" label={t('svcA.clear')} disabled={isEmpty} onPress={() => pad.current?.clear()} />
      <Button label={t('svcA.save_signature')} disabled={isEmpty} onPress={save} />
    </Panel>
  );
}
