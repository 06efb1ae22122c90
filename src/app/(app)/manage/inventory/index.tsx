import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { ActionGrid, ActionTile } from '@/ui/hub';
import type { IconName } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';

export default function InventoryHub() {
  const { t } = useTranslation();
  const allowed = useMenuAllowed();
  const tiles: { to: Href & string; label: string; icon: IconName }[] = [
    { to: '/manage/inventory/catalog', label: t('mobile.inventory.catalog'), icon: 'cube-outline' },
    { to: '/manage/inventory/catalog/scan', label: t('mobile.inventory.scan'), icon: 'barcode-scan' },
    { to: '/manage/inventory/categories', label: t('mobile.inventory.categories'), icon: 'tag-outline' },
    { to: '/manage/inventory/brands', label: t('mobile.inv2.hub.brands'), icon: 'certificate-outline' },
    {
      to: '/manage/inventory/catalog/quick-entry',
      label: t('mobile.inv2.hub.quick_entry'),
      icon: 'lightning-bolt-outline',
    },
    { to: '/manage/inventory/labels', label: t('mobile.inv2.hub.labels'), icon: 'label-outline' },
    { to: '/manage/inventory/scales', label: t('mobile.inv2.hub.scales'), icon: 'scale' },
  ];
  return (
    <PageScroll>
      <ActionGrid>
        {tiles
          .filter((tile) => allowed(tile.to))
          .map((tile) => (
            <ActionTile key={tile.to} {...tile} />
          ))}
      </ActionGrid>
    </PageScroll>
  );
}
