import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';

export default function CustomersHub() {
  const { t } = useTranslation();
  const items: HubItem[] = [
    {
      href: '/manage/customers/list',
      icon: 'account-group-outline',
      title: t('mobile.mgmt.hub_customers_list'),
    },
    {
      href: '/manage/customers/price-lists',
      icon: 'tag-multiple-outline',
      title: t('mobile.prices.lists_title'),
    },
    {
      href: '/manage/customers/assignments',
      icon: 'account-switch-outline',
      title: t('mobile.cust2.assignments'),
    },
    {
      href: '/manage/customers/receivables',
      icon: 'file-document-outline',
      title: t('mobile.mgmt.hub_customers_receivables'),
    },
    {
      href: '/manage/customers/requests',
      icon: 'account-plus-outline',
      title: t('custreq.title'),
      perms: ['customers.read'],
    },
    {
      href: '/manage/customers/opening-advances',
      icon: 'cash-refund',
      title: t('mobile.cust3.oa.hub'),
      perms: ['customers.opening_advance', 'customers.read'],
    },
  ];
  return <Hub items={items} />;
}
