import { useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { Hub, type HubItem } from '@/ui/hub';
import type { IconName } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { MenuGroup, MenuRow, StatCard } from '@/ui/rows';
import type { Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { BookingRow, useBooksOnline } from '@/workspaces/service/bookingRow';
import { fetchServiceDashboard, fetchServiceProfile, type ServiceDashboard } from '@/workspaces/service/settings';

const TILES: [screen: string, icon: IconName, title: ParseKeys, ...perms: string[]][] = [
  ['work-orders', 'clipboard-text-outline', 'mobile.svc2.wo.title', 'work_order.view', 'work_order.create'],
  ['calendar', 'calendar-month-outline', 'mobile.svc2.cal.title', 'work_order.view'],
  ['requests', 'inbox-arrow-down-outline', 'mobile.svc2.req.title', 'service.view', 'service_request.manage'],
  ['quotations', 'file-document-edit-outline', 'mobile.svc2.quote.title', 'service.view', 'service_quotation.manage'],
  ['reports', 'chart-box-outline', 'mobile.svc2.rep.title', 'service.view'],
  ['templates', 'format-list-checks', 'mobile.svc2.tpl.title', 'service.settings.manage'],
  ['settings', 'cog-outline', 'mobile.svc2.settings.title', 'service.settings.manage'],
];

const FIGURES: [field: keyof ServiceDashboard, icon: IconName, tint: Tone, label: ParseKeys, isMoney?: true][] = [
  ['open_jobs', 'briefcase-outline', 'purple', 'mobile.svc2.dash.open_jobs'],
  ['in_progress', 'progress-wrench', 'orange', 'mobile.svc2.dash.in_progress'],
  ['due_today', 'calendar-today', 'blue', 'mobile.svc2.dash.due_today'],
  ['overdue', 'clock-alert-outline', 'red', 'mobile.svc2.dash.overdue'],
  ['billing_ready', 'receipt-text-check-outline', 'green', 'mobile.svc2.dash.billing_ready'],
  ['unbilled_count', 'receipt-text-outline', 'grey', 'mobile.svc2.dash.unbilled'],
  ['revenue_mtd', 'cash-plus', 'green', 'mobile.svc2.dash.revenue_mtd', true],
  ['profit_mtd', 'chart-line', 'teal', 'mobile.svc2.dash.profit_mtd', true],
];

/** How the service stands, and the ways to all of the workspace. What can't be loaded is left out. */
export default function ServiceHome() {
  const { t } = useTranslation();
  const sees = useAuthStore(({ claims }) => hasPerm(claims, 'service.view'));
  const profile = useFresh(fetchServiceProfile);
  const { data, error } = useFresh(sees ? fetchServiceDashboard : null);
  const items = TILES.map(([screen, icon, title, ...perms]) => ({
    href: `/service/${screen}` as HubItem['href'],
    icon,
    title: t(title),
    perms,
  }));
  return (
    <Hub label={t('mobile.svc2.sections')} items={items}>
      {!profile.error && profile.data?.profile === 'avto' && <Workshop />}
      {data && !error && (
        <Figures across={2}>
          {FIGURES.map(([field, icon, tint, label, isMoney]) => (
            <StatCard
              key={field}
              icon={icon}
              tint={tint}
              value={isMoney ? money(data[field]) : String(data[field])}
              label={t(label)}
            />
          ))}
        </Figures>
      )}
    </Hub>
  );
}

/** A company that repairs cars does so in another workspace. */
function Workshop() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const repairs = hasPerm(claims, 'avto.service');
  const sets = hasPerm(claims, 'service.settings.manage');
  const books = useBooksOnline();
  return (
    <>
      <Notice tone="blue" icon="car-wrench" text={t('mobile.svc2.profile_avto')} />
      {repairs && (
        <MenuGroup>
          <MenuRow
            first
            icon="car-wrench"
            tint="purple"
            lines={2}
            title={t('mobile.svc2.open_workshop')}
            onPress={() => router.navigate('/avto/service')}
          />
        </MenuGroup>
      )}
      {(sets || books) && (
        <MenuGroup>
          {sets && (
            <MenuRow
              first
              icon="cog-outline"
              tint="grey"
              title={t('mobile.svc2.settings.profile_title')}
              subtitle={t('mobile.svc2.settings.profile_avto')}
              onPress={() => router.navigate('/service/settings')}
            />
          )}
          {books && <BookingRow first={!sets} />}
        </MenuGroup>
      )}
    </>
  );
}
