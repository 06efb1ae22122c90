import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChoiceChips, Field } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { isBadAmount, numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { PayMethod } from '@/workspaces/customers/receivables';
import type { HandedOrder } from '../handedOrders';
import { AmountInput, BankPicker, MethodChips } from '../payment/payFields';
import { paidOf } from '../payment/rules';
import type { FieldPaySettings, KassaBank } from '../payments';
import { HandedLines } from './orderCard';

const PRESETS = ['full', 'none', 'other'] as const;
export type HandedForm = {
  preset: (typeof PRESETS)[number];
  typed: string;
  method: PayMethod;
  bank: string | null;
  note: string;
};

export const paidNow = ({ preset, typed }: HandedForm) => (preset === 'none' ? 0 : paidOf(typed));

/** The text key of what is wrong with the amount. */
export function amountFault(form: HandedForm, total: number) {
  const { preset, typed } = form;
  if (preset === 'none') return null;
  if (isBadAmount(typed) || (preset === 'other' && paidNow(form) <= 0)) return 'mobile.field.invalid_amount' as const;
  return numberOf(typed) > total + 0.001 ? ('mobile.field.ho_too_much' as const) : null;
}

type Props = {
  order: HandedOrder;
  form: HandedForm;
  set: (change: Partial<HandedForm>) => void;
  settings: FieldPaySettings;
  banks: readonly KassaBank[];
  busy: boolean;
  error: string | null;
  onNext: () => unknown;
};

/** What the customer pays of the order as it changes hands. */
export function AmountStep({ order, form, set, settings, banks, busy, error, onNext }: Props) {
  const { t } = useTranslation();
  const [fault, setFault] = useState<string | null>(null);
  const total = numberOf(order.total);
  const paid = paidNow(form);
  const left = money(Math.max(0, sumMoney([total, -paid])));
  const waits = settings.applies_to_me && paid > numberOf(settings.approval_min);
  const pick = (preset: HandedForm['preset']) =>
    set({ preset, typed: { full: total.toFixed(2), none: '0.00', other: '' }[preset] });
  const next = async () => {
    const wrong = amountFault(form, total);
    setFault(wrong && t(wrong));
    if (!wrong) await onNext();
  };
  return (
    <FormScreen
      saveLabel={t(paid > 0 ? 'mobile.pay.next_sign' : 'mobile.field.ho_confirm_deliver')}
      onSave={next}
      saving={busy}
      error={fault ?? error}
    >
      <Panel>
        <Text style={kit.heading}>{order.customer_name || order.customer_phone}</Text>
        <Text style={kit.muted}>{joined(order.doc_no, order.warehouse_name)}</Text>
        <View>
          <HandedLines lines={order.lines} />
        </View>
        <Pair line="above" label={t('mobile.field.ho_order_total')} value={money(total)} bold="both" />
      </Panel>
      <SectionLabel>{t('mobile.field.ho_paid_now')}</SectionLabel>
      <ChoiceChips
        options={PRESETS}
        selected={form.preset}
        onSelect={pick}
        labelOf={(preset) => t(`mobile.field.ho_pay_preset_${preset}`)}
      />
      {form.preset !== 'none' && (
        <AmountInput value={form.typed} onChange={(typed) => set({ preset: 'other', typed })} />
      )}
      {paid > 0 && (
        <>
          <MethodChips value={form.method} onChange={(method) => set({ method })} />
          <BankPicker method={form.method} banks={banks} value={form.bank} onChange={(bank) => set({ bank })} />
          <Field label={t('mobile.field.note')} value={form.note} onChangeText={(note) => set({ note })} />
        </>
      )}
      <Panel>
        <Pair label={t('mobile.field.ho_paid_now')} value={money(paid)} />
        <Pair label={t('mobile.field.ho_to_debt')} value={left} bold="both" />
        <Text style={kit.muted}>
          {t(paid <= 0 ? 'mobile.field.ho_no_pay_note' : waits ? 'mobile.pay.will_wait' : 'mobile.field.ho_pay_note')}
        </Text>
      </Panel>
    </FormScreen>
  );
}
