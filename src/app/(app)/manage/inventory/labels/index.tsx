import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
import { fetchLabelTemplates } from '@/workspaces/catalog/labelTemplates';

export default function LabelTemplatesScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore((s) => hasPerm(s.claims, 'catalog.write'));
  return (
    <DataList
      load={fetchLabelTemplates}
      keyExtractor={(template) => template.id}
      searchText={(template) => template.name}
      emptyText={t('mobile.inv2.lbl.empty')}
      add={writes ? { label: t('mobile.hubu.label_new'), to: '/manage/inventory/labels/new' } : null}
      renderItem={({ id, name, pageW, pageH, isDefault }) => (
        <ListRow
          icon="label-outline"
          tint={isDefault ? 'purple' : 'grey'}
          title={name}
          subtitle={t('mobile.inv2.lbl.size', { w: pageW, h: pageH })}
          badge={isDefault ? { label: t('mobile.inv2.lbl.default'), tone: 'purple' } : null}
          onPress={
            writes ? () => router.navigate({ pathname: '/manage/inventory/labels/[id]', params: { id } }) : undefined
          }
        />
      )}
    />
  );
}
