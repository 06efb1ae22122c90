import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchPortalInvoices, fetchPortalPayments, type PortalInvoiceRow, type PortalPayment } from '@/core/portal';
import { ChipSet } from '@/ui/chipSet';
import { FitText } from '@/ui/fitText';
import { joined, money, upper, useStatusLabel } from '@/ui/format';
import { LongPage } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { IconTile, ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, statusTone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { ConfirmSheet } from '@/workspaces/portal/payments/confirmSheet';
import { PaymentCard } from '@/workspaces/portal/payments/paymentCard';
import { portalError } from '@/workspaces/portal/shared';

const load = async () => {
  const [{ rows, total_outstanding }, payments] = await Promise.all([
    fetchPortalInvoices(),
    fetchPortalPayments().catch(() => null),
  ]);
  return { rows, total: Number(total_outstanding ?? Number.NaN), payments };
};

function Invoice({ doc_no, amount, paid_amount, outstanding, status }: PortalInvoiceRow) {
  const { t } = useTranslation();
  const statusOf = useStatusLabel();
  const isOpen = Number(outstanding) > 0;
  const sum = `${t('portal.amount')} ${money(amount)}`;
  return (
    <ListRow
      icon={isOpen ? 'file-document-outline' : 'file-document-check-outline'}
      tint={isOpen ? 'red' : 'green'}
      title={doc_no || t('portal.document')}
      subtitle={joined(sum, isOpen && `${t('portal.paid')} ${money(paid_amount)}`)}
      badge={{ label: statusOf(status), tone: statusTone(status) }}
      value={isOpen ? money(outstanding) : undefined}
      valueColor={colors.danger}
    />
  );
}

type Tab = 'debt' | 'payments';

export default function PortalInvoices() {
  const { t } = useTranslation();
  const { sub } = useParams<{ sub?: string }>();
  const [tab, setTab] = useState<Tab>(sub === 'payments' ? 'payments' : 'debt');
  const [asked, setAsked] = useState<PortalPayment | null>(null);
  const { data, error, refreshing, reload, setData } = useFresh(load, { errorText: portalError });
  const payments = data?.payments ?? [];
  // The office may change it meanwhile, or take it out of the list.
  const payment =
    asked && data?.payments ? (payments.find(({ id }) => id === asked.id) ?? { ...asked, status: '' }) : asked;
  const waiting = payments.filter(({ status }) => status === 'pending').length;
  const owes = data !== null && data.total > 0;
  const open = data?.rows.filter((row) => Number(row.outstanding) > 0) ?? [];
  const paid = data?.rows.filter((row) => !open.includes(row)) ?? [];
  const isEmpty = data !== null && (tab === 'debt' ? data.rows : payments).length === 0;

  const confirmed = (now: PortalPayment | null | undefined) => {
    setAsked(null);
    if (data && now) setData({ ...data, payments: payments.map((one) => (one.id === now.id ? now : one)) });
  };
  return (
    <>
      <LongPage
        error={error}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        waits={data === null}
        empty={isEmpty && t(tab === 'debt' ? 'portal.no_debt' : 'portal.no_payments')}
        head={
          data && (
            <>
              <Panel>
                <View style={kit.row}>
                  <IconTile icon="cash" tint={owes ? 'red' : 'green'} />
                  <View style={kit.fill}>
                    <Text style={kit.muted}>{upper(t('portal.total_debt'))}</Text>
                    <FitText style={[kit.heading, { fontSize: 26 }, owes && { color: colors.danger }]}>
                      {money(data.total)}
                    </FitText>
                  </View>
                </View>
              </Panel>
              <ChipSet<Tab>
                options={['debt', 'payments']}
                value={tab}
                onChange={setTab}
                labelOf={(one) => t(`portal.sub_${one}`) + (one === 'payments' && waiting > 0 ? ` (${waiting})` : '')}
                look="segment"
                tabs
              />
            </>
          )
        }
      >
        {tab === 'debt' && open.length > 0 && <SectionLabel>{t('portal.outstanding')}</SectionLabel>}
        {tab === 'debt' && open.map((row) => <Invoice key={row.id} {...row} />)}
        {tab === 'debt' && paid.length > 0 && <SectionLabel>{t('mobile.portal.paid_invoices')}</SectionLabel>}
        {tab === 'debt' && paid.map((row) => <Invoice key={row.id} {...row} />)}
        {tab === 'payments' &&
          payments.map((one) => <PaymentCard key={one.id} payment={one} onConfirm={() => setAsked(one)} />)}
      </LongPage>
      <ConfirmSheet payment={payment} reload={reload} onConfirmed={confirmed} onClose={() => setAsked(null)} />
    </>
  );
}
