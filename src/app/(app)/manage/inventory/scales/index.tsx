import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';

const perms = ['scale.read'];

export default function ScalesHub() {
  const { t } = useTranslation();
  const items: HubItem[] = [
    {
      href: '/manage/inventory/scales/list',
      icon: 'scale',
      tint: 'green',
      title: t('mobile.inv2.sc.scales'),
      subtitle: t('mobile.inv2.sc.scales_desc'),
      perms,
    },
    {
      href: '/manage/inventory/scales/groups',
      icon: 'folder-multiple-outline',
      tint: 'purple',
      title: t('mobile.inv2.sc.groups'),
      subtitle: t('mobile.inv2.sc.groups_desc'),
      perms,
    },
    {
      href: '/manage/inventory/scales/plu',
      icon: 'barcode',
      tint: 'blue',
      title: t('mobile.inv2.sc.plu'),
      subtitle: t('mobile.inv2.sc.plu_desc'),
      perms,
    },
    {
      href: '/manage/inventory/scales/sync-history',
      icon: 'history',
      tint: 'orange',
      title: t('mobile.inv2.sc.history'),
      subtitle: t('mobile.inv2.sc.history_desc'),
      perms,
    },
  ];
  return <Hub items={items} />;
}
