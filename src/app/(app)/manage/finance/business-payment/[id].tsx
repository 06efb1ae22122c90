import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { tell } from '@/ui/dialog';
import { Field, FormSection } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { amountOf } from '@/ui/numbers';
import { useClose, useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchBusinessCard } from '@/workspaces/customers/customers';
import { sharesOf } from '@/workspaces/finance/businessPayment/branches';
import { SplitCard } from '@/workspaces/finance/businessPayment/splitCard';
import {
  type BusinessPayment,
  createBusinessPayment,
  editBusinessPayment,
  fetchBusinessPayment,
} from '@/workspaces/finance/businessPayments';
import { paymentErr } from '@/workspaces/finance/errors';
import {
  correctionOf,
  dayOf,
  NEW_PAY,
  newDayOf,
  PayFields,
  payBody,
  usePayDesks,
} from '@/workspaces/finance/payFields';
import type { Shares } from '@/workspaces/finance/payment/split';

const VIEW = '/manage/finance/business-payment/view/[id]';
const START = { ...NEW_PAY, day: '', reason: '', shares: {} as Shares };
const formOf = (p: BusinessPayment): typeof START => ({
  ...correctionOf(p),
  reason: '',
  shares: Object.fromEntries(p.lines.map((line) => [line.branch_customer_id, String(line.amount)])),
});

type Params = { id: string; payment?: string };

export default function BusinessPaymentScreen() {
  const { id, payment } = useParams<Params>();
  return <Split key={`${id} ${payment}`} id={id} payment={payment} />;
}

/** A new payment of a business, or the correction of one. */
function Split({ id, payment }: Params) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(payment ? { pathname: VIEW, params: { id: payment } } : '/manage/finance/receipts');
  const opens = useMenuAllowed()(VIEW); // who takes money may not see all of it
  const may = useAuthStore(({ claims }) => hasPerm(claims, payment ? 'ar.payment.edit' : 'ar.write'));
  const load = async () => {
    const [card, old] = await Promise.all([fetchBusinessCard(id), payment ? fetchBusinessPayment(payment) : null]);
    return { card, old };
  };
  const record = useForm(load, ({ old }) => (old ? formOf(old) : START), START, {
    errorText: paymentErr,
    terms: ({ old }) => (old ? formOf(old) : undefined),
  });
  const { data, form, set } = record;
  const desks = usePayDesks();

  const { business: payer, branches = [] } = data?.card ?? {};
  const business = payer?.name || payer?.phone || '';
  const old = data?.old ?? null;
  const what = payment ? `${t('mobile.misc4.edit_title')} ${old?.doc_no ?? ''}`.trim() : t('mobile.fin2.bp.title');
  useHeader({ title: joined(what, business), headerBackTitle: t('mobile.common.back') }); // short, for a long title

  const total = amountOf(form.amount);
  const { left, bad, splits } = sharesOf(branches, form.shares, total);
  const cancelled = old?.status === 'cancelled';
  const save = () => {
    const fields = { ...payBody(form), amount: total.toFixed(2), received_by: form.receiver, splits };
    if (payment) {
      const body = { ...fields, doc_date: newDayOf(form), reason: form.reason.trim() };
      return record.act('save', () => editBusinessPayment(payment, body), close);
    }
    const first = branches.find((branch) => branch.id === splits[0].branch_customer_id);
    const body = { ...fields, business_customer_id: id, doc_date: dayOf(form) };
    return record.act(
      'save',
      () => createBusinessPayment(body, first?.name ?? null),
      (made) => {
        tell(t('mobile.fin2.pay.success', { name: business, amount: money(total) }), made.doc_no ?? undefined);
        if (opens) leave(() => router.replace({ pathname: VIEW, params: { id: made.id } }));
        else close();
      },
    );
  };
  const newLabel = total > 0 ? t('mobile.fin2.bp.submit', { amount: money(total) }) : t('mobile.fin2.pay.record');
  return (
    <FormScreen
      saveLabel={payment ? t('mobile.misc4.edit_submit') : newLabel}
      onSave={save}
      record={record}
      disabled={!may || cancelled || !(total > 0) || left !== 0 || bad || (!!payment && !form.reason.trim())}
    >
      {cancelled && (
        <Notice tone="red" text={t('mobile.misc4.already_cancelled', { reason: old?.cancel_reason ?? '' })} />
      )}
      {payment && (
        <FormSection icon="pencil-outline" title={t('mobile.misc4.edit_title')}>
          <Notice tone="orange" text={t('mobile.misc4.br.edit_hint')} />
          <Field
            label={t('apc.reason')}
            required
            value={form.reason}
            onChangeText={(reason) => set({ reason })}
            placeholder={t('apc.reason_ph')}
            maxLength={1000}
          />
        </FormSection>
      )}
      <FormSection icon="cash" title={t('mobile.fin2.pay.payment')} subtitle={business}>
        <PayFields form={form} set={set} desks={desks} ownDesk={old?.cash_location_name} noteMax={1000} />
      </FormSection>
      <SplitCard
        branches={branches}
        lines={old?.lines ?? null}
        total={total}
        typed={form.shares}
        onChange={(change) => set((now) => ({ shares: change(now.shares) }))}
      />
    </FormScreen>
  );
}
