import type { ParseKeys } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { money } from '@/ui/format';
import { isBadMoney } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { typedDec } from '../texts';
import {
  assignmentAction,
  completeWorkOrder,
  creditNote,
  invoiceWorkOrder,
  leftToInvoice,
  rejectCompletion,
  workOrderStatus,
} from '../workOrders';
import type { BlockProps } from './block';
import { openTasks, type StepName, stepsOf, useRights } from './rules';

const LABELS: Partial<Record<StepName, ParseKeys>> = {
  accept: 'mobile.svc2.assign.accept',
  decline: 'mobile.svc2.assign.reject',
};
const labelOf = (step: StepName) => LABELS[step] ?? (`mobile.svc2.action.${step}` as ParseKeys);
const TONE = { fill: 'purple', soft: 'purple', line: 'red' } as const;

/** Moves the order on: what it offers depends on where it stands and who looks at it. */
export function Steps({ order, busy, refusal, refuse, act }: BlockProps) {
  const { t } = useTranslation();
  const may = useRights();
  const [asking, setAsking] = useState<StepName | null>(null); // for a reason or an amount
  const { id, wo_no } = order;
  const left = leftToInvoice(order);

  const open = (step: StepName) => {
    refuse(null); // it is not about this one
    setAsking(step);
  };
  const run: Record<StepName, () => unknown> = {
    accept: () => act('accept', (now) => assignmentAction(now, 'accept')),
    decline: () => act('decline', (now) => assignmentAction(now, 'reject')),
    start: () => act('start', () => workOrderStatus(id, 'start')),
    close: () => act('close', () => workOrderStatus(id, 'close')),
    complete: async () => {
      const n = openTasks(order);
      const message = n > 0 ? t('mobile.svc2.task.open_warn', { n }) : wo_no;
      const yes = t('mobile.svc2.action.complete');
      if (await ask({ title: t('mobile.svc2.action.complete_q'), message, yes }))
        await act('complete', () => completeWorkOrder(id));
    },
    invoice: async () => {
      const yes = t('mobile.svc2.action.invoice');
      if (await ask({ title: t('mobile.svc2.action.invoice_q'), message: money(left), yes }))
        await act('invoice', (now) => invoiceWorkOrder(now));
    },
    cancel: async () => {
      const yes = t('mobile.svc2.action.cancel');
      if (await ask({ title: t('mobile.svc2.action.cancel_q'), message: wo_no, yes, danger: true }))
        await act('cancel', () => workOrderStatus(id, 'cancel'));
    },
    reject: () => open('reject'),
    invoice_partial: () => open('invoice_partial'),
    credit_note: () => open('credit_note'),
  };

  /** Sends what was typed; the sheet stays open until that has succeeded. */
  const send = async (name: StepName, work: Parameters<typeof act>[1]) => {
    let done = false;
    await act(name, work, () => {
      done = true;
      setAsking(null);
    });
    return done;
  };
  const sendAmount = async (
    name: StepName,
    text: string,
    work: (now: typeof order, amount: string) => Promise<unknown>,
  ) => {
    const amount = typedDec(text, { positive: true });
    if (amount) return send(name, (now) => work(now, amount));
    refuse(t('mobile.svc2.err_amount'));
    return false;
  };
  const sheet = (name: StepName) => ({
    visible: asking === name,
    confirm: t(labelOf(name)),
    busy: busy === name,
    keep: true,
    onClose: () => busy === null && setAsking(null), // what is closed now would still be sent
    children: refusal && <ErrorLine text={refusal} />,
  });
  const amounts = { isBad: isBadMoney, placeholder: '0.00' };
  return (
    <View style={kit.wrap}>
      {stepsOf(order, may).map(({ name, look, icon }) => (
        <Button
          key={name}
          look={look}
          tone={TONE[look]}
          icon={icon}
          label={t(labelOf(name))}
          busy={busy === name}
          onPress={async () => run[name]()}
          style={s.step}
        />
      ))}
      <TextSheet
        {...sheet('reject')}
        danger
        min={0}
        title={t('mobile.svc2.action.reject_reason')}
        onSubmit={(reason) => send('reject', () => rejectCompletion(id, reason || null))}
      />
      <TextSheet
        {...sheet('invoice_partial')}
        {...amounts}
        title={t('mobile.svc2.action.invoice_amount')}
        hint={t('mobile.svc2.action.left', { v: money(left) })}
        onSubmit={(text) => sendAmount('invoice_partial', text, (now, amount) => invoiceWorkOrder(now, amount))}
      />
      <TextSheet
        {...sheet('credit_note')}
        {...amounts}
        title={t('mobile.svc2.action.credit_amount')}
        hint={`${t('mobile.svc2.wo.invoiced')}: ${money(order.invoiced_amount)}`}
        onSubmit={(text) => sendAmount('credit_note', text, (_, amount) => creditNote(id, amount))}
      />
    </View>
  );
}

const s = StyleSheet.create({ step: { flexGrow: 1, flexBasis: '40%' } });
