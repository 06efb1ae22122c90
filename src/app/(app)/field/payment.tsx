import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { errorText, ownText } from '@/ui/errors';
import { Field } from '@/ui/form';
import { money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { ChangeHead, PaymentHead, PaymentHistory, SignatureCard } from '@/workspaces/field/payment/blocks';
import {
  approvePayment,
  approvePaymentChange,
  cancelPayment,
  fetchPayDestinations,
  fetchPayment,
  type PayDestinations,
  rejectPayment,
  rejectPaymentChange,
  requestPaymentChange,
  withdrawPaymentChange,
} from '@/workspaces/field/payments';
import { ReceiptButton } from '@/workspaces/field/receipt';

type Asked = 'reject' | 'cancel' | 'cancel_req';

type Params = { id: string; kind?: string };

const payErr = (e: unknown) => errorText(e, { keys: (code) => [`mobile.pay.err.${code}`], none: ownText });

/** A notification may put another payment in the place of this one: nothing entered here goes over to it. */
export default function PaymentRoute() {
  const { id, kind } = useParams<Params>();
  return <PaymentDetail key={`${kind} ${id}`} id={id} kind={kind} />;
}

/** One payment in any of its shapes, with what the user may do about it. */
function PaymentDetail({ id, kind }: Params) {
  const { t } = useTranslation();
  const router = useRouter();
  const approves = useAuthStore((s) => hasPerm(s.claims, 'payment.approve'));
  const payment = useRecord(() => fetchPayment(kind, id), {
    errorText: payErr,
    terms: ({ amount, method, old_amount, change_kind, pending_change }) => [
      [amount, method, old_amount, change_kind],
      [pending_change?.id, pending_change?.amount],
    ],
  });
  const { data: row, busy } = payment;
  const [places, setPlaces] = useState<PayDestinations | null>(null);
  const [place, setPlace] = useState<string | null>(null);
  const [question, setAsked] = useState<Asked | null>(null);
  const [reason, setReason] = useState('');
  useHeader({ title: row ? row.doc_no || t('mobile.pay.title') : '' });

  const decides = approves && row?.status === 'pending' && (row.kind === 'request' || row.kind === 'change');
  const asksPlace = decides && row.kind === 'request' ? row : null; // anew with each load
  useEffect(() => {
    if (!asksPlace) return setPlaces(null);
    fetchPayDestinations(asksPlace.id).then(
      (found) => {
        setPlaces(found);
        setPlace((chosen) => (found.options.some((one) => one.id === chosen) ? chosen : found.default_id));
      },
      () => setPlaces(null),
    );
  }, [asksPlace]);

  if (!row) return <PageState error={payment.error} onRetry={() => payment.reload()} />;
  const isChange = row.kind === 'change';
  const options = asksPlace ? (places?.options ?? []) : [];
  const destination = options.find((one) => one.id === place);
  const waiting = row.pending_change?.status === 'pending' && !isChange ? row.pending_change : null;
  const may = { reject: decides, cancel: row.can_edit, cancel_req: row.can_request && !row.can_edit };
  const asked = question && may[question] ? question : null; // somebody may have decided it meanwhile

  const act = (name: string, work: () => Promise<unknown>) =>
    payment.act(name, work, () => {
      setAsked(null);
      setReason('');
    });
  const approve = async () => {
    const sum = isChange
      ? row.change_kind === 'cancel'
        ? t('mobile.pay.change_cancel_line', { amount: money(row.old_amount ?? row.amount) })
        : `${money(row.old_amount ?? 0)} → ${money(row.amount)}`
      : money(row.amount);
    const goesTo = destination && t('mobile.pay.goes_to', { name: destination.name });
    const message = [`${row.customer_name ?? ''} · ${sum}`, goesTo].filter(Boolean).join('\n');
    if (await ask({ title: t('mobile.pay.approve'), message, yes: t('mobile.pay.approve') }))
      await act('approve', () =>
        isChange ? approvePaymentChange(row.id) : approvePayment(row.id, destination?.id ?? null),
      );
  };
  const withdraw = async (change: string) => {
    if (await ask({ title: t('mobile.pay.withdraw'), yes: t('mobile.pay.withdraw') }))
      await act('withdraw', () => withdrawPaymentChange(change));
  };
  const submit = () => {
    const why = reason.trim();
    return act(asked ?? '', () => {
      if (asked === 'cancel') return cancelPayment({ row: { id: row.id, kind: row.kind }, reason: why });
      if (asked === 'cancel_req') return requestPaymentChange({ id: row.id, change: { kind: 'cancel', reason: why } });
      return isChange ? rejectPaymentChange(row.id, why) : rejectPayment(row.id, why);
    });
  };
  const edit = (as: string | undefined) =>
    router.navigate({ pathname: '/field/pay', params: { edit: row.id, kind: as } });

  const foot = () => {
    const working = busy !== null;
    if (asked) {
      const label = {
        cancel: 'mobile.pay.cancel_submit',
        cancel_req: 'mobile.pay.cancel_req_submit',
        reject: 'mobile.pay.reject',
      } as const;
      return (
        <FooterButton
          danger
          label={t(label[asked])}
          onPress={submit}
          disabled={!reason.trim()}
          busy={working}
          secondaryLabel={t('mobile.ui.close')}
          onSecondary={() => setAsked(null)}
        />
      );
    }
    if (decides) {
      return (
        <FooterButton
          label={t('mobile.pay.approve')}
          onPress={approve}
          busy={working}
          secondaryLabel={t('mobile.pay.reject')}
          onSecondary={() => setAsked('reject')}
        />
      );
    }
    if (row.can_edit) {
      return (
        <FooterButton
          label={t('mobile.pay.edit')}
          onPress={() => edit(row.kind)}
          secondaryLabel={t('mobile.pay.cancel')}
          onSecondary={() => setAsked('cancel')}
        />
      );
    }
    if (!row.can_request) return undefined;
    return (
      <FooterButton
        label={t('mobile.pay.edit_req')}
        onPress={() => edit('payment')}
        secondaryLabel={t('mobile.pay.cancel_req')}
        onSecondary={() => setAsked('cancel_req')}
      />
    );
  };

  return (
    <PageScroll
      error={payment.refusal ?? payment.error}
      refreshing={payment.refreshing}
      onRefresh={() => payment.reload(true)}
      foot={foot()}
    >
      {isChange ? <ChangeHead row={row} /> : <PaymentHead row={row} />}
      {waiting && (
        <Notice tone="orange" icon="clock-outline">
          <Text style={kit.strong}>
            {waiting.kind === 'cancel'
              ? t('mobile.pay.cancel_waiting')
              : t('mobile.pay.edit_waiting', { from: money(row.amount), to: money(waiting.amount ?? 0) })}
          </Text>
          <Text style={kit.text}>{t('mobile.pay.change_reason', { reason: waiting.reason ?? '' })}</Text>
          <Tap disabled={busy !== null} onPress={() => withdraw(waiting.id)}>
            <Text style={kit.link}>{t('mobile.pay.withdraw')}</Text>
          </Tap>
        </Notice>
      )}
      {options.length > 0 && (
        <Panel title={t('mobile.pay.dest')}>
          <SelectField
            title={t('mobile.pay.dest')}
            icon={row.method === 'cash' ? 'cash-register' : 'bank-outline'}
            placeholder={t('mobile.pay.dest_pick')}
            options={options.map((one) => ({
              id: one.id,
              label: one.name,
              sub: one.own_kassa ? t('mobile.pay.dest_own') : null,
            }))}
            selectedId={place ?? undefined}
            onSelect={setPlace}
          />
          <Text style={kit.muted}>
            {t(row.method === 'cash' ? 'mobile.pay.dest_hint_cash' : 'mobile.pay.dest_hint_bank')}
          </Text>
        </Panel>
      )}
      <SignatureCard row={row} />
      {!isChange && <ReceiptButton row={row} />}
      <PaymentHistory row={row} />
      {asked && (
        <Field
          multiline
          autoFocus
          placeholder={t(asked === 'reject' ? 'mobile.pay.reject_reason_ph' : 'mobile.pay.reason')}
          value={reason}
          onChangeText={setReason}
        />
      )}
    </PageScroll>
  );
}
