import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { sharePdf } from '@/core/files';
import { unsyncedJobs } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { FitText } from '@/ui/fitText';
import { money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { findSold, justSold, type Sold } from '@/workspaces/pos/checkout/sold';
import { saleReceiptPath } from '@/workspaces/pos/till';

/** A link may name a sale that doesn't exist, or none. */
export default function SaleDone() {
  const { t } = useTranslation();
  const { id = '' } = useParams();
  const sold = justSold(id);
  const { data, error, reload } = useFresh(id && !sold ? () => findSold(id) : null, { question: id, focus: false });
  const sale = sold ?? data?.sale;
  if (sale) return <Done key={id} {...sale} />;
  if (id && !data) return <PageState error={error} onRetry={() => reload()} />;
  return (
    <PageScroll foot={<NewSale />}>
      <Notice tone="orange" text={t('mobile.pos2.done_none')} />
    </PageScroll>
  );
}

function NewSale() {
  const { t } = useTranslation();
  const router = useRouter();
  const [ready, setReady] = useState(false); // a second tap on "complete" would hit it before anybody has seen the change
  useEffect(() => {
    const timer = setTimeout(() => setReady(true), 1000);
    return () => clearTimeout(timer);
  }, []);
  return (
    <FooterButton leads label={t('mobile.pos2.new_sale')} disabled={!ready} onPress={() => router.dismissTo('/pos')} />
  );
}

function Done({ id, doc, total, change, sent: sentAtOnce }: Sold) {
  const { t } = useTranslation();
  const [sent, setSent] = useState(sentAtOnce === '1');
  const { busy, run } = useAction();

  const waits = async () => (await unsyncedJobs('create_sale')).some((job) => job.id === id);
  const share = async () => {
    try {
      if (!sent && (await waits())) {
        await drainOutbox();
        if (await waits()) return tell(t('mobile.pos2.receipt_title'), t('mobile.pos2.receipt_after_sync'));
      }
      setSent(true);
      await sharePdf(saleReceiptPath(id), `receipt-${doc || id.slice(0, 8)}.pdf`);
    } catch (e) {
      tell(t('mobile.pos2.receipt_title'), (e instanceof Error && e.message) || t('mobile.pos2.offline_error'));
    }
  };
  const back = Number(change);
  return (
    <PageScroll foot={<NewSale />}>
      <View style={s.body}>
        <View style={s.mark}>
          <Icon name="check" size={56} color={colors.primaryText} />
        </View>
        <Text style={kit.heading} accessibilityRole="header">
          {t('mobile.pos.sale_recorded_title')}
        </Text>
        {!!doc && <Text style={kit.muted}>{t('mobile.pos2.receipt_no', { no: doc })}</Text>}
        <FitText style={s.total}>{money(Number(total) || 0)}</FitText>
        {back > 0.004 && (
          <View style={s.change}>
            <Text style={kit.muted}>{t('mobile.pos.change')}</Text>
            <FitText style={[kit.amount, { fontSize: 24 }]}>{money(back)}</FitText>
          </View>
        )}
        <Text style={[kit.muted, s.status, !sent && { color: TINT.orange.fg }]}>
          {t(sent ? 'mobile.pos2.sale_sent' : 'mobile.pos2.sale_queued')}
        </Text>
        <Button
          size="l"
          look="line"
          icon="share-variant-outline"
          label={t('mobile.pos2.share_receipt')}
          busy={busy !== null}
          onPress={() => run('share', share)}
          style={s.share}
        />
      </View>
    </PageScroll>
  );
}

const s = StyleSheet.create({
  body: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10, paddingVertical: 24 },
  mark: {
    width: 96,
    height: 96,
    borderRadius: 48,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 8,
    backgroundColor: colors.greenDeep,
  },
  total: { ...kit.amount, fontSize: 36 },
  change: { ...kit.card, alignItems: 'center', minWidth: 200, paddingHorizontal: 20, paddingVertical: 12 },
  status: { textAlign: 'center' },
  share: { marginTop: 18 },
});
