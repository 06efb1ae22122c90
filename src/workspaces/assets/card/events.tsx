import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, unbroken } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { FixedAsset } from '../assets';
import { EntryLink } from '../kit';
import { useFaLists } from '../lists';
import { eventText } from '../texts';
import { numbered } from './general';
import { eventDetail } from './rules';

/** What has happened to the asset, the latest first. */
export function Events({ asset: { events } }: { asset: FixedAsset }) {
  const { t } = useTranslation();
  const lists = useFaLists();
  if (events.length === 0) return <Text style={kit.muted}>{t('mobile.fa3.no_events')}</Text>;
  return [...events].reverse().map((event) => {
    const { id, type, date, note, user, journal_entry_id, doc_no } = event;
    const detail = eventDetail(event, lists.data);
    return (
      <Panel key={id} gap={4}>
        <View style={kit.row}>
          <Text style={[kit.strong, kit.fill]}>{eventText(type)}</Text>
          <Text style={kit.muted}>{fmtDate(date)}</Text>
        </View>
        {!!detail && <Text style={kit.text}>{unbroken(detail)}</Text>}
        {!!note && <Text style={kit.text}>{note}</Text>}
        {!!user && <Text style={kit.muted}>{user}</Text>}
        {journal_entry_id && (
          <EntryLink label={t('mobile.fa3.journal')} {...numbered({ id: journal_entry_id, doc_no })} />
        )}
      </Panel>
    );
  });
}
