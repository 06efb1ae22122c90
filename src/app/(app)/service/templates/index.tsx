import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchTaskTemplates, itemsOf, type TaskTemplate } from '@/workspaces/service/templates';

/** The checklists from which work orders take their tasks. */
export default function TaskTemplates() {
  const { t } = useTranslation();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'service.settings.manage'));
  return (
    <DataList
      load={() => fetchTaskTemplates()}
      keyExtractor={({ id }) => id}
      searchText={(one) => joined(one.name, one.service_type, ...one.items.map(({ title }) => title))}
      renderItem={(template) => <TemplateRow template={template} />}
      emptyText={t('mobile.svc2.tpl.empty')}
      add={manages ? { label: t('mobile.svc2.tpl.new'), to: '/service/templates/new' } : null}
    />
  );
}

function TemplateRow({ template }: { template: TaskTemplate }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, active } = template;
  const titles = itemsOf(template).map(({ title }) => title);
  return (
    <ListRow
      icon="format-list-checks"
      tint="teal"
      title={template.name}
      subtitle={joined(
        template.service_type,
        t('mobile.svc2.tpl.items_n', { n: titles.length }),
        titles.filter(Boolean).join(', '),
      )}
      subLines={3}
      badge={active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/service/templates/[id]', params: { id } })}
    />
  );
}
