import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { shareNew } from '@/core/files';
import { codeText } from '@/i18n/codeText';
import { unbroken, upper } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchDealPrint } from '@/workspaces/avto/deals';
import { avtoErr } from '@/workspaces/avto/errors';
import { type Paper, paperOf, paperPage, printDocOf } from '@/workspaces/avto/sale/paper';

/** One paper of a sale, to be read, sent and printed. */
export default function DealPrint() {
  const params = useParams();
  const { t, i18n } = useTranslation();
  const { id = '' } = params;
  const doc = printDocOf(params.doc);
  const day = useBusinessToday();
  const fresh = useFresh(() => fetchDealPrint(id), { question: id, errorText: avtoErr });
  const { error, run } = useAction(avtoErr);
  const data = fresh.data;
  const paper = data && paperOf(t, doc, data, day);
  const share = async () => {
    if (!data || !paper) return;
    const page = paperPage(paper, data.doc_no, i18n.language);
    await run('share', () => shareNew(`${doc}-${data.doc_no}.html`, page, 'text/html'));
  };
  useHeader({
    title: codeText('salesA.doc_', doc),
    headerRight: () =>
      paper && <HeaderSquare icon="share-variant-outline" label={t('mobile.avto2.share')} onPress={share} />,
  });
  return (
    <RecordPage record={{ ...fresh, data: paper, refusal: error }}>{(shown) => <Sheet paper={shown} />}</RecordPage>
  );
}

const Sheet = ({ paper: { head, title, lines, bullets, after, signatures } }: { paper: Paper }) => (
  <Panel pad={18} gap={12}>
    <View style={s.head}>
      {head.map((text, i) => (
        <Text key={i} style={[kit.muted, s.end]}>
          {text}
        </Text>
      ))}
    </View>
    <Text style={s.title} accessibilityRole="header">
      {upper(title)}
    </Text>
    {[...lines, ...bullets.map((text) => `• ${text}`), ...after].map((text, i) => (
      <Text key={i} style={kit.text} selectable>
        {unbroken(text)}
      </Text>
    ))}
    <View style={s.signatures}>
      {signatures.map((who) => (
        <View key={who} style={s.signature}>
          <Text style={kit.muted}>{who}</Text>
        </View>
      ))}
    </View>
  </Panel>
);

const s = StyleSheet.create({
  head: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  end: { flexShrink: 1 },
  title: { ...kit.heading, textAlign: 'center', marginVertical: 8 },
  signatures: { flexDirection: 'row', gap: 24, marginTop: 56 },
  signature: { flex: 1, paddingTop: 4, borderTopWidth: 1, borderTopColor: '#9A9A9A' },
});
