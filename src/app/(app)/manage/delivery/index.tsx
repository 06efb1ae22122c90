import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';

export default function DeliveryHub() {
  const { t } = useTranslation();
  const items: HubItem[] = [
    {
      href: '/manage/delivery/dispatch',
      icon: 'clipboard-list-outline',
      title: t('delivery.dispatcher_title'),
      perms: ['delivery.dispatch'],
    },
    {
      href: '/manage/delivery/dashboard',
      icon: 'view-dashboard-outline',
      title: t('delivery.dashboard_title'),
      perms: ['delivery.reports'],
    },
  ];
  return <Hub items={items} />;
}
