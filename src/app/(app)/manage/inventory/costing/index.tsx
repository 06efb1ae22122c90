import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import type { IconName } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';

type Entry = { to: Href & string; title: string; subtitle: string; icon: IconName; tint: Tone; perms: string[] };

export default function CostingMenu() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const entries: Entry[] = [
    {
      to: '/manage/inventory/costing/settings',
      title: t('mobile.inv2.cost.settings.title'),
      subtitle: t('mobile.inv2.cost.menu.settings'),
      icon: 'cog-outline',
      tint: 'purple',
      perms: ['cost.settings', 'inventory.cost.view'],
    },
    {
      to: '/manage/inventory/costing/changes',
      title: t('mobile.inv2.cost.md.list_title'),
      subtitle: t('mobile.inv2.cost.menu.changes'),
      icon: 'swap-horizontal',
      tint: 'blue',
      perms: ['cost.method.change', 'inventory.cost.view'],
    },
    {
      to: '/manage/inventory/costing/standard',
      title: t('mobile.inv2.cost.sq.list_title'),
      subtitle: t('mobile.inv2.cost.menu.standard'),
      icon: 'tag-text-outline',
      tint: 'orange',
      perms: ['cost.standard', 'inventory.cost.view'],
    },
    {
      to: '/manage/inventory/costing/valuation',
      title: t('mobile.inv2.cost.rep.valuation'),
      subtitle: t('mobile.inv2.cost.menu.valuation'),
      icon: 'scale-balance',
      tint: 'green',
      perms: ['inventory.cost.view'],
    },
  ];
  const shown = entries.filter(({ perms }) => hasPerm(claims, ...perms));
  return (
    <PageScroll>
      <Text style={kit.muted}>{t('mobile.inv2.cost.menu_hint')}</Text>
      {shown.length > 0 ? (
        <MenuGroup>
          {shown.map(({ to, perms, ...row }, i) => (
            <MenuRow key={to} {...row} lines={2} subLines={3} first={i === 0} onPress={() => router.navigate(to)} />
          ))}
        </MenuGroup>
      ) : (
        <Text style={kit.muted}>{t('mobile.inv2.no_permission')}</Text>
      )}
    </PageScroll>
  );
}
