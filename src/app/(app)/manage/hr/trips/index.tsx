import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { StaffField } from '@/workspaces/hr/kit';
import { TripCard } from '@/workspaces/hr/trip/tripCard';
import { fetchTrips, TRIP_STATUSES } from '@/workspaces/hr/trips';

const CHIPS = ['all', ...TRIP_STATUSES] as const;

/** Who travels for the company, and what becomes of it. */
export default function Trips() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const seesPay = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.view_amounts'));
  const [employee, setEmployee] = useState('');
  const [chip, setChip] = useState<(typeof CHIPS)[number]>('all');
  const filter = { employee_id: employee, status: chip === 'all' ? undefined : chip };
  const { data, error, refreshing, reload } = useFresh(() => fetchTrips(filter), {
    question: `${employee} ${chip}`,
    errorText: hrErr,
  });
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.id}
      row={(one) => <TripCard of={one} reload={reload} writes={writes} seesPay={seesPay} />}
      head={
        <>
          <AddButton label={t('mobile.hr2.w.new_trip')} to="/manage/hr/trips/new" />
          {writes && (
            <MenuGroup>
              <MenuRow
                first
                lines={2}
                icon="history"
                tint="teal"
                title={t('mobile.hr2.w.record_past_trip')}
                onPress={() => router.navigate('/manage/hr/trips/new?record=1')}
              />
            </MenuGroup>
          )}
          <StaffField
            title={t('mobile.hr2.w.employee')}
            none={t('mobile.hr2.w.all_employees')}
            value={employee}
            onChange={setEmployee}
          />
          <ChipSet
            tabs
            look="tint"
            options={CHIPS}
            value={chip}
            onChange={setChip}
            labelOf={(one) => (one === 'all' ? t('common.status_all') : t(`mobile.hr2.w.trip_status.${one}`))}
          />
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
