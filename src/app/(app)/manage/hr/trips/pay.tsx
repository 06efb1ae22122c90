import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { joined, NONE } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { QuoteCard } from '@/workspaces/hr/employee/quoteCard';
import { useStaffRights } from '@/workspaces/hr/employee/rights';
import { hrErr } from '@/workspaces/hr/errors';
import { HIDDEN, mask } from '@/workspaces/hr/kit';
import { daysOfTrip } from '@/workspaces/hr/trip/tripCard';
import { fetchTripQuote, fetchTrips } from '@/workspaces/hr/trips';

const count = (n: unknown) => (n === null || n === undefined ? NONE : String(n));

/** What the payroll pays for a trip. The rate alone would tell what somebody earns. */
export default function TripPay() {
  const { seesPay } = useStaffRights();
  return seesPay ? (
    <Pay />
  ) : (
    <PageScroll>
      <Text style={kit.heading}>{HIDDEN}</Text>
    </PageScroll>
  );
}

function Pay() {
  const { t } = useTranslation();
  const { id = '' } = useParams();
  const load = async () => {
    const [trips, quote] = await Promise.all([fetchTrips(), fetchTripQuote(id)]);
    return { trip: trips.find((one) => one.id === id), quote };
  };
  const record = useFresh(load, { question: id, errorText: hrErr });
  const trip = record.data?.trip;
  useHeader({ title: trip ? joined(trip.trip_no, trip.employee_name) : t('mobile.hr2.w.pay') });
  return (
    <RecordPage record={record}>
      {({ trip, quote }) => (
        <>
          <Panel title={t('mobile.hr2.w.pay')}>
            {trip && <Text style={kit.text}>{joined(trip.destination, daysOfTrip(trip))}</Text>}
            <Pair label={t('mobile.hr2.w.work_days')} value={count(quote.basis.working_days)} />
            <Pair label={t('mobile.hr2.w.rest_days')} value={count(quote.basis.rest_days)} />
            {trip?.daily_allowance !== null && trip?.daily_allowance !== undefined && (
              <Pair
                label={t('mobile.hr2.w.per_diem')}
                value={`${mask(trip.daily_allowance)} / ${t('mobile.hr2.w.day')}`}
              />
            )}
          </Panel>
          <QuoteCard quote={quote} />
        </>
      )}
    </RecordPage>
  );
}
