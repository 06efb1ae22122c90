import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { fmtDateTime, joined, money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { ListRow } from '@/ui/rows';
import type { Tone } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { fetchPOEvents } from '@/workspaces/purchasing/orders';

const LOOKS: Record<string, [IconName, Tone]> = {
  created: ['file-plus-outline', 'purple'],
  received: ['package-variant-closed', 'green'],
  receipt: ['package-down', 'green'],
  invoice: ['file-document-outline', 'orange'],
  payment: ['cash-minus', 'blue'],
  completed: ['check-decagram-outline', 'green'],
  cancelled: ['close-circle-outline', 'red'],
};

/** What has happened to an order. */
export default function POEventsScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  return (
    <DataList
      key={id}
      load={async () => (await fetchPOEvents(id)).events}
      keyExtractor={({ kind, when, ref_doc_no, detail }) => [kind, when, ref_doc_no, detail].join(':')}
      emptyText={t('mobile.pur2.po.history_empty')}
      renderItem={({ kind, when, ref_doc_no, detail, amount }) => {
        const [icon, tint] = LOOKS[kind] ?? ['circle-small', 'grey'];
        return (
          <ListRow
            icon={icon}
            tint={tint}
            title={codeText('mobile.pur2.event.', kind)}
            subtitle={joined(fmtDateTime(when), ref_doc_no, (kind === 'receipt' || kind === 'payment') && detail)}
            value={amount != null ? money(amount) : undefined}
          />
        );
      }}
    />
  );
}
