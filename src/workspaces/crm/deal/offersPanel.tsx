import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { fmtDate, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, type Tone, toneOf } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import type { useRecord } from '@/ui/useRecord';
import { setOfferStatus, shareOfferPdf } from '../deals';
import { crmErr } from '../errors';
import type { CrmDeal, CrmOffer } from '../records';

const TONES: Record<string, Tone> = { issued: 'blue', accepted: 'green', rejected: 'red', replaced: 'grey' };
const statusOf = ({ status }: CrmOffer) => codeText('crm.deal.of_', status);

type Props = { offers: readonly CrmOffer[]; deal: string; record: ReturnType<typeof useRecord<CrmDeal>> };

/** The offers of a deal: a press shares one as a paper, and the customer's answer is noted. */
export function OffersPanel({ offers, deal, record }: Props) {
  const { t } = useTranslation();
  const { busy, error, run } = useAction((e) => crmErr(e, 'share'));
  const answer = async ({ id, doc_no }: CrmOffer, status: 'accepted' | 'rejected') => {
    const danger = status === 'rejected';
    const yes = t(danger ? 'crm.deal.reject' : 'crm.deal.accept');
    if (await ask({ title: doc_no, message: yes, yes, danger }))
      await record.act(id, () => setOfferStatus(id, deal, status));
  };
  const share = async (offer: CrmOffer) => {
    await run(offer.id, () => shareOfferPdf(offer));
  };
  return (
    <>
      <SectionLabel>{t('crm.deal.offers')}</SectionLabel>
      <Panel gap={0}>
        {offers.map((offer, i) => (
          <View key={offer.id} style={i > 0 && kit.divided}>
            <Tap
              name={joined(offer.doc_no, statusOf(offer), money(offer.total), t('mobile.crm.share_pdf'))}
              onPress={() => share(offer)}
              disabled={busy !== null}
            >
              <InnerRow
                first
                title={offer.doc_no}
                value={money(offer.total)}
                right={
                  busy === offer.id ? (
                    <ActivityIndicator color={colors.primary} />
                  ) : (
                    <Icon name="share-variant-outline" size={22} color={colors.primary} />
                  )
                }
              >
                <Text style={kit.muted}>{fmtDate(offer.created_at)}</Text>
                {offer.valid_until && (
                  <Text style={kit.muted}>{`${t('crm.deal.valid_until')}: ${fmtDate(offer.valid_until)}`}</Text>
                )}
                <Pill label={statusOf(offer)} tone={toneOf(TONES, offer.status)} />
              </InnerRow>
            </Tap>
            {offer.status === 'issued' && (
              <View style={[kit.row, { paddingBottom: 10 }]}>
                <Button
                  size="s"
                  look="soft"
                  tone="green"
                  label={t('crm.deal.accept')}
                  busy={record.busy === offer.id}
                  onPress={() => answer(offer, 'accepted')}
                />
                <Button
                  size="s"
                  look="soft"
                  tone="red"
                  label={t('crm.deal.reject')}
                  onPress={() => answer(offer, 'rejected')}
                />
              </View>
            )}
          </View>
        ))}
        {error && <Text style={kit.error}>{error}</Text>}
        <Text style={kit.muted}>{t('mobile.crm.pdf_hint')}</Text>
      </Panel>
    </>
  );
}
