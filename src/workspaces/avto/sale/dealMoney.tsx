import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { fmtDateTime, joined, money, moneyPlain, NONE } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { DigitField } from '@/ui/numberField';
import { aboveZero } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { TickLine } from '@/ui/tickBox';
import { addDealPayment, type DealPayment, deleteDealPayment, paymentReceived, takeDeposit } from '../deals';
import { isBadPrice, PriceField } from '../numbers';
import { PAYMENT_KINDS, type PaymentKind } from '../salesKit';
import { Choice } from './choice';
import type { DealProps } from './dealHead';
import { isByBank, isByMonths, isHeldBack, paymentActions, restOf, waitsForBank } from './dealRules';

// The money of a sale. Each box keeps its own text, so that typing draws no other.

export function Payments({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const { payments } = deal;
  return (
    <Panel title={t('salesA.payment')} gap={0}>
      {payments.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
      {payments.map((payment, i) => (
        <PaymentRow key={payment.id} first={i === 0} payment={payment} deal={deal} record={record} />
      ))}
      {waitsForBank(deal) && <Text style={s.waits}>{t('salesA.bank_pending_hint')}</Text>}
    </Panel>
  );
}

function PaymentRow({ payment, deal, record, first }: DealProps & { payment: DealPayment; first: boolean }) {
  const { t } = useTranslation();
  const { id, kind, provider, months, status, received_at, amount } = payment;
  const { receives, deletes } = paymentActions(deal, payment);
  const name = codeText('salesA.pk_', kind);
  return (
    <InnerRow
      first={first}
      lines={3}
      title={joined(name, kind !== 'deposit' && provider, months ? `${months} ${t('salesA.mo')}` : null)}
      value={money(amount)}
      right={
        deletes && (
          <Bin
            name={`${t('common.delete')}: ${name}`}
            disabled={record.busy !== null}
            onPress={() => record.act(`delete ${id}`, () => deleteDealPayment(deal.id, id))}
          />
        )
      }
    >
      {status === 'received' ? (
        <Text style={[kit.muted, { color: TINT.green.fg }]}>✓ {fmtDateTime(received_at)}</Text>
      ) : (
        <Text style={kit.muted}>{t('salesA.not_received')}</Text>
      )}
      {receives && (
        <View style={kit.wrap}>
          <Button
            size="s"
            look="soft"
            label={t('salesA.mark_received')}
            busy={record.busy === `received ${id}`}
            onPress={() => record.act(`received ${id}`, () => paymentReceived(deal.id, id))}
          />
        </View>
      )}
    </InnerRow>
  );
}

const METHODS = ['cash', 'card'] as const;

/** The first money: it keeps the car for the buyer. */
export function DepositBox({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const [amount, setAmount] = useState('');
  const [method, setMethod] = useState<(typeof METHODS)[number]>('cash');
  const sum = aboveZero(amount);
  const busy = record.busy === 'deposit';
  return (
    <Panel>
      <Locked on={busy}>
        <PriceField label={t('salesA.deposit')} value={amount} onChange={setAmount} />
        <Choice
          options={METHODS}
          value={method}
          onChange={(one) => one && setMethod(one)}
          labelOf={(one) => t(`salesA.pk_${one}`)}
        />
        <Button
          label={t('salesA.take_deposit')}
          disabled={!sum || isBadPrice(amount) || isHeldBack(deal)}
          busy={busy}
          onPress={() =>
            record.act(
              'deposit',
              () => takeDeposit(deal.id, sum, method),
              () => setAmount(''),
            )
          }
        />
      </Locked>
    </Panel>
  );
}

const NOTHING = { kind: null as PaymentKind | null, amount: '', bank: '', months: '' };

export function AddPaymentBox({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState(NOTHING);
  const [received, setReceived] = useState(true);
  const set = (change: Partial<typeof NOTHING>) => setForm((now) => ({ ...now, ...change }));
  const { kind, amount, bank, months } = form;
  const sum = aboveZero(amount);
  const busy = record.busy === 'payment';
  const add = async () => {
    if (!kind) return;
    const body = {
      kind,
      amount: sum,
      provider: isByBank(kind) ? bank.trim() : null,
      months: isByMonths(kind) ? Number(months) || null : null,
      received: kind !== 'installment' && received,
    };
    await record.act(
      'payment',
      () => addDealPayment(deal.id, body),
      () => setForm(NOTHING),
    );
  };
  return (
    <Panel title={t('mobile.avto.add_payment')}>
      <Locked on={busy}>
        <Choice
          options={PAYMENT_KINDS}
          value={kind}
          onChange={(one) => set({ kind: one })}
          labelOf={(one) => codeText('salesA.pk_', one)}
        />
        {kind && (
          <>
            <PriceField label={t('avto.amount')} value={amount} onChange={(typed) => set({ amount: typed })} />
            <Tap onPress={() => set({ amount: restOf(deal) })} style={s.link}>
              <Text style={kit.link}>{t('salesA.fill_rest', { v: moneyPlain(deal.totals.balance) })}</Text>
            </Tap>
            {isByBank(kind) && (
              <Field required label={t('salesA.bank')} value={bank} onChangeText={(typed) => set({ bank: typed })} />
            )}
            {isByMonths(kind) && (
              <DigitField label={t('salesA.term')} value={months} onChange={(typed) => set({ months: typed })} />
            )}
            {kind !== 'installment' && (
              <TickLine label={t('salesA.mark_received')} on={received} onChange={setReceived} />
            )}
            <Button
              label={t('mobile.avto.add_payment')}
              disabled={!sum || isBadPrice(amount) || (isByBank(kind) && bank.trim() === '')}
              busy={busy}
              onPress={add}
            />
          </>
        )}
      </Locked>
    </Panel>
  );
}

const s = StyleSheet.create({
  waits: { ...kit.muted, color: colors.warning, paddingTop: 6 },
  link: { minHeight: 32, justifyContent: 'center', alignSelf: 'flex-start' },
});
