import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';

type Path = HubItem['href']; // some of the screens are still being built

export default function CustomersHub() {
  const { t } = useTranslation();
  const items: HubItem[] = [
    {
      href: '/manage/customers/list' as Path,
      icon: 'account-group-outline',
      title: t('mobile.mgmt.hub_customers_list'),
    },
    {
      href: '/manage/customers/price-lists' as Path,
      icon: 'tag-multiple-outline',
      title: t('mobile.prices.lists_title'),
    },
    {
      href: '/manage/customers/assignments' as Path,
      icon: 'account-switch-outline',
      title: t('mobile.cust2.assignments'),
    },
    {
      href: '/manage/customers/receivables' as Path,
      icon: 'file-document-outline',
      title: t('mobile.mgmt.hub_customers_receivables'),
    },
    {
      href: '/manage/customers/requests' as Path,
      icon: 'account-plus-outline',
      title: t('custreq.title'),
      perms: ['customers.read'],
    },
    {
      href: '/manage/customers/opening-advances' as Path,
      icon: 'cash-refund',
      title: t('mobile.cust3.oa.hub'),
      perms: ['customers.opening_advance', 'customers.read'],
    },
  ];
  return <Hub items={items} />;
}
