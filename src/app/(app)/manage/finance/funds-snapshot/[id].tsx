import { useTranslation } from 'react-i18next';
import { fetchLocationMovements } from '@/core/company/moneyPlaces';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { finErr } from '@/workspaces/finance/errors';
import { flowColor, signed } from '@/workspaces/finance/places';

/** What came into a place and went out of it. */
export default function NodeMovementsScreen() {
  const { t } = useTranslation();
  const { id, name, ...days } = useParams<{ id: string; name?: string; from?: string; to?: string }>();
  const [range, setRange] = useRange(days);
  const { from, to } = range;
  useHeader({ title: name || t('mobile.fin2.fs.movements_title') });
  const { data, error, refreshing, reload } = useFresh(() => fetchLocationMovements(id, from, to), {
    question: `${id} ${from} ${to}`,
    errorText: finErr,
  });
  return (
    <ListFrame
      items={data}
      keyOf={(row) => row.id}
      row={({ flow, created_at, other_location_name, reason, created_by_name, amount }) => {
        const comesIn = flow === 'in';
        return (
          <ListRow
            icon={comesIn ? 'arrow-down-bold-circle-outline' : 'arrow-up-bold-circle-outline'}
            tint={comesIn ? 'green' : 'red'}
            title={joined(t(comesIn ? 'mobile.fin2.fs.flow_in' : 'mobile.fin2.fs.flow_out'), fmtDate(created_at))}
            subtitle={joined(other_location_name, reason, created_by_name)}
            value={signed(amount, comesIn)}
            valueColor={flowColor(comesIn)}
          />
        );
      }}
      head={<DateRangeBar value={range} onChange={setRange} />}
      error={error}
      errorAbove
      empty={t('mobile.fin2.fs.no_movements')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
