import { useRouter } from 'expo-router';
import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { YearStepper } from '@/ui/monthPicker';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useSearcher } from '@/ui/useSearcher';
import { hrErr } from '@/workspaces/hr/errors';
import { LeaveCard } from '@/workspaces/hr/leave/leaveCard';
import { fetchLeaveRequests, LEAVE_STATUSES, type LeaveRequest } from '@/workspaces/hr/leaveRequests';

const CHIPS = [...LEAVE_STATUSES, 'all'] as const;
const fieldsOf = (one: LeaveRequest) => [one.employee_name, one.leave_type_name, one.request_no];

/** Who has asked for leave, and what becomes of it. */
export default function LeaveRequests() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const settles = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const thisYear = Number(useToday().slice(0, 4));
  const [chosen, setYear] = useState<number | null>(null); // null: this year
  const year = chosen ?? thisYear;
  const [chip, setChip] = useState<(typeof CHIPS)[number]>('pending');
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const status = chip === 'all' ? undefined : chip;
  const { data, error, refreshing, reload } = useFresh(() => fetchLeaveRequests({ status, year }), {
    question: chip,
    watch: String(year),
    errorText: hrErr,
  });
  const find = useSearcher(data, fieldsOf);
  return (
    <ListFrame
      items={data && find(shownQuery)}
      keyOf={(one) => one.id}
      row={(one) => <LeaveCard of={one} reload={reload} showEmployee canReview={writes} />}
      head={
        <>
          <AddButton label={t('mobile.hr2.leave.new_title')} to="/manage/hr/leave/new" />
          <MenuGroup>
            <MenuRow
              first
              icon="scale-balance"
              tint="green"
              title={t('mobile.hr2.w.balances')}
              subtitle={t('mobile.hr4.leave.balances_desc')}
              onPress={() => router.navigate('/manage/hr/leave/balances')}
            />
            {settles && (
              <>
                <MenuRow
                  icon="format-list-bulleted-type"
                  tint="purple"
                  title={t('mobile.hr2.w.leave_types')}
                  subLines={2}
                  subtitle={t('mobile.hr4.leave.types_desc')}
                  onPress={() => router.navigate('/manage/hr/leave/types')}
                />
                <MenuRow
                  lines={2}
                  icon="calendar-sync-outline"
                  tint="orange"
                  title={t('mobile.hr2.w.accrual_year_end')}
                  subLines={2}
                  subtitle={t('mobile.hr4.leave.jobs_desc')}
                  onPress={() => router.navigate('/manage/hr/leave/jobs')}
                />
              </>
            )}
          </MenuGroup>
          <YearStepper year={year} onChange={setYear} />
          <ChipSet
            tabs
            look="tint"
            options={CHIPS}
            value={chip}
            onChange={setChip}
            labelOf={(one) => (one === 'all' ? t('common.status_all') : t(`mobile.hr2.leave.status_${one}`))}
          />
          <SearchBox inset placeholder={t('mobile.hr2.leave.search')} value={query} onChangeText={setQuery} />
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.hr2.leave.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
