import { fetchNotifications } from '@/core/push';
import { fmtDateTime } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';

export default function Notifications() {
  const { data, error, refreshing, reload } = useFresh(() => fetchNotifications({ limit: 50 }));
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => row.id}
      row={(row) => <ListRow icon="bell-outline" title={row.title} subtitle={fmtDateTime(row.created_at)} />}
      error={error}
      errorAbove
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
