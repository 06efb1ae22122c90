import { useTranslation } from 'react-i18next';
import { Hub, type HubItem, type UrgentItem } from '@/ui/hub';
import { useFresh } from '@/ui/useFresh';
import { fetchInventorySummary } from '@/workspaces/inventory/stock';

export default function InventoryHub() {
  const { t } = useTranslation();
  const { data, error, reload, refreshing } = useFresh(fetchInventorySummary);
  const tile = (key: string, title: string, icon: HubItem['icon']): HubItem => ({
    href: `/manage/inventory/${key}` as HubItem['href'],
    title,
    icon,
  });
  const items = [
    tile('catalog', t('mobile.inventory.catalog'), 'cube-outline'),
    tile('catalog/scan', t('mobile.inventory.scan'), 'barcode-scan'),
    tile('count', t('mobile.inventory.count'), 'file-document-outline'),
    tile('stock', t('mobile.inventory.stock'), 'map-marker-outline'),
    tile('movements', t('mobile.inventory.movements'), 'swap-horizontal'),
    tile('transfers', t('mobile.inventory.transfers'), 'truck-outline'),
    tile('write-offs', t('mobile.inv2.hub.writeoffs'), 'delete-sweep-outline'),
    tile('reorder', t('mobile.inventory.reorder'), 'clipboard-list-outline'),
    tile('categories', t('mobile.inventory.categories'), 'tag-outline'),
    tile('brands', t('mobile.inv2.hub.brands'), 'certificate-outline'),
    tile('locations', t('mobile.inventory.locations'), 'storefront-outline'),
    tile('expiry', t('mobile.inv2.hub.expiry'), 'calendar-alert'),
    tile('catalog/quick-entry', t('mobile.inv2.hub.quick_entry'), 'lightning-bolt-outline'),
    tile('labels', t('mobile.inv2.hub.labels'), 'label-outline'),
    tile('scales', t('mobile.inv2.hub.scales'), 'scale'),
    tile('costing', t('mobile.inv2.hub.costing'), 'calculator-variant-outline'),
  ];
  const urgent: UrgentItem[] | null = data && !error ? urgentOf(data) : null;
  return <Hub items={items} urgent={urgent} refreshing={refreshing} onRefresh={() => reload(true)} />;

  function urgentOf({ out_of_stock_items: out, low_stock_items: low }: typeof data & object) {
    const rows: UrgentItem[] = [];
    if (out > 0)
      rows.push({
        to: '/manage/inventory/stock?status=out_of_stock',
        text: t('mobile.hubu.out_of_stock', { n: out }),
        icon: 'package-variant-remove',
        tint: 'red',
      });
    if (low > 0)
      rows.push({
        to: '/manage/inventory/reorder',
        text: t('mobile.hubu.low_stock', { n: low }),
        icon: 'alert-outline',
        tint: 'orange',
      });
    return rows;
  }
}
