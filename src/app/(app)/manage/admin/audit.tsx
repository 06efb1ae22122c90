import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { SearchBox } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { PagedList } from '@/ui/pagedList';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import { type AuditEntry, fetchAudit } from '@/workspaces/admin/audit';

export default function AuditScreen() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const q = useDebounced(search.trim(), 300);
  const list = usePaged((offset) => fetchAudit({ q, limit: 50, offset }), q, { focus: false });
  return (
    <PagedList
      list={list}
      keyOf={(entry) => entry.id}
      row={(entry) => <Entry {...entry} />}
      head={<SearchBox placeholder={t('mobile.admin_extra.audit_search')} value={search} onChangeText={setSearch} />}
      empty={t('mobile.admin_extra.audit_empty')}
    />
  );
}

function Entry({ action, created_at, entity_type, entity_label, actor_name }: AuditEntry) {
  const about = joined(entity_type, entity_label);
  return (
    <Panel gap={3}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{action}</Text>
        <Text style={kit.muted}>{fmtDateTime(created_at)}</Text>
      </View>
      {about !== '' && (
        <Text style={kit.text} numberOfLines={2}>
          {about}
        </Text>
      )}
      <Text style={kit.muted}>{actor_name || '—'}</Text>
    </Panel>
  );
}
