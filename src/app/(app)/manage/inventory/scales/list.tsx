import { useRouter } from 'expo-router';
import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { SearchBox } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Notice } from '@/ui/notice';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { useSearcher } from '@/ui/useSearcher';
import { connectionText, loadScales, scheduleText } from '@/workspaces/catalog/scales';

export default function ScalesList() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore((session) => hasPerm(session.claims, 'scale.manage'));
  const { data, error, refreshing, reload } = useFresh(loadScales);
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const { rows: scales = null, failed = 0 } = data ?? {};
  const find = useSearcher(scales, (scale) => [scale.name, scale.brand, scale.model, scale.place]);
  const shown = scales && find(shownQuery);
  return (
    <ListFrame
      items={shown}
      keyOf={(scale) => scale.id}
      row={(scale) => (
        <ListRow
          icon="scale"
          tint="green"
          title={scale.name}
          subtitle={joined(
            scale.place,
            scale.group,
            connectionText(scale),
            scheduleText(scale.sync_schedule),
            scale.last_sync_at && t('mobile.inv2.sc.last_sync', { at: fmtDateTime(scale.last_sync_at) }),
          )}
          subLines={5}
          badge={scale.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
          onPress={() => router.navigate({ pathname: '/manage/inventory/scales/[id]', params: { id: scale.id } })}
        />
      )}
      error={shown?.length ? null : error}
      empty={t('mobile.inv2.sc.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          {manages && <AddButton label={t('mobile.inv2.sc.new_title')} to="/manage/inventory/scales/new" />}
          {failed > 0 && (
            <Notice
              tone="red"
              icon="alert-circle-outline"
              text={t('mobile.inv2.sc.failure_banner', { count: failed })}
              onPress={() =>
                router.navigate({ pathname: '/manage/inventory/scales/sync-history', params: { status: 'failed' } })
              }
            />
          )}
          <SearchBox inset placeholder={t('mobile.ui.search')} value={query} onChangeText={setQuery} />
        </>
      }
    />
  );
}
