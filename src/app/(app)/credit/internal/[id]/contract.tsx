import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { shareText } from '@/platform/files';
import { unbroken } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchInternalCredit, type InternalCredit } from '@/workspaces/credit/calls';
import { contractText } from '@/workspaces/credit/contract';
import { creditErr } from '@/workspaces/credit/errors';

export default function ContractTextScreen() {
  const { id } = useParams<{ id: string }>();
  const { data, error, reload } = useFresh(() => fetchInternalCredit(id), {
    question: id,
    focus: false,
    errorText: creditErr,
  });
  return data ? <Contract credit={data} /> : <PageState error={error} onRetry={() => reload()} />;
}

function Contract({ credit }: { credit: InternalCredit }) {
  const { t } = useTranslation();
  const { title, date, paragraphs, captions, rows, signatures, text } = contractText(credit);
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="share-variant-outline"
          label={t('mobile.kredit4.share')}
          onPress={() => shareText(text, title).catch(() => {})}
        />
      </HeaderActions>
    ),
  });
  return (
    <PageScroll>
      <View style={s.page}>
        <Text style={s.title}>{title}</Text>
        <Text style={s.date}>{date}</Text>
        {paragraphs.map((paragraph) => (
          <Text key={paragraph} style={kit.text}>
            {unbroken(paragraph)}
          </Text>
        ))}
        <View>
          <Row cells={captions} head />
          {rows.map((cells) => (
            <Row key={cells[0]} cells={cells} />
          ))}
        </View>
        <View style={s.signatures}>
          {signatures.map((who) => (
            <Text key={who} style={s.signature}>
              {who}
            </Text>
          ))}
        </View>
      </View>
      <Text style={kit.muted}>{t('mobile.kredit4.ct.no_pdf')}</Text>
    </PageScroll>
  );
}

const WIDTHS = [0.4, 1.4, 1.5, 1.4, 1.5];

const Row = ({ cells, head }: { cells: string[]; head?: boolean }) => (
  <View style={[s.row, head && s.head]}>
    {cells.map((cell, i) => (
      <Text key={WIDTHS[i] + i} style={[s.cell, { flex: WIDTHS[i] }, i > 1 && s.amount, head && s.caption]}>
        {cell}
      </Text>
    ))}
  </View>
);

const s = StyleSheet.create({
  page: { ...kit.card, borderRadius: 6, paddingHorizontal: 14, paddingVertical: 20, gap: 12 },
  title: { ...kit.heading, textAlign: 'center' },
  date: { ...kit.muted, textAlign: 'center' },
  row: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 6,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border,
  },
  head: { borderBottomWidth: 1, borderBottomColor: colors.text },
  cell: { ...fonts.body, fontSize: 12, color: colors.text, fontVariant: ['tabular-nums'] },
  amount: { textAlign: 'right' },
  caption: { ...fonts.bodyBold, fontSize: 11 },
  signatures: { flexDirection: 'row', gap: 24, paddingTop: 44 },
  signature: {
    ...kit.muted,
    flex: 1,
    paddingTop: 6,
    borderTopWidth: 1,
    borderTopColor: colors.text,
    textAlign: 'center',
  },
});
