import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';
import { useCourierText } from '@/workspaces/delivery/courierHead';

export default function DeliveryHub() {
  const { t } = useTranslation();
  const courierText = useCourierText();
  const items: HubItem[] = [
    {
      href: '/manage/delivery/dispatch',
      icon: 'clipboard-list-outline',
      title: t('delivery.dispatcher_title'),
      perms: ['delivery.dispatch'],
    },
    {
      href: '/manage/delivery/live',
      icon: 'moped-outline',
      title: courierText('mobile.delivery.live'),
      perms: ['delivery.dispatch', 'delivery.reports'],
    },
    {
      href: '/manage/delivery/dashboard',
      icon: 'view-dashboard-outline',
      title: t('delivery.dashboard_title'),
      perms: ['delivery.reports'],
    },
    {
      href: '/manage/delivery/courier-report',
      icon: 'cash-register',
      title: t('delivery.courier_report_title'),
      perms: ['delivery.reports'],
    },
  ];
  return <Hub items={items} />;
}
