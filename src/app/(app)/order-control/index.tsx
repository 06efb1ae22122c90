import { fmtDate } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { fetchReorderList } from '@/workspaces/manager/orderControl';

export default function OrderControl() {
  const { data, error, refreshing, reload } = useFresh(() => fetchReorderList());
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => row.customer_id}
      row={(row) => <ListRow icon="account-outline" title={row.name} subtitle={fmtDate(row.expected_date)} />}
      error={error}
      errorAbove
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
