import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { fetchSettings } from '@/core/company/settings';
import { hasPerm, useAuthStore } from '@/core/session';
import { shareText } from '@/platform/files';
import { Button } from '@/ui/button';
import { fmtDateTime, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { BusinessFacts } from '@/workspaces/finance/businessPayment/facts';
import { receiptText, usedText } from '@/workspaces/finance/businessPayment/receiptText';
import { type BusinessPayment, fetchBusinessPayment } from '@/workspaces/finance/businessPayments';
import { useCustomerCard } from '@/workspaces/finance/payment/customerCard';
import { placeText } from '@/workspaces/finance/receipt/facts';
import { shareReceipt } from '@/workspaces/finance/receipt/shareReceipt';

const EDIT = '/manage/finance/business-payment/[id]';

export default function BusinessPaymentReceiptScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const claims = useAuthStore((session) => session.claims);
  const allowed = useMenuAllowed();
  const openCustomer = useCustomerCard('office');
  const [company, setCompany] = useState<string | null>(null);
  const record = useFresh(() => fetchBusinessPayment(id), { question: id });
  useHeader({ title: `${t('mobile.misc4.br.receipt_title')} ${record.data?.doc_no ?? ''}`.trim() });

  const share = async (p: BusinessPayment) => {
    const name = company ?? (await fetchSettings().catch(() => null))?.name ?? null;
    setCompany(name);
    await shareText(receiptText(t, p, name ?? '')).catch(() => {});
  };
  return (
    <RecordPage record={record}>
      {(p) => (
        <>
          {p.status === 'cancelled' && (
            <Notice
              tone="red"
              text={joined(
                t('mobile.misc4.br.cancelled_banner', {
                  reason: p.cancel_reason ?? '',
                  at: fmtDateTime(p.cancelled_at),
                }),
                p.cancelled_by_name,
              )}
            />
          )}
          {numberOf(p.edit_count) > 0 && (
            <Notice
              tone="orange"
              text={t('mobile.misc4.br.edited_banner', {
                n: p.edit_count,
                at: fmtDateTime(p.edited_at),
                user: p.edited_by_name || '—',
                reason: p.edit_reason ?? '',
              })}
            />
          )}
          <BusinessFacts p={p} place={placeText(t, p)}>
            <Pair label={t('mobile.fin2.pay.received_by')} value={p.received_by_name || p.user_name || '—'} />
            <Pair label={t('mobile.misc4.date')} value={fmtDateTime(p.created_at)} />
            <Pair label={t('mobile.fin2.pay.note')} value={p.note} none="hide" />
          </BusinessFacts>
          <SectionLabel>{t('mobile.misc4.br.branches')}</SectionLabel>
          {p.lines.map((line) => (
            <Panel key={line.payment_id} pad={12}>
              <InnerRow
                first
                lines={2}
                title={line.branch_name || '—'}
                sub={`${joined(line.branch_no, line.doc_no, line.zone)}\n${usedText(t, line, ' · ')}`.trim()}
                value={money(line.amount)}
                onPress={() =>
                  router.navigate({ pathname: '/manage/finance/receipt/[id]', params: { id: line.payment_id } })
                }
              />
              <Button
                look="soft"
                size="s"
                icon="file-pdf-box"
                label={t('mobile.misc4.br.branch_pdf')}
                onPress={() => shareReceipt(line.payment_id, line.doc_no)}
              />
            </Panel>
          ))}
          <Panel gap={4}>
            <Pair bold="both" label={t('mobile.misc4.br.receipt_total')} value={money(p.amount)} />
            <Text style={kit.muted}>{t('mobile.misc4.br.receipt_hint')}</Text>
          </Panel>
          <Button
            look="soft"
            icon="share-variant-outline"
            label={t('mobile.misc4.br.share')}
            onPress={() => share(p)}
          />
          {openCustomer && (
            <Button
              look="soft"
              icon="account-outline"
              label={t('mobile.misc4.open_customer')}
              leads
              onPress={() => openCustomer(p.business_customer_id)}
            />
          )}
          {p.status !== 'cancelled' && hasPerm(claims, 'ar.payment.edit') && allowed(EDIT) && (
            <Button
              look="soft"
              icon="pencil-outline"
              label={t('mobile.misc4.br.edit')}
              leads
              onPress={() =>
                router.navigate({
                  pathname: EDIT,
                  params: { id: p.business_customer_id, payment: p.id },
                })
              }
            />
          )}
          {p.status !== 'cancelled' && hasPerm(claims, 'ar.payment.cancel') && (
            <Button
              look="line"
              tone="red"
              icon="close-circle-outline"
              label={t('mobile.misc4.br.cancel')}
              leads
              onPress={() =>
                router.navigate({ pathname: '/manage/finance/business-payment/cancel/[id]', params: { id: p.id } })
              }
            />
          )}
        </>
      )}
    </RecordPage>
  );
}
