import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { ChoiceChips } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { type Equipment, fetchEquipment } from '@/workspaces/manufacturing/equipment';
import {
  fetchMaintenance,
  MAINTENANCE_STATUSES,
  type MaintenanceRequest,
} from '@/workspaces/manufacturing/maintenance';
import { hours, isDue, pmLabel, STATUS_TONE } from '@/workspaces/manufacturing/service/texts';

const TABS = ['requests', 'equipment'] as const;
const STATUSES = ['all', ...MAINTENANCE_STATUSES] as const;
type Planned = MaintenanceRequest & { machine: Equipment | undefined };

async function load(status: string): Promise<Planned[]> {
  const [requests, machines] = await Promise.all([
    fetchMaintenance(status === 'all' ? undefined : status),
    fetchEquipment().catch((): Equipment[] => []), // only for how often it is serviced
  ]);
  const byId = new Map(machines.map((one) => [one.id, one]));
  return requests.map((one) => ({ ...one, machine: byId.get(one.equipment_id ?? '') }));
}

/** The machines, and the work on them. */
export default function Maintenance() {
  const { t } = useTranslation();
  const [tab, setTab] = useState<(typeof TABS)[number]>('requests');
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.maintenance'));
  const asks = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.maintenance', 'manufacturing.shopfloor'));
  const tabs = (
    <ChoiceChips
      options={TABS}
      selected={tab}
      onSelect={setTab}
      labelOf={(name) => t(`mobile.mfg2.qual.maint.${name === 'requests' ? 'title' : 'equipment_list'}`)}
    />
  );
  if (tab === 'equipment') {
    const to = { pathname: '/manufacturing/maintenance/equipment/[id]', params: { id: 'new' } } as const;
    return (
      <DataList
        key={tab}
        load={() => fetchEquipment()}
        keyExtractor={({ id }) => id}
        searchText={({ code, name, work_center_name }) => joined(code, name, work_center_name)}
        renderItem={(machine) => <MachineRow machine={machine} opens={manages} />}
        emptyText={t('mobile.mfg2.qual.maint.no_equipment')}
        add={manages ? { label: t('mobile.mfg2.qual.maint.new_equipment_title'), to } : null}
        header={tabs}
      />
    );
  }
  const to = { pathname: '/manufacturing/maintenance/[id]', params: { id: 'new' } } as const;
  return (
    <DataList
      key={`${tab} ${status}`}
      load={() => load(status)}
      keyExtractor={({ id }) => id}
      searchText={(one) => joined(one.req_no, one.title, one.equipment_name, one.work_center_name)}
      renderItem={(request) => <RequestRow request={request} />}
      emptyText={t('mobile.mfg2.qual.maint.empty')}
      add={asks ? { label: t('mobile.mfg2.qual.maint.new_request_title'), to } : null}
      header={
        <>
          {tabs}
          <ChoiceChips
            options={STATUSES}
            selected={status}
            onSelect={setStatus}
            labelOf={(name) =>
              t(name === 'all' ? 'mobile.mfg2.qual.all_statuses' : `mobile.mfg2.qual.maint.status.${name}`)
            }
          />
        </>
      }
    />
  );
}

function RequestRow({ request }: { request: Planned }) {
  const router = useRouter();
  const { id, kind, status, machine } = request;
  const tone = toneOf(STATUS_TONE, status);
  const start = request.planned_start ?? request.started_at;
  return (
    <ListRow
      icon={kind === 'preventive' ? 'calendar-check-outline' : 'wrench-outline'}
      tint={tone}
      title={joined(request.req_no, request.title)}
      subLines={3}
      subtitle={joined(
        codeText('mobile.mfg2.qual.maint.kind.', kind),
        kind === 'preventive' && pmLabel(machine),
        request.equipment_name || request.work_center_name,
        start && fmtDateTime(start),
      )}
      badge={{ label: codeText('mobile.mfg2.qual.maint.status.', status), tone }}
      onPress={() => router.navigate({ pathname: '/manufacturing/maintenance/[id]', params: { id } })}
    />
  );
}

function MachineRow({ machine, opens }: { machine: Equipment; opens: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, active, mtbf_hours, mttr_hours, breakdowns } = machine;
  const due = isDue(machine);
  const plan = pmLabel(machine);
  return (
    <ListRow
      icon="cog-outline"
      tint={due ? 'red' : active ? 'teal' : 'grey'}
      title={joined(machine.code, machine.name)}
      subLines={6}
      subtitle={joined(
        machine.work_center_name,
        `${t('mobile.mfg2.qual.maint.running_hours')} ${hours(machine.running_hours)}`,
        `${t('mobile.mfg2.qual.maint.since_service')} ${hours(machine.hours_since_service)}`,
        numberOf(mtbf_hours) !== 0 && `MTBF ${hours(mtbf_hours)}`,
        numberOf(mttr_hours) !== 0 && `MTTR ${hours(mttr_hours)}`,
        `${t('mobile.mfg2.qual.maint.breakdowns')} ${breakdowns ?? 0}`,
        plan ? `${t('mobile.mfg2.qual.maint.pm_plan')}: ${plan}` : t('mobile.mfg2.qual.maint.no_pm'),
      )}
      badge={
        due
          ? { label: t('mobile.mfg2.qual.maint.service_due'), tone: 'red' }
          : active
            ? null
            : { label: t('mobile.mfg2.qual.inactive'), tone: 'grey' }
      }
      onPress={
        opens
          ? () => router.navigate({ pathname: '/manufacturing/maintenance/equipment/[id]', params: { id } })
          : undefined
      }
    />
  );
}
