import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { ChoiceChips } from '@/ui/form';
import { joined, money, NONE } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { ListRow } from '@/ui/rows';
import { isOpen } from '@/workspaces/pos/shift/figures';
import { shiftTimes, varianceColor } from '@/workspaces/pos/shift/looks';
import { fetchShiftHistory, type Shift } from '@/workspaces/pos/shifts';

const FILTERS = ['all', 'closed', 'open'] as const;

export default function ShiftHistory() {
  const { t } = useTranslation();
  const allowed = useAuthStore((s) => hasPerm(s.claims, 'cash.read'));
  const [filter, setFilter] = useState<(typeof FILTERS)[number]>('all');
  if (!allowed) return <PageState error={t('mobile.pos2.no_permission')} />;
  return (
    <DataList
      key={filter}
      load={async () => (await fetchShiftHistory(filter === 'all' ? undefined : filter)).items}
      keyExtractor={(shift) => shift.id}
      renderItem={(shift) => <ShiftRow shift={shift} />}
      emptyText={t('mobile.pos2.shifts.empty')}
      searchText={(shift) => [shift.cashier_name, shift.location_name, shift.terminal_name].join(' ')}
      header={
        <ChoiceChips
          options={FILTERS}
          selected={filter}
          onSelect={setFilter}
          labelOf={(one) => t(`mobile.pos2.shifts.filter_${one}`)}
        />
      }
    />
  );
}

function ShiftRow({ shift }: { shift: Shift }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, cashier_name: who = '', location_name: where = '', variance } = shift;
  const open = isOpen(shift);
  const known = variance !== null && variance !== undefined;
  return (
    <ListRow
      icon="cash-register"
      tint={open ? 'green' : 'purple'}
      title={joined(who, where) || NONE}
      subtitle={shiftTimes(shift)}
      value={known ? money(variance) : undefined}
      valueColor={varianceColor(Number(variance))}
      badge={{
        label: t(`mobile.pos2.shifts.status_${open ? 'open' : 'closed'}`),
        tone: open ? 'green' : 'grey',
      }}
      onPress={() => router.navigate({ pathname: '/pos/shifts/[id]', params: { id, who, where } })}
    />
  );
}
