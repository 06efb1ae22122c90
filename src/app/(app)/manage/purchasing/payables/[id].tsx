import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { type AlertButton, alert } from '@/platform/alert';
import { inCurrency, isForeign, useStatusLabel } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import type { IconName } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { numberOf, roundMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, statusTone } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { purErr } from '@/workspaces/purchasing/errors';
import { ApplyAdvance } from '@/workspaces/purchasing/payable/applyAdvance';
import { InvoiceCard } from '@/workspaces/purchasing/payable/invoiceCard';
import { PayablePayments } from '@/workspaces/purchasing/payable/payments';
import {
  applySupplierAdvance,
  fetchPayable,
  type Payable,
  setPayableStatus,
  settleAppliedAdvance,
  updatePayable,
} from '@/workspaces/purchasing/payables';
import { settleDebtPayment } from '@/workspaces/purchasing/payments';
import { fetchSupplierAdvances } from '@/workspaces/purchasing/suppliers';

const load = async (id: string) => {
  await Promise.all([settleDebtPayment(id), settleAppliedAdvance(id)]);
  const payable = await fetchPayable(id);
  const advances = await fetchSupplierAdvances(payable.supplier_id).catch(() => null);
  return { payable, advances: advances?.advances ?? [] };
};
const leftOf = (debt: Payable) => roundMoney(numberOf(debt.amount) - numberOf(debt.paid_amount));

export default function PayableDetailScreen() {
  const { id } = useParams<{ id: string }>();
  return <Card key={id} id={id} />;
}

function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'ap.write'));
  const record = useRecord(() => load(id), {
    errorText: purErr,
    title: t('mobile.purchasing.po_action_failed'),
    terms: ({ payable: { status, amount, paid_amount, invoice_date, due_date, notes } }, action) =>
      action === 'save' ? [invoice_date, due_date, notes] : [status, amount, paid_amount],
  });
  const { busy } = record;
  const [message, setMessage] = useState<string | null>(null);
  const act = (name: string, work: () => Promise<unknown>, done: string | null = null, after?: () => void) => {
    setMessage(null);
    return record.act(name, work, () => {
      setMessage(done);
      after?.();
    });
  };
  const changeStatus = ({ status, paid_amount }: Payable) => {
    const to = (next: 'on_hold' | 'open' | 'cancelled') => () => void act('status', () => setPayableStatus(id, next));
    const buttons: (AlertButton | false)[] = [
      (status === 'open' || status === 'partial') && {
        text: t('mobile.pur2.payable.hold'),
        onPress: to('on_hold'),
      },
      status === 'on_hold' && { text: t('mobile.pur2.payable.release'), onPress: to('open') },
      status === 'open' &&
        numberOf(paid_amount) <= 0 && {
          text: t('mobile.pur2.payable.cancel'),
          style: 'destructive' as const,
          onPress: to('cancelled'),
        },
      { text: t('mobile.ui.cancel'), style: 'cancel' },
    ];
    alert(
      t('mobile.pur2.payable.status_q'),
      t('mobile.pur2.payable.status_q_msg'),
      buttons.filter((button): button is AlertButton => button !== false),
    );
  };
  return (
    <RecordPage
      record={record}
      foot={({ payable }) => {
        const { status } = payable;
        if (!writes || status === 'paid' || status === 'cancelled') return null;
        const pays = (status === 'open' || status === 'partial') && !isForeign(payable.currency_code);
        const change = { label: t('mobile.pur2.payable.change_status'), onPress: () => changeStatus(payable) };
        if (!pays) return <FooterButton {...change} busy={busy !== null} />;
        const to = { supplier_id: payable.supplier_id, payable: id };
        return (
          <FooterButton
            label={t('mobile.pur2.payable.pay')}
            leads
            busy={busy !== null}
            onPress={() => router.navigate(`/manage/purchasing/supplier-payments/new?${new URLSearchParams(to)}`)}
            secondaryLabel={change.label}
            onSecondary={change.onPress}
          />
        );
      }}
    >
      {({ payable, advances }) => {
        const open = payable.status === 'open' || payable.status === 'partial';
        const foreign = isForeign(payable.currency_code);
        return (
          <Sending value={record.sending}>
            <Head payable={payable} />
            {writes && open && foreign && <Notice tone="orange" text={t('mobile.pur2.pay.foreign_on_web')} />}
            {message && <Notice tone="green" text={message} />}
            {writes && open && !foreign && advances.length > 0 && (
              <ApplyAdvance
                advances={advances}
                open={leftOf(payable)}
                busy={busy !== null}
                onApply={(advance, amount, done) =>
                  act('apply', () => applySupplierAdvance(advance, id, amount), t('mobile.pur2.saved'), done)
                }
              />
            )}
            <PayablePayments payments={payable.payments ?? []} />
            <InvoiceCard
              payable={payable}
              editable={writes && payable.status !== 'cancelled'}
              busy={busy !== null}
              onSave={(facts, done) =>
                act(
                  'save',
                  () => updatePayable(id, facts),
                  t('mobile.pur2.saved'),
                  () => {
                    record.setData({ payable: { ...payable, ...facts }, advances });
                    done();
                  },
                )
              }
            />
          </Sending>
        );
      }}
    </RecordPage>
  );
}

