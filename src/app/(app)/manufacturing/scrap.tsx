import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ownName } from '@/i18n/ownName';
import { DataList } from '@/ui/dataList';
import { joined, money, NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { type DowntimeReason, fetchDowntimeReasons } from '@/workspaces/manufacturing/reasons';
import { fetchScrapLog, type ScrapLogEntry } from '@/workspaces/manufacturing/traces';

/** Entries have no id of their own. */
type Entry = ScrapLogEntry & { key: string };

/** What went to waste or was rejected, and what it has cost. */
export default function ScrapLog() {
  const { t } = useTranslation();
  const [total, setTotal] = useState<number | null>(null);
  const [reasons, setReasons] = useState<DowntimeReason[]>([]);
  const load = async (): Promise<Entry[]> => {
    // The log is worth reading without the names of the company's own reasons.
    const [log, own] = await Promise.all([fetchScrapLog(), fetchDowntimeReasons('scrap').catch(() => null)]);
    setTotal(log.reduce((all, { cost }) => all + numberOf(cost), 0));
    if (own) setReasons(own);
    return log.map((entry, i) => ({ ...entry, key: String(i) }));
  };
  return (
    <DataList
      load={load}
      keyExtractor={({ key }) => key}
      searchText={({ ref_no, product_name }) => `${ref_no} ${product_name ?? ''}`}
      renderItem={(entry) => <Row entry={entry} own={reasons.find(({ id }) => id === entry.reason)} />}
      emptyText={t('mobile.mfg4.scrap.empty')}
      header={
        total !== null && (
          <Panel gap={4}>
            <Text style={kit.muted}>{t('mobile.mfg4.scrap.total_cost')}</Text>
            <Text style={[fonts.bodyBold, { fontSize: 24, color: colors.text }]}>{money(total)}</Text>
          </Panel>
        )
      }
    />
  );
}

function Row({ entry, own }: { entry: ScrapLogEntry; own?: DowntimeReason }) {
  const { t, i18n } = useTranslation();
  const { reason, source_type: type, location_name: place, cost_included: included } = entry;
  const reasonName = own
    ? ownName(i18n.language, own.name_az, own.name_ru, own.name_en)
    : reason && codeText('mobile.mfg2.scrapreason.', reason);
  const some = (label: string, qty: ScrapLogEntry['scrap_qty']) => numberOf(qty) > 0 && `${label} ${serverQty(qty)}`;
  return (
    <ListRow
      icon="trash-can-outline"
      tint="red"
      title={entry.product_name || NONE}
      subtitle={joined(
        entry.ref_no,
        reasonName,
        some(t('mobile.mfg4.scrap.scrap_qty'), entry.scrap_qty),
        some(t('mobile.mfg4.scrap.rejected_qty'), entry.rejected_qty),
        place && `${t('mobile.mfg4.scrap.warehouse')}: ${place}`,
      )}
      subLines={5}
      badge={{ label: codeText('mobile.mfg4.scrap.type_', type), tone: type === 'disassembly' ? 'blue' : 'grey' }}
      value={included ? undefined : money(entry.cost)}
      valueColor={colors.danger}
    >
      {included && <Text style={kit.muted}>{t('mobile.mfg4.scrap.included')}</Text>}
    </ListRow>
  );
}
