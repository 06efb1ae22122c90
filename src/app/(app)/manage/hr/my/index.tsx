/*
 * Shows the user's own leave, payslips or trips under one strip of tabs, with a row above it that
 * leads to the timesheet. Each tab has a record of its own, which gets a loader while its tab is
 * selected and null otherwise. The shared head and the props from frame go into whichever list is
 * drawn, so the strip looks the same on each tab while rows, buttons and empty texts differ.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { LeaveCard } from '@/workspaces/hr/leave/leaveCard';
import { fetchOwnLeaveRequests } from '@/workspaces/hr/leaveRequests';
import { fetchOwnLeaveBalances, fetchOwnPayslips } from '@/workspaces/hr/own';
import { Balances, OwnTrip, Payslip } from '@/workspaces/hr/self/cards';
import { fetchOwnTrips } from '@/workspaces/hr/trips';

/**
 * The keys give the Tab type and the order of the chips, the values are translation keys. A new
 * key adds a chip at once, but it also needs a record and a branch below, since a tab without a
 * branch falls through to the leave list.
 */
const TABS = {
  leave: 'mobile.hr2.my.tab_leave',
  payslips: 'mobile.hr2.x.ps.title',
  trips: 'mobile.hr2.w.nav.trips',
} as const;
type Tab = keyof typeof TABS;

/**
 * Both requests run at the same time. Failed balances become an empty list so that the leave
 * requests still show, whereas a failure of the requests themselves rejects the whole load and
 * surfaces as the tab's error.
 */
const fetchLeave = async (year: number) => {
  const [requests, balances] = await Promise.all([
    fetchOwnLeaveRequests(),
    fetchOwnLeaveBalances(year).catch(() => []),
  ]);
  return { requests, balances };
};

/** What everybody finds of their own here: leave, payslips, trips, and the way to their working time. */
export default function MyWork() {
  const { t } = useTranslation();
  const router = useRouter();
  const [tab, setTab] = useState<Tab>('leave');
  // The day string starts with its year, so "2025-03-14" gives 2025. The balances are fetched for
  // that year.
  const year = Number(useToday().slice(0, 4));
  // Each list stays while another one shows.
  const leave = useFresh(tab === 'leave' ? () => fetchLeave(year) : null, { errorText: hrErr });
  const payslips = useFresh(tab === 'payslips' ? fetchOwnPayslips : null, { errorText: hrErr });
  const trips = useFresh(tab === 'trips' ? () => fetchOwnTrips() : null, { errorText: hrErr });
  const head = (
    <>
      <MenuGroup>
        <MenuRow
          first
          lines={2}
          icon="calendar-clock-outline"
          tint="purple"
          title={t('mobile.hr2.w.nav.my_timesheet')}
          onPress={() => router.navigate('/manage/hr/my/timesheet')}
        />
      </MenuGroup>
      <ChipSet
        tabs
        look="segment"
        options={Object.keys(TABS) as Tab[]}
        value={tab}
        onChange={setTab}
        labelOf={(one) => t(TABS[one])}
      />
    </>
  );
  // Takes just the three fields that don't depend on the data type, so one helper serves all three
  // records. Wrapping reload makes sure it gets true on a refresh, whatever the list passes to
  // onRefresh.
  const frame = ({ error, refreshing, reload }: Pick<typeof leave, 'error' | 'refreshing' | 'reload'>) => ({
    ...{ error, refreshing, errorAbove: true, onRefresh: () => reload(true) },
  });
  if (tab === 'payslips')
    return (
      <ListFrame
        {...frame(payslips)}
        items={payslips.data}
        keyOf={(one) => one.run_id}
        row={(one) => <Payslip of={one} />}
        head={head}
        empty={t('mobile.hr2.my.no_payslips')}
      />
    );
  // The add button waits until trips have loaded. An empty array is truthy, so somebody with no
  // trips yet still gets the button.
  if (tab === 'trips')
    return (
      <ListFrame
        {...frame(trips)}
        items={trips.data}
        keyOf={(one) => one.id}
        row={(one) => <OwnTrip of={one} />}
        head={
          <>
            {head}
            {trips.data && <AddButton label={t('mobile.hr2.w.new_trip')} to="/manage/hr/my/new-trip" />}
          </>
        }
        empty={t('mobile.hr2.x.empty')}
      />
    );
  // Leave data is an object and not a list, so the requests are taken out of it, with null
  // standing for not loaded. Each card gets leave.reload, which fetches requests and balances
  // together, so an action on a card can bring both up to date. The heading above the requests is
  // left out when there are none.
  return (
    <ListFrame
      {...frame(leave)}
      items={leave.data?.requests ?? null}
      keyOf={(one) => one.id}
      row={(one) => <LeaveCard of={one} reload={leave.reload} />}
      head={
        <>
          {head}
          {leave.data && (
            <>
              <Balances of={leave.data.balances} />
              <AddButton label={t('mobile.hr2.leave.new_title')} to="/manage/hr/my/new-leave" />
              {leave.data.requests.length > 0 && <SectionLabel>{t('mobile.hr2.my.my_requests')}</SectionLabel>}
            </>
          )}
        </>
      }
      empty={t('mobile.hr2.leave.empty_mine')}
    />
  );
}
