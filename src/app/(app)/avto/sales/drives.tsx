import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, fmtTime, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';
import { toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { carTitle } from '@/workspaces/avto/cars';
import { avtoErr } from '@/workspaces/avto/errors';
import { DRIVE_FILTERS, type DriveChip, driveRows } from '@/workspaces/avto/sale/driveForm';
import { TD_TONE } from '@/workspaces/avto/salesKit';
import { fetchTestDrives, type ListedDrive } from '@/workspaces/avto/testDrives';
import { fetchVehicles } from '@/workspaces/avto/vehicles';

type NamedDrive = ListedDrive & { car: string };

/** The drives with their cars' names, for which the server gives the cars of all years: the last answer shows at once. */
const namedDrives = sharedAnswer(
  async (): Promise<NamedDrive[]> => {
    const [drives, cars] = await Promise.all([
      fetchTestDrives(),
      fetchVehicles({ stages: ['for_sale', 'reserved', 'sold'] }),
    ]);
    const names = new Map(cars.map((car) => [car.id, carTitle(car)]));
    return drives.map((drive) => ({ ...drive, car: names.get(drive.vehicle_id) || NONE }));
  },
  { renews: true, personal: true },
);

export default function SalesDrives() {
  const { t } = useTranslation();
  const router = useRouter();
  const today = useToday();
  const [chip, setChip] = useState<DriveChip>('upcoming');
  const { data, error, refreshing, reload } = useShared(namedDrives, { focus: true, errorText: avtoErr });
  return (
    <ListFrame
      items={data && driveRows(data, chip, today)}
      keyOf={(drive) => drive.id}
      row={({ id, starts_at, ends_at, status, car }) => (
        <ListRow
          title={`${fmtDateTime(starts_at)}–${fmtTime(ends_at)}`}
          subtitle={car}
          badge={{ label: codeText('salesA.td_', status), tone: toneOf(TD_TONE, status) }}
          onPress={() => router.navigate(`/avto/sales/drive/${encodeURIComponent(id)}`)}
        />
      )}
      error={error}
      errorAbove
      empty={t('mobile.avto.no_drives')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <AvtoTabs active="s_drives" />
          <AddButton icon="steering" label={`+ ${t('salesA.test_drive')}`} to="/avto/sales/drive/new" />
          <FilterChips
            options={DRIVE_FILTERS.map((key) => ({ key, label: t(`mobile.avto.df_${key}`) }))}
            value={chip}
            onChange={setChip}
          />
        </>
      }
    />
  );
}
