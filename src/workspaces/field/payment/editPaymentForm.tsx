/*
 * Lets a recorded or pending payment be corrected in amount, method or note, and shows what the
 * correction does to the debt. The form values belong to the parent, which receives partial
 * changes through a callback; only the opened reason section and the local fault live here. Saving
 * first checks the amount, then that something changed, then that a reason can be named, and only
 * then hands over to the parent. The comparison and the reason text are exported because the
 * parent needs the same answers when it sends the edit.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { ChoiceChips, Field } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import type { PayMethod } from '@/workspaces/customers/receivables';
import type { PaymentRow } from '../payments';
import { AmountInput, MethodChips } from './payFields';
import { debtAfterEdit, type Payer, paidOf } from './rules';

/**
 * The order here is the order of the chips. The codes are also the endings of the translation
 * keys, so a new code needs a text of its own.
 */
const REASONS = ['amount', 'method', 'other'] as const;
export type EditForm = {
  typed: string;
  method: PayMethod;
  note: string;
  /**
   * Null means nothing was chosen; editReason then derives the reason from the changes.
   */
  reason: (typeof REASONS)[number] | null;
  otherReason: string;
};

/** The name of a payment method; a code that is not known stays as it is. */
export const methodLabel = (method: string | null | undefined) => codeText('dist.method.', method ?? '');

/**
 * Amounts are compared with a tolerance, so float noise is no change while a step of 0.01 is:
 * 41.17 against 41.18 differs by more than 0.001. Notes are compared trimmed, and a missing note
 * equals an empty one.
 */
export const changesOf = (row: PaymentRow, { typed, method, note }: Pick<EditForm, 'typed' | 'method' | 'note'>) => ({
  amount: Math.abs(numberOf(row.amount) - paidOf(typed)) > 0.001,
  method: row.method !== method,
  note: note.trim() !== (row.note ?? '').trim(),
});

/** Why the payment is changed: as chosen, or what the changes themselves say. */
export function editReason(row: PaymentRow, form: EditForm): string {
  const named = (kind: 'amount' | 'method') => textOf(`mobile.pay.reason_${kind}`);
  // Text of spaces only comes back empty, which the form treats as no reason given.
  if (form.reason === 'other') return form.otherReason.trim();
  if (form.reason) return named(form.reason);
  // With both amount and method changed, the two names are joined by a comma. With only the note
  // changed the result is empty, so the user has to choose a reason.
  const changed = changesOf(row, form);
  return (['amount', 'method'] as const)
    .filter((kind) => changed[kind])
    .map(named)
    .join(', ');
}

type Props = {
  payer: Payer;
  row: PaymentRow;
  form: EditForm;
  set: (change: Partial<EditForm>) => void;
  /** The office decides about the change. */
  asks: boolean;
  busy: boolean;
  error: string | null;
  onNext: () => void;
};

export function EditPaymentForm({ payer, row, form, set, asks, busy, error, onNext }: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // A fault found here is shown ahead of the parent's error.
  const [fault, setFault] = useState<string | null>(null);
  const paid = paidOf(form.typed);
  const changed = changesOf(row, form);
  // The row's status matters. For a payment of 100 changed to 80, a pending row with debt 500
  // gives 420, and a recorded one with debt 400 gives 420 too, because its 100 has already been
  // taken off.
  const debtAfter = debtAfterEdit(payer.debt, row, paid);

  const next = () => {
    if (paid <= 0) return setFault(t('mobile.field.invalid_amount'));
    if (!changed.amount && !changed.method && !changed.note) return setFault(t('mobile.pay.no_change'));
    // The reason fields are hidden at first, so they are opened together with the message that
    // asks for one.
    if (!editReason(row, form)) {
      setOpen(true);
      return setFault(t('mobile.pay.reason_required'));
    }
    // Without this reset an old fault would go on covering an error that comes back from sending.
    setFault(null);
    return onNext();
  };

  return (
    <FormScreen
      saveLabel={asks ? t('mobile.pay.edit_req_send') : t('common.save')}
      onSave={next}
      saving={busy}
      error={fault ?? error}
    >
      <Text style={kit.text}>
        {t('mobile.pay.edit_head', { name: payer.name, debt: money(Math.max(0, payer.debt)) })}
      </Text>
      <AmountInput value={form.typed} onChange={(typed) => set({ typed })} />
      <Text style={kit.muted}>
        {t('mobile.pay.was', { amount: money(row.amount), method: methodLabel(row.method) })}
      </Text>
      <MethodChips value={form.method} onChange={(method) => set({ method })} />
      {open ? (
        <>
          <ChoiceChips
            options={REASONS}
            selected={form.reason}
            onSelect={(reason) => set({ reason })}
            labelOf={(reason) => t(`mobile.pay.reason_${reason}`)}
          />
          {form.reason === 'other' && (
            <Field
              label={t('mobile.pay.reason')}
              value={form.otherReason}
              onChangeText={(otherReason) => set({ otherReason })}
              multiline
            />
          )}
          <Field label={t('mobile.field.note')} value={form.note} onChangeText={(note) => set({ note })} />
        </>
      ) : (
        <Tap onPress={() => setOpen(true)} style={s.link}>
          <Text style={kit.link}>{t('mobile.pay.more_reason')}</Text>
        </Tap>
      )}
      {(changed.amount || changed.method) && (
        <Panel>
          <Text style={kit.strong}>
            {changed.amount ? `${money(row.amount)} → ${money(paid)}` : money(paid)}
            {'  '}
            <Text style={changed.method ? s.struck : kit.muted}>{methodLabel(row.method)}</Text>
            {changed.method && ` → ${methodLabel(form.method)}`}
          </Text>
          {changed.amount && (
            <Text style={kit.text}>
              {`${t('mobile.pay.preview_debt')}: ${money(Math.max(0, payer.debt))} → `}
              <Text style={[kit.strong, { color: debtAfter > 0 ? colors.danger : TINT.green.fg }]}>
                {money(Math.max(0, debtAfter))}
              </Text>
            </Text>
          )}
        </Panel>
      )}
    </FormScreen>
  );
}

/**
 * The minimum height keeps the link easy to hit, as the text alone would be lower.
 */
const s = StyleSheet.create({
  link: { minHeight: 44, justifyContent: 'center' },
  struck: { color: colors.danger, textDecorationLine: 'line-through' },
});
