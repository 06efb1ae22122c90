import { useTranslation } from 'react-i18next';
import { Hub, type HubItem } from '@/ui/hub';

export default function PurchasingHub() {
  const { t } = useTranslation();
  const tile = (key: string, title: string, icon: HubItem['icon'], perms: string[]): HubItem => ({
    href: `/manage/purchasing/${key}` as HubItem['href'],
    title,
    icon,
    perms,
  });
  return (
    <Hub
      items={[
        tile('vendors', t('mobile.purchasing.hub_vendors'), 'truck-outline', ['vendors.read', 'vendors.write']),
        tile('orders', t('mobile.purchasing.hub_orders'), 'clipboard-list-outline', [
          'po.read',
          'po.write',
          'po.approve',
        ]),
        tile('goods-received', t('mobile.pur2.hub.goods_received'), 'package-down', ['po.read', 'po.write']),
        tile('returns', t('mobile.pur2.hub.returns'), 'keyboard-return', ['po.read', 'po.write']),
        tile('payables', t('mobile.purchasing.hub_payables'), 'file-document-outline', ['ap.read', 'ap.write']),
        tile('supplier-payments', t('mobile.pur2.hub.supplier_payments'), 'cash-multiple', ['ap.read', 'ap.write']),
        tile('quick-buy', t('mobile.misc4.qb.title'), 'lightning-bolt-outline', ['po.approve']),
      ]}
    />
  );
}
