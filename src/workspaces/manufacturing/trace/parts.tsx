import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined, NONE, serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, toneOf } from '@/ui/theme';
import type { LotTrace } from '../traces';

/** Leads to the trace of another lot, on a screen of its own. */
export function LotChip({ lot }: { lot: string }) {
  const router = useRouter();
  const open = () => router.push({ pathname: '/manufacturing/trace', params: { lot } });
  return (
    <Tap role="link" name={lot} onPress={open} style={s.chip}>
      <Text style={s.lot}>{lot}</Text>
      <Icon name="arrow-right" size={16} color={colors.primary} />
    </Tap>
  );
}

const SOURCE_TONE = { scanned: 'green', probable: 'orange', in_house: 'blue', receipt: 'blue', grn: 'blue' } as const;

/** A material and who brought it. */
export function Source({ source, first }: { source: LotTrace['backward'][number]; first: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const opens = useMenuAllowed()('/manage/purchasing/orders');
  const { purchase_order_id: id, grn_no } = source;
  const told = joined(
    `${t('mobile.mfg4.trace.qty')}: ${serverQty(source.qty)}`,
    `${t('mobile.mfg4.trace.supplier')}: ${source.supplier || NONE}`,
    grn_no && `${t('mobile.mfg4.trace.grn_no')}: ${grn_no}`,
    `${t('mobile.mfg4.trace.received')}: ${fmtDate(source.received_at)}`,
  );
  return (
    <InnerRow first={first} title={source.product_name || NONE} sub={told} subLines={4}>
      <View style={s.links}>
        <Pill label={codeText('mobile.mfg4.trace.source.', source.source)} tone={toneOf(SOURCE_TONE, source.source)} />
        {source.lot_no && <LotChip lot={source.lot_no} />}
        {id && opens && (
          <Button
            look="soft"
            tone="grey"
            size="s"
            leads
            icon="file-document-outline"
            label={source.purchase_order_no || grn_no || ''}
            onPress={() => router.navigate({ pathname: '/manage/purchasing/orders/[id]', params: { id } })}
          />
        )}
      </View>
    </InnerRow>
  );
}

export const Nothing = ({ text }: { text: string }) => <Text style={kit.muted}>{text}</Text>;

const s = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 30,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 15,
  },
  lot: { ...fonts.mono, flexShrink: 1, fontSize: 14, color: colors.primary },
  links: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8, paddingTop: 4 },
});