function Head({ payable }: { payable: Payable }) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  const allowed = useMenuAllowed();
  const { ref_type, ref_id, ref_doc_no } = payable;
  const amount = (value: Payable['amount']) => inCurrency(value, payable.currency_code);
  const left = leftOf(payable);
  const status = payable.display_status || payable.status;
  const isReturn = ref_type === 'purchase_return';
  const po = isReturn
    ? { no: payable.linked_po_doc_no, id: payable.linked_po_id }
    : { no: ref_doc_no, id: ref_type === 'manual' ? null : ref_id };
  const row = (icon: IconName, label: string, value?: string | null, to?: string | null) => {
    if (!value) return null;
    const path = to && `/manage/purchasing/${to}`;
    if (!path || !allowed(path)) return <Pair icon={icon} label={label} value={value} />;
    return (
      <Pair
        icon={icon}
        label={label}
        value={value}
        color={colors.primary}
        onPress={() => router.navigate(path as Href)}
      />
    );
  };
  return (
    <>
      <Panel>
        <View style={kit.row}>
          <IconTile icon="file-document-outline" tint="red" />
          <View style={kit.fill}>
            <Text style={kit.title}>{payable.doc_no ?? 'AP'}</Text>
            <Text style={{ ...fonts.display, fontSize: 26, color: left > 0 ? colors.danger : colors.text }}>
              {amount(left)}
            </Text>
          </View>
          <Pill label={statusLabel(status)} tone={statusTone(status)} />
        </View>
      </Panel>
      <Panel gap={2}>
        {row(
          'truck-outline',
          t('mobile.purchasing.po_supplier'),
          payable.supplier_name ?? '—',
          `vendors/${payable.supplier_id}`,
        )}
        {row('clipboard-list-outline', t('mobile.pur2.payable.po'), po.no, po.id && `orders/${po.id}`)}
        {isReturn && row('keyboard-return', t('mobile.pur2.payable.return'), ref_doc_no, ref_id && `returns/${ref_id}`)}
        {row('package-variant-closed', t('mobile.purchasing.po_grn_no'), payable.grn_no)}
        <Pair label={t('mobile.pur2.payable.invoice_no')} value={payable.invoice_no} none="hide" />
        {numberOf(payable.invoice_amount) !== 0 && (
          <Pair
            label={t('mobile.pur2.payable.invoice_amount')}
            value={amount(payable.invoice_amount ?? 0)}
            none="hide"
          />
        )}
        <Pair line="above" label={t('landed.col_amount')} value={amount(payable.amount)} />
        <Pair label={t('landed.col_paid')} value={amount(payable.paid_amount)} none="hide" />
        <Pair
          bold="both"
          color={left > 0 ? colors.danger : undefined}
          label={t('mobile.purchasing.po_balance')}
          value={amount(left)}
        />
      </Panel>
    </>
  );
}
