import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { BalanceNode } from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { amountOf, numberOf, roundMoney } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { purErr } from '@/workspaces/purchasing/errors';
import {
  bodyOf,
  isPayable,
  isTooMuch,
  METHODS,
  type Method,
  methodFor,
  owedPayees,
  startOf,
  targetOf,
  wholeDebt,
} from '@/workspaces/purchasing/order/payment';
import {
  fetchPOLanded,
  fetchPurchaseOrder,
  type POLanded,
  type POPayee,
  type PurchaseOrder,
  payPurchaseOrder,
} from '@/workspaces/purchasing/orders';
import { fetchCashNodes } from '@/workspaces/purchasing/payments';

type Account = { order: PurchaseOrder; landed: POLanded; nodes: BalanceNode[] };
const START = {
  payee: '',
  amount: '',
  node: null as string | null,
  method: 'cash' as Method,
  reference: '',
  date: '',
};
const NOTHING: POLanded = { payees: [], debts: [], payments: [] };

export default function PayPurchaseOrderScreen() {
  const { id, payable } = useParams<{ id: string; payable?: string }>();
  return <Pay key={`${id} ${payable}`} id={id} named={payable ?? null} />;
}

function Pay({ id, named }: { id: string; named: string | null }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/manage/purchasing/orders/[id]', params: { id } });
  const mayPay = useAuthStore(({ claims }) => hasPerm(claims, 'ap.write'));
  const [payable, setPayable] = useState(named); // forgotten once a payee is chosen by hand
  const record = useForm(
    async (): Promise<Account> => {
      const [order, landed, nodes] = await Promise.all([fetchPurchaseOrder(id), fetchPOLanded(id), fetchCashNodes()]);
      return { order, landed, nodes };
    },
    ({ landed }) => ({ ...START, ...startOf(landed, payable) }),
    START,
    {
      errorText: purErr,
      terms: ({ landed }) => owedPayees(landed).map(({ payee_id, left }) => [payee_id, left]),
      proposes: true,
    },
  );
  const { form, set, refuse } = record;
  const { order, landed, nodes } = record.data ?? { order: null, landed: NOTHING, nodes: [] };

  const { chosen, payable_id, foreign, most } = targetOf(landed, form.payee, payable);
  const tooMuch = isTooMuch(form.amount, most);
  const node = nodes.find((one) => one.id === form.node) ?? null;
  const needsNode = nodes.length > 0 && !node;
  const amount = amountOf(form.amount);
  const save = () => {
    if (!(amount > 0)) return refuse(t('mobile.pur2.pay.amount_required'));
    if (tooMuch) return refuse(t('mobile.pur2.pay.too_much', { max: money(most) }));
    if (needsNode) return refuse(t('mobile.pur2.pay.from_required'));
    return record.act('pay', () => payPurchaseOrder(id, bodyOf({ ...form, node }, payable_id)), close);
  };
  return (
    <FormScreen
      saveLabel={
        chosen
          ? t('mobile.pur2.pay.pay_named', { name: chosen.payee_name ?? '', amount: money(amount) })
          : t('mobile.pur2.pay.title')
      }
      onSave={save}
      record={record}
      disabled={!mayPay || !chosen || foreign || !isPayable(form.amount, most) || needsNode}
    >
      <FormSection icon="account-cash-outline" title={t('mobile.pur2.pay.who')} subtitle={order?.doc_no ?? undefined}>
        {owedPayees(landed).length === 0 && <Text style={kit.muted}>{t('mobile.pur2.pay.nothing')}</Text>}
        {owedPayees(landed).map((payee) => (
          <PayeeRow
            key={payee.payee_id}
            payee={payee}
            landed={landed}
            on={payee.payee_id === form.payee}
            onPress={() => {
              setPayable(null);
              set({ payee: payee.payee_id, amount: wholeDebt(payee) });
            }}
          />
        ))}
        {landed.payees
          .filter((payee) => !(numberOf(payee.left) > 0))
          .map((payee) => (
            <Text key={payee.payee_id} style={kit.muted}>
              {`✓ ${joined(payee.payee_name ?? '—', money(payee.amount), t('mobile.pur2.pay.paid_off'))}`}
            </Text>
          ))}
      </FormSection>
      {chosen && foreign && <Text style={kit.error}>{t('mobile.pur2.pay.foreign_on_web')}</Text>}
      {chosen && !foreign && (
        <FormSection icon="cash" title={t('mobile.pur2.pay.details')}>
          <MoneyField
            label={t('mobile.pur2.pay.amount')}
            required
            value={form.amount}
            onChange={(text) => set({ amount: text })}
            comma="keep"
            helper={t('mobile.pur2.pay.partial_hint', { max: money(most) })}
            fault={tooMuch ? t('mobile.pur2.pay.too_much', { max: money(most) }) : undefined}
          />
          {nodes.length > 0 && (
            <SelectField
              title={t('mobile.pur2.pay.from')}
              captioned
              required
              icon="safe"
              placeholder={t('mobile.pur2.pay.from_choose')}
              options={nodes.map((one) => ({
                id: one.id,
                label: `${one.name} · ${money(one.balance)}`,
                icon: one.kind === 'bank' ? 'bank-outline' : 'cash-register',
                tint: one.kind === 'bank' ? 'blue' : 'green',
              }))}
              selectedId={node?.id}
              onSelect={(picked) => {
                const from = nodes.find((one) => one.id === picked);
                set({ node: picked, method: from ? methodFor(from, form.method) : form.method });
              }}
            />
          )}
          <ChoiceChips
            label={t('mobile.pur2.pay.method')}
            options={METHODS}
            selected={form.method}
            onSelect={(method) => set({ method })}
            labelOf={(method) => codeText('mobile.pur2.method.', method)}
          />
          <Field
            label={t('mobile.pur2.pay.reference')}
            helper={t('mobile.pur2.pay.reference_hint')}
            value={form.reference}
            onChangeText={(reference) => set({ reference })}
            maxLength={80}
          />
          <DocDateField
            doc="supplier_payment"
            label={t('mobile.pur2.pay.date')}
            value={form.date}
            onChange={(date) => set({ date })}
          />
          <Text style={kit.muted}>
            {t('mobile.pur2.pay.summary_left', {
              from: money(most),
              to: money(Math.max(0, roundMoney(most - amount))),
            })}
          </Text>
        </FormSection>
      )}
    </FormScreen>
  );
}

type RowProps = { payee: POPayee; landed: POLanded; on: boolean; onPress: () => void };

function PayeeRow({ payee, landed, on, onPress }: RowProps) {
  const open = landed.debts.filter((debt) => debt.payee_id === payee.payee_id && numberOf(debt.left) > 0);
  const kinds = payee.kinds.map((kind) => codeText('landed.kind_', kind)).join(', ');
  return (
    <Tap
      role="radio"
      on={on}
      onPress={onPress}
      style={[kit.card, kit.row, { padding: 12 }, on && { borderColor: colors.primary }]}
    >
      <RadioMark on={on} />
      <View style={kit.fill}>
        <Text style={kit.title}>{payee.payee_name ?? '—'}</Text>
        <Text style={kit.muted}>{joined(kinds, ...open.map((debt) => debt.doc_no))}</Text>
      </View>
      <Text style={[kit.amount, { color: colors.warning }]}>{money(payee.left)}</Text>
    </Tap>
  );
}
