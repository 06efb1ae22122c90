import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across, Field } from '@/ui/form';
import { money, NONE, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import { receiveSubcontract, type Subcontract, subcontractAction } from '../subcontracts';
import { Material } from './facts';
import { atVendor, remainingOf } from './rules';

export type BlockProps = {
  order: Subcontract;
  /** Whether the user may do anything here. */
  acts: boolean;
  busy: string | null;
  act: <A>(name: string, work: (order: Subcontract) => Promise<A>, after?: (answer: A) => void) => Promise<unknown>;
  refuse: (why: string) => void;
};

/** The step that comes next. */
export function NextStep(block: BlockProps) {
  if (!block.acts) return null;
  const { status } = block.order;
  if (status === 'draft') return <Send {...block} />;
  if (status === 'sent') return <Receive {...block} />;
  return status === 'received' ? <Invoice {...block} /> : null;
}

function Send({ order, busy, act }: BlockProps) {
  const { t } = useTranslation();
  const cancel = async () => {
    const title = t('mobile.mfg2.ctl.sc.btn_cancel');
    const message = t('mobile.mfg2.ctl.sc.confirm_cancel');
    if (await ask({ title, message, yes: title, no: t('common.close'), danger: true })) {
      await act('cancel', ({ id }) => subcontractAction(id, 'cancel'));
    }
  };
  const [from, to] = [order.source_location_name || NONE, order.vendor_location_name || NONE];
  return (
    <Panel title={t('mobile.mfg2.ctl.sc.step_send')}>
      <Text style={kit.muted}>{t('mobile.mfg2.ctl.sc.send_hint', { from, to })}</Text>
      <Button
        icon="truck-outline"
        label={t('mobile.mfg2.ctl.sc.btn_send')}
        busy={busy === 'send'}
        onPress={() => act('send', ({ id }) => subcontractAction(id, 'send'))}
      />
      <Button look="soft" tone="red" label={t('mobile.mfg2.ctl.sc.btn_cancel')} onPress={cancel} />
    </Panel>
  );
}

const START = { qty: '', lot: '', expiry: '' as string | null };

function Receive({ order, busy, act, refuse }: BlockProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState(START);
  const [received, setReceived] = useState<string | null>(null);
  const set = (change: Partial<typeof START>) => setForm((now) => ({ ...now, ...change }));
  const left = serverQty(remainingOf(order));
  const receive = async () => {
    const { qty, lot, expiry } = form;
    setReceived(null);
    if (isBadQty(qty)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    if (expiry === null) return refuse(t('mobile.mfg2.bad_date'));
    const yes = t('mobile.mfg2.ctl.sc.btn_receive');
    if (!qty.trim() && !(await ask({ title: t('mobile.mfg2.ctl.sc.confirm_receive', { qty: left }), yes }))) return;
    const body = { lot_no: lot.trim() || null, expiry_date: expiry || null };
    await act(
      'receive',
      (now) => receiveSubcontract(now.id, { qty: dotted(qty) || String(remainingOf(now)), ...body }),
      () => {
        setForm(START);
        setReceived(dotted(qty));
      },
    );
  };
  return (
    <Panel title={t('mobile.mfg2.ctl.sc.step_receive')}>
      <Text style={kit.muted}>
        {t('mobile.mfg2.ctl.sc.receive_hint', { qty: left, to: order.fg_location_name || NONE })}
      </Text>
      <QtyField
        label={t('mobile.mfg2.ctl.qty')}
        placeholder={left}
        value={form.qty}
        onChange={(text) => set({ qty: text })}
      />
      <Across>
        <Field
          label={t('mobile.mfg2.ctl.lot')}
          selectTextOnFocus
          autoCapitalize="characters"
          value={form.lot}
          onChangeText={(lot) => set({ lot })}
        />
        <TypedDateField
          label={t('mobile.mfg2.ctl.expiry')}
          value={form.expiry}
          onChange={(expiry) => set({ expiry })}
          invalidText={t('mobile.mfg2.bad_date')}
        />
      </Across>
      <Button
        tone="green"
        icon="package-down"
        label={t('mobile.mfg2.ctl.sc.btn_receive')}
        busy={busy === 'receive'}
        onPress={receive}
      />
      {received && <Notice tone="green" text={`${t('mobile.mfg2.ctl.sc.received_qty')}: ${serverQty(received)}`} />}
    </Panel>
  );
}

function Invoice({ order, busy, act }: BlockProps) {
  const { t } = useTranslation();
  const [no, setNo] = useState('');
  const invoice = () => act('invoice', ({ id }) => subcontractAction(id, 'invoice', { invoice_no: no.trim() || null }));
  return (
    <Panel title={t('mobile.mfg2.ctl.sc.step_invoice')}>
      <Text style={kit.muted}>{t('mobile.mfg2.ctl.sc.invoice_hint', { amount: money(order.service_cost) })}</Text>
      <Field label={t('mobile.mfg2.ctl.sc.invoice_no')} value={no} onChangeText={setNo} />
      <Button label={t('mobile.mfg2.ctl.sc.btn_invoice')} busy={busy === 'invoice'} onPress={invoice} />
    </Panel>
  );
}

/** The company's materials at the subcontractor, which can come back. */
export function Materials({ order, acts, busy, act }: BlockProps) {
  const { t } = useTranslation();
  const { status, lines } = order;
  const returns = acts && ['sent', 'received', 'invoiced'].includes(status) && atVendor(order) > 0;
  const bringBack = async () => {
    const title = t('mobile.mfg2.ctl.sc.btn_return');
    if (await ask({ title, message: t('mobile.mfg2.ctl.sc.confirm_return'), yes: title, danger: true })) {
      await act('return', ({ id }) => subcontractAction(id, 'return'));
    }
  };
  return (
    <Panel title={t('mobile.mfg2.ctl.sc.at_vendor_title')}>
      {lines.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.ctl.sc.no_lines')}</Text>}
      {lines.map((line) => (
        <Material key={line.id} line={line} />
      ))}
      {returns && (
        <Button
          look="soft"
          tone="orange"
          icon="keyboard-return"
          label={t('mobile.mfg2.ctl.sc.btn_return')}
          busy={busy === 'return'}
          onPress={bringBack}
        />
      )}
    </Panel>
  );
}
