import { useTranslation } from 'react-i18next';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { TripForm } from '@/workspaces/hr/trip/tripForm';

export default function NewTrip() {
  const { t } = useTranslation();
  const past = useParams().record === '1';
  useHeader({ title: t(past ? 'mobile.hr2.w.record_past_trip' : 'mobile.hr2.w.new_trip') });
  return <TripForm past={past} />;
}
