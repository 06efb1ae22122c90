import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { joined, NONE } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchModifierGroups } from '@/workspaces/restaurant/menu';
import { groupTerms, optionsText } from '@/workspaces/restaurant/modifier/rules';

/** What guests can choose with their dishes. */
export default function ModifierGroups() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.menu.manage'));
  const to = (id: string) => ({ pathname: '/restaurant/modifiers/[id]', params: { id } }) as const;
  return (
    <DataList
      load={() => fetchModifierGroups()}
      keyExtractor={({ id }) => id}
      searchText={({ name, modifiers }) => [name, ...modifiers.map((one) => one.name)].join(' ')}
      renderItem={(group) => (
        <ListRow
          icon="tune-variant"
          tint={group.active ? 'purple' : 'grey'}
          title={joined(group.name, ...groupTerms(group))}
          subtitle={optionsText(group.modifiers) || NONE}
          subLines={6}
          onPress={manages ? () => router.navigate(to(group.id)) : undefined}
        />
      )}
      emptyText={t('mobile.rest2.mod.empty')}
      add={manages ? { label: t('mobile.rest2.mod.new'), to: to('new') } : null}
    />
  );
}
