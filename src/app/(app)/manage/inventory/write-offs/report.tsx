import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareExcel } from '@/core/files';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { Across } from '@/ui/form';
import { money, serverQty, unbroken } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { PlaceField, usePlaces } from '@/ui/placeField';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import {
  fetchWoPlaces,
  fetchWriteoffReport,
  type WriteOffReportGroup,
  type WriteOffReportRow,
  writeoffReportExportPath,
} from '@/workspaces/inventory/writeoffs';

const GROUPS: readonly WriteOffReportGroup[] = ['month', 'purpose', 'person', 'product'];

/** What the goods that were written off have cost, added up. */
export default function WriteoffReport() {
  const { t } = useTranslation();
  const [group, setGroup] = useState<WriteOffReportGroup>('month');
  const [date_from, setFrom] = useState('');
  const [date_to, setTo] = useState('');
  const [location_id, setPlace] = useState<string | null>(null);
  const places = usePlaces(fetchWoPlaces);
  const filter = { date_from, date_to, location_id };
  const { data, error, refreshing, reload } = useFresh(() => fetchWriteoffReport(group, filter), {
    question: JSON.stringify([group, filter]),
    focus: false,
  });

  const share = () =>
    shareExcel(writeoffReportExportPath(group, filter), `anbar-silinmeleri-${group}`).catch(() =>
      tell(t('export.failed')),
    );
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare icon="microsoft-excel" label={t('export.label')} onPress={share} />
      </HeaderActions>
    ),
  });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <Text style={kit.muted}>{t('mobile.inv2.wor.hint')}</Text>
      <Across>
        <DateField sheet clearable label={t('mobile.inv2.f.from')} value={date_from} onChange={setFrom} />
        <DateField sheet clearable label={t('mobile.inv2.f.to')} value={date_to} onChange={setTo} />
      </Across>
      <PlaceField
        title={t('mobile.inv2.wo.warehouse')}
        places={places}
        all={t('mobile.inv2.wor.all_warehouses')}
        value={location_id}
        onChange={setPlace}
      />
      <ChipSet
        options={GROUPS}
        value={group}
        onChange={setGroup}
        labelOf={(one) => t(`mobile.inv2.wor.by_${one}`)}
        look="tint"
        tabs
      />
      {(!data || error) && <PageState inline error={error} onRetry={() => reload()} />}
      {data && <Rows rows={data} />}
    </PageScroll>
  );
}

function Rows({ rows }: { rows: readonly WriteOffReportRow[] }) {
  const { t } = useTranslation();
  if (rows.length === 0) {
    return (
      <Panel>
        <Text style={kit.muted}>{t('mobile.inv2.wo.empty')}</Text>
      </Panel>
    );
  }
  const seen = rows.some(({ cost }) => cost !== null);
  return (
    <Panel>
      {rows.map(({ key, label, docs, qty, cost }, i) => (
        <Pair
          key={key}
          line={i > 0 ? 'above' : undefined}
          label={label}
          sub={t('mobile.inv2.wor.docs_qty', { docs, qty: serverQty(qty) })}
          value={money(cost)}
        />
      ))}
      <Pair
        line="above"
        bold="both"
        label={t('mobile.inv2.wo.total')}
        value={unbroken(money(seen ? sumMoney(rows.map(({ cost }) => cost)) : null))}
      />
    </Panel>
  );
}
