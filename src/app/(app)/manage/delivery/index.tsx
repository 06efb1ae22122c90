import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';
import { useCourierText } from '@/workspaces/delivery/courierHead';

const DISPATCH = ['delivery.dispatch'];
const REPORTS = ['delivery.reports'];
const BOTH = [...DISPATCH, ...REPORTS];
const PRICES = ['wholesale.upload'];

export default function DeliveryHub() {
  const { t } = useTranslation();
  const courierText = useCourierText();
  const items: HubItem[] = [
    {
      href: '/manage/delivery/dispatch',
      icon: 'clipboard-list-outline',
      title: t('delivery.dispatcher_title'),
      subtitle: t('mobile.deliv2.hub_dispatch_sub'),
      perms: DISPATCH,
    },
    {
      href: '/manage/delivery/plan',
      icon: 'map-marker-path',
      tint: 'blue',
      title: t('mobile.deliv2.route.title'),
      subtitle: t('mobile.deliv2.hub_plan_sub'),
      perms: BOTH,
    },
    {
      href: '/manage/delivery/live',
      icon: 'moped-outline',
      tint: 'green',
      title: courierText('mobile.delivery.live'),
      subtitle: t('mobile.deliv2.hub_live_sub'),
      perms: BOTH,
    },
    {
      href: '/manage/delivery/dashboard',
      icon: 'view-dashboard-outline',
      tint: 'pink',
      title: t('delivery.dashboard_title'),
      subtitle: t('mobile.deliv2.hub_dashboard_sub'),
      perms: REPORTS,
    },
    {
      href: '/manage/delivery/courier-report',
      icon: 'cash-register',
      tint: 'orange',
      title: t('delivery.courier_report_title'),
      subtitle: t('mobile.deliv2.hub_courier_report_sub'),
      perms: REPORTS,
    },
    {
      href: '/manage/delivery/plan/report',
      icon: 'chart-bar',
      tint: 'teal',
      title: t('mobile.deliv2.route.report_title'),
      subtitle: t('mobile.deliv2.hub_plan_report_sub'),
      perms: BOTH,
    },
    {
      href: '/manage/delivery/plan/settings',
      icon: 'cog-outline',
      tint: 'grey',
      title: t('mobile.deliv2.route.settings_title'),
      subtitle: t('mobile.deliv2.hub_settings_sub'),
      perms: BOTH,
    },
    {
      href: '/manage/delivery/wholesale',
      icon: 'file-upload-outline',
      tint: 'green',
      title: t('delivery.wholesale_title'),
      subtitle: t('mobile.deliv2.hub_wholesale_sub'),
      perms: PRICES,
    },
    {
      href: '/manage/delivery/settings',
      icon: 'percent-outline',
      tint: 'orange',
      title: t('delivery.markup_title'),
      subtitle: t('mobile.deliv2.hub_markup_sub'),
      perms: PRICES,
    },
  ];
  return <Hub items={items} />;
}
