import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { shareText } from '@/platform/files';
import { fmtDate, joined } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { asText, deliveredIn, projectText, signerText } from '@/workspaces/projects/act/content';
import { projectErr } from '@/workspaces/projects/errors';
import { type AcceptanceAct, fetchAcceptance } from '@/workspaces/projects/goLive';

/** What the customer signs for, laid out like a sheet of paper. */
export default function AcceptanceView() {
  const { t } = useTranslation();
  const { id = '' } = useParams<{ id?: string }>();
  const record = useFresh(() => fetchAcceptance(id), { question: id, focus: false, errorText: projectErr });
  const act = record.data;
  useHeader({
    title: act?.doc_no ?? '',
    headerBackTitle: t('mobile.common.back'), // leaves the number its room
    headerRight: () =>
      act && (
        <HeaderSquare
          icon="share-variant-outline"
          label={t('mobile.prj2.share')}
          onPress={() => shareText(asText(act, t)).catch(() => {})}
        />
      ),
  });
  return <RecordPage record={record}>{(now) => <Sheet act={now} />}</RecordPage>;
}

function Sheet({ act }: { act: AcceptanceAct }) {
  const { t } = useTranslation();
  const { seller, customer, project } = act.snapshot;
  return (
    <View style={s.sheet}>
      <View style={s.head}>
        <Text style={kit.strong}>
          {seller.name}
          {seller.voen && <Text style={kit.muted}>{` · VÖEN ${seller.voen}`}</Text>}
        </Text>
        <Text style={kit.muted}>{joined(act.doc_no, fmtDate(act.act_date))}</Text>
      </View>
      <Text style={s.title} accessibilityRole="header">
        {t('prj.act.title')}
      </Text>
      <Text style={kit.text}>{t('prj.act.intro')}</Text>
      <Text style={kit.text}>
        <Text style={kit.strong}>{`${t('prj.act.project')}: `}</Text>
        {projectText(act)}
      </Text>
      {deliveredIn(act, t).map(({ title, lines }) => (
        <View key={title} style={s.list}>
          <Text style={kit.strong}>{title}</Text>
          {lines.map((line, i) => (
            <Text key={i} style={kit.text}>{`• ${line}`}</Text>
          ))}
        </View>
      ))}
      {!!project.support_until && (
        <Text style={kit.text}>{t('prj.act.support', { until: fmtDate(project.support_until) })}</Text>
      )}
      {!!act.note && <Text style={kit.text}>{act.note}</Text>}
      <View style={s.parties}>
        <Party title={t('prj.act.executor')} lines={[seller.name]} />
        <Party
          title={t('prj.act.client')}
          lines={[joined(customer.name, customer.voen && `VÖEN ${customer.voen}`), signerText(act)]}
        />
      </View>
    </View>
  );
}

/** Who signs, and the line for it. */
function Party({ title, lines }: { title: string; lines: (string | null)[] }) {
  const { t } = useTranslation();
  return (
    <View style={kit.fill}>
      <Text style={kit.strong}>{title}</Text>
      {lines.map((line, i) => (
        <Text key={i} style={kit.muted}>
          {line}
        </Text>
      ))}
      <View style={s.line}>
        <Text style={s.caption}>{t('prj.act.sign')}</Text>
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  sheet: { gap: 14, padding: 18, backgroundColor: colors.surface, borderWidth: 1, borderColor: colors.border },
  head: { gap: 2, paddingBottom: 10, borderBottomWidth: 1, borderBottomColor: colors.border },
  title: { ...fonts.displayMedium, fontSize: 21, color: colors.text, textAlign: 'center' },
  list: { gap: 3 },
  parties: { flexDirection: 'row', gap: 20, marginTop: 10 },
  line: { marginTop: 'auto', paddingTop: 44 },
  caption: {
    ...fonts.body,
    paddingTop: 4,
    fontSize: 12,
    color: colors.textMuted,
    borderTopWidth: 1,
    borderTopColor: colors.textMuted,
  },
});
