import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { MenuRow } from '@/ui/rows';

const BOOKING = '/avto/service/booking-settings';

/** Whether the user may set up how customers book a repair themselves. */
export function useBooksOnline(): boolean {
  const repairs = useAuthStore(({ claims }) => hasPerm(claims, 'avto.service'));
  return useMenuAllowed()(BOOKING) && repairs;
}

export function BookingRow({ first }: { first?: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <MenuRow
      first={first}
      icon="calendar-clock"
      tint="blue"
      title={t('mobile.svc2.book.title')}
      subtitle={t('mobile.svc2.book.sub')}
      subLines={2}
      onPress={() => router.navigate(BOOKING as Href)}
    />
  );
}
