import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Hub, type HubItem, type UrgentItem } from '@/ui/hub';
import { useFresh } from '@/ui/useFresh';
import { fetchOrderCounts } from '@/workspaces/sales/orders';

const fetchWaiting = async () => {
  const [submitted, all] = await Promise.all([fetchOrderCounts({ status_filter: 'submitted' }), fetchOrderCounts({})]);
  return { waiting: submitted.all, portal: all.portal_new };
};

export default function SalesHub() {
  const { t } = useTranslation();
  const seesOrders = useAuthStore(({ claims }) => hasPerm(claims, 'sales_orders.read', 'sales_orders.write'));
  const { data, error } = useFresh(seesOrders ? fetchWaiting : null);
  const counts = error ? null : data;
  const items: HubItem[] = [
    { href: '/manage/sales/history', icon: 'receipt', title: t('mobile.mgmt.hub_sales_history') },
    {
      href: '/manage/sales/orders',
      icon: 'clipboard-text-outline',
      title: t('mobile.mgmt.hub_sales_orders'),
      badge: counts?.waiting,
    },
    { href: '/manage/sales/returns/new', icon: 'undo-variant', title: t('retl.nav'), perms: ['sales.read'] },
    {
      href: '/manage/sales/credit-notes',
      icon: 'file-undo-outline',
      title: t('mobile.sales2.credit_notes'),
      perms: ['ar.read', 'ar.write'],
    },
    {
      href: '/manage/sales/promotions',
      icon: 'sale',
      title: t('nav.promotions'),
      perms: ['catalog.write', 'catalog.read'],
    },
    {
      href: '/manage/sales/promotions/report',
      icon: 'chart-bar',
      title: t('nav.promo_report'),
      perms: ['catalog.write', 'reports.view'],
    },
    {
      href: '/manage/sales/channels',
      icon: 'storefront-outline',
      title: t('nav.sales_channels'),
      perms: ['admin.config'],
    },
    {
      href: '/manage/sales/eqf-export',
      icon: 'folder-zip-outline',
      title: t('mobile.sales2.eqfb.hub_title'),
      perms: ['eqf.export'],
    },
  ];
  const urgent: UrgentItem[] = [];
  if (counts && counts.waiting > 0)
    urgent.push({
      to: '/manage/sales/orders?status=submitted',
      text: t('mobile.hubu.so_waiting', { n: counts.waiting }),
      icon: 'timer-sand',
      tint: 'orange',
    });
  if (counts && counts.portal > 0)
    urgent.push({
      to: '/manage/sales/orders?tab=portal',
      text: t('mobile.hubu.so_portal_new', { n: counts.portal }),
      icon: 'web',
      tint: 'blue',
    });
  return <Hub items={items} urgent={counts && urgent} />;
}
