/*
 * Asks for the amount and method of a new payment and previews the debt that will be left. The
 * amount text is not stored when it follows from the debt: it is worked out on each render from
 * the choice and the current debt, so it moves along when fresher figures arrive. Typing switches
 * the choice to a free amount, and choosing a chip clears the typed text. The parent owns the form
 * and works out the text with the same function when the user goes on.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChoiceChips, Field } from '@/ui/form';
import { fmtDate, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import type { PayMethod } from '@/workspaces/customers/receivables';
import { fetchMyKassa } from '../kassa';
import type { FieldPaySettings, KassaBank } from '../payments';
import { AmountInput, BankPicker, MethodChips } from './payFields';
import { type AmountChoice, amountFor, type Payer, paidOf } from './rules';

/**
 * The typed text counts when amountFor gives no amount for the choice, or when there is no debt to
 * work from.
 */
export type PaymentForm = { choice: AmountChoice; typed: string; method: PayMethod; bank: string | null; note: string };
/**
 * Full is the starting choice, yet without a debt the field falls back to the empty typed text and
 * only the free choice is offered.
 */
export const NEW_PAYMENT: PaymentForm = { choice: 'full', typed: '', method: 'cash', bank: null, note: '' };

/** The text in the amount field: as typed, or worked out from the debt as it is known now. */
export const amountText = ({ choice, typed }: PaymentForm, debt: number) =>
  (debt > 0 ? amountFor(choice, debt) : null) ?? typed;

type Props = {
  payer: Payer;
  form: PaymentForm;
  set: (change: Partial<PaymentForm>) => void;
  settings: FieldPaySettings;
  banks: readonly KassaBank[];
  /**
   * When this is left out, the link for changing the customer isn't drawn.
   */
  onChangeCustomer?: () => void;
  onNext: () => void;
};

/** How much the customer pays, and how. */
export function NewPayment({ payer, form, set, settings, banks, onChangeCustomer, onNext }: Props) {
  const { t } = useTranslation();
  const [kassa, setKassa] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  useEffect(() => {
    // If the kassa can't be fetched, the name stays null and the line telling where the cash goes
    // is left out. Payment goes on without it.
    fetchMyKassa().then(
      (state) => setKassa(state.kassa?.name ?? null),
      () => {},
    );
  }, []);

  const { debt, pending, documents } = payer;
  // With a debt of 128.45, half gives the text 64.23. With a debt of 0 the text is whatever was
  // typed.
  const text = amountText(form, debt);
  const paid = paidOf(text);
  // This goes below zero when more is paid than owed. A debt of 50 and a payment of 60 give -10:
  // the preview shows 0 left, and the note names an advance of 10.
  const left = sumMoney([debt, -paid]);
  // The limit itself doesn't wait, only a sum above it. This value picks the hint under the
  // preview and doesn't hold back the payment.
  const waits = settings.applies_to_me && paid > numberOf(settings.approval_min);
  const next = () => {
    // An unreadable amount counts as 0, so it stops here together with zero.
    if (paid <= 0) return setError(t('mobile.field.invalid_amount'));
    setError(null);
    onNext();
  };

  return (
    <FormScreen saveLabel={t('mobile.pay.next_sign')} onSave={next} error={error}>
      <Panel>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{payer.name}</Text>
          {onChangeCustomer && (
            <Tap onPress={onChangeCustomer}>
              <Text style={kit.link}>{t('mobile.pay.change_customer')}</Text>
            </Tap>
          )}
        </View>
        <Pair
          label={t('mobile.field.current_debt')}
          value={money(debt)}
          bold="both"
          color={debt > 0 ? colors.danger : undefined}
        />
        {pending > 0 && (
          <Text style={[kit.muted, { color: colors.warning }]}>
            {t('mobile.pay.pending_line', { amount: money(pending) })}
          </Text>
        )}
        {documents.map((one) => (
          <Pair
            key={one.id}
            label={`${one.doc_no || '—'} · ${fmtDate(one.created_at)}`}
            value={money(one.outstanding)}
          />
        ))}
      </Panel>

      <SectionLabel>{t('mobile.field.amount')}</SectionLabel>
      <AmountInput value={text} onChange={(typed) => set({ choice: 'other', typed })} />
      <ChoiceChips<AmountChoice>
        options={debt > 0 ? ['full', 'half', 'other'] : ['other']}
        selected={debt > 0 ? form.choice : 'other'}
        onSelect={(choice) => set({ choice, typed: '' })}
        labelOf={(choice) => t(`mobile.field.pay_${choice}`)}
      />
      <MethodChips value={form.method} onChange={(method) => set({ method })} />
      {form.method === 'cash' && kassa && <Text style={kit.muted}>{t('mobile.xfer.goes_to', { name: kassa })}</Text>}
      <BankPicker method={form.method} banks={banks} value={form.bank} onChange={(bank) => set({ bank })} />
      <Field label={t('mobile.field.note')} value={form.note} onChangeText={(note) => set({ note })} />

      <Panel>
        <Pair
          label={t('mobile.field.debt_after')}
          value={`${money(debt)} → ${money(Math.max(0, left))}`}
          bold="value"
          color={left > 0 ? colors.danger : TINT.green.fg}
        />
        {left < 0 && <Text style={kit.muted}>{t('mobile.field.advance_note', { amount: money(-left) })}</Text>}
        <Text style={kit.muted}>{waits ? t('mobile.pay.will_wait') : t('mobile.field.pay_note')}</Text>
      </Panel>
    </FormScreen>
  );
}
