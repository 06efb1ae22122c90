import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { PayAccount } from '@/core/company/payAccounts';
import { type AccountBalances, fetchAccountBalances } from '@/core/company/payAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { AccountChips, overdraft } from '@/ui/accountChips';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { fmtDate, inCurrency, isForeign, joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { amountOf, numberOf, roundMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { purErr } from '@/workspaces/purchasing/errors';
import type { Payable } from '@/workspaces/purchasing/payables';
import { createSupplierPayment } from '@/workspaces/purchasing/payments';
import {
  fetchSupplierAdvances,
  fetchSupplierOpenPayables,
  fetchSuppliers,
  type Supplier,
} from '@/workspaces/purchasing/suppliers';

const MODES = ['debt', 'advance'] as const;
const leftOf = (debt: Payable) => roundMoney(numberOf(debt.amount) - numberOf(debt.paid_amount));

const loadStart = async () => {
  const [suppliers, balances] = await Promise.all([fetchSuppliers(), fetchAccountBalances()]);
  return { suppliers: suppliers.filter((one) => one.status !== 'inactive'), balances };
};
const loadAccount = async ({ id, name }: Supplier) => {
  const [debts, advances, balances] = await Promise.all([
    fetchSupplierOpenPayables(id, name),
    fetchSupplierAdvances(id).catch(() => null),
    fetchAccountBalances(),
  ]);
  const open = debts.filter((debt) => (debt.status === 'open' || debt.status === 'partial') && leftOf(debt) > 0);
  return { debts: open, ahead: numberOf(advances?.total_available), balances };
};

export default function NewSupplierPaymentScreen() {
  const params = useParams<{ supplier_id?: string; advance?: string; payable?: string }>();
  const { data, error, reload } = useFresh(loadStart, { focus: false, errorText: purErr });
  if (!data) return <PageState error={error} onRetry={reload} />;
  return <NewPayment key={JSON.stringify(params)} {...data} {...params} />;
}

type Props = {
  suppliers: Supplier[];
  balances: AccountBalances | null;
  supplier_id?: string;
  advance?: string;
  payable?: string;
};

function NewPayment({ suppliers, balances: known, supplier_id, advance, payable }: Props) {
  const { t } = useTranslation();
  const close = useClose('/manage/purchasing/supplier-payments');
  const pays = useAuthStore(({ claims }) => hasPerm(claims, 'ap.write'));
  const [chosen, setChosen] = useState(supplier_id ?? null);
  const [mode, setMode] = useState<(typeof MODES)[number]>(advance === '1' ? 'advance' : 'debt');
  const [picked, setPicked] = useState<string | null>(null); // or agreed to: once it is paid, no other debt takes its place
  const [typed, setTyped] = useState<string | null>(null); // untouched: what is left of the chosen debt
  const [account, setAccount] = useState<PayAccount>('cash');
  const [note, setNote] = useState('');
  const [date, setDate] = useState('');

  const supplier = suppliers.find((one) => one.id === chosen);
  const paysDebt = mode === 'debt';
  const debtOf = (debts: readonly Payable[]) =>
    debts.find((one) => one.id === (picked ?? payable)) ?? (debts.length === 1 && !picked ? debts[0] : undefined);
  const record = useRecord(supplier ? () => loadAccount(supplier) : null, {
    question: chosen ?? '',
    focus: false,
    stays: true,
    errorText: purErr,
    terms: ({ debts }) => {
      const debt = paysDebt && debtOf(debts);
      return debt ? [debt.id, leftOf(debt)] : undefined;
    },
  });
  const { debts, ahead, balances } = record.data ?? { debts: [], ahead: 0, balances: known };
  const debt = debtOf(debts);
  const foreign = paysDebt && isForeign(debt?.currency_code);
  const most = paysDebt && debt ? leftOf(debt) : null;
  const amount = typed ?? (most === null ? '' : most.toFixed(2));
  const value = amountOf(amount);
  const tooMuch = most !== null && value > most;
  const ready = supplier && value > 0 && !tooMuch && !foreign && !overdraft(balances, account, value);
  const save = () => {
    if (debt) setPicked(debt.id);
    return record.act(
      'save',
      () =>
        createSupplierPayment({
          supplier_id: supplier?.id ?? '',
          supplier: supplier?.name,
          payable_id: paysDebt ? (debt?.id ?? null) : null,
          amount: value,
          method: account,
          account,
          note: note.trim() || null,
          is_advance: !paysDebt,
          doc_date: date || businessToday(),
        }),
      close,
    );
  };
  return (
    <FormScreen
      saveLabel={t('mobile.pur2.sp.save', { amount: money(value) })}
      onSave={save}
      record={{ ...record, missing: false }}
      disabled={!pays || !ready || (paysDebt && !debt)}
    >
      <FormSection icon="truck-outline" title={t('mobile.purchasing.supplier')}>
        <SelectField
          title={t('mobile.purchasing.select_supplier')}
          placeholder={t('mobile.purchasing.choose_supplier')}
          options={suppliers.map(({ id, name }) => ({ id, label: name }))}
          selectedId={supplier?.id}
          onSelect={(id) => {
            setChosen(id);
            setPicked(null);
            setTyped(null);
          }}
        />
        {ahead > 0 && <Text style={kit.muted}>{t('mobile.pur2.sp.has_advance', { amount: money(ahead) })}</Text>}
        <ChoiceChips
          options={MODES}
          selected={mode}
          onSelect={(next) => {
            // Paying ahead leaves the amount as it stands; back at a chosen debt, it is what is left of that.
            setTyped((next === 'debt' && debt) || !amount ? null : amount);
            setMode(next);
          }}
          labelOf={(one) => t(`mobile.pur2.sp.mode_${one}`)}
        />
        <Text style={kit.muted}>{t(`mobile.pur2.sp.mode_${mode}_hint`)}</Text>
      </FormSection>
      {paysDebt && supplier && (
        <FormSection icon="file-document-outline" title={t('mobile.pur2.sp.debt')}>
          {record.missing && !record.error && <Text style={kit.muted}>…</Text>}
          {record.data && debts.length === 0 && <Text style={kit.muted}>{t('mobile.pur2.sp.no_debts')}</Text>}
          {(debts.length > 0 || record.error) && (
            <ListField
              list={record}
              title={t('mobile.pur2.sp.debt')}
              placeholder={t('mobile.pur2.sp.pick_debt')}
              options={debts.map((one) => ({
                id: one.id,
                label: joined(
                  one.doc_no,
                  one.ref_doc_no,
                  one.due_date && fmtDate(one.due_date),
                  inCurrency(leftOf(one), one.currency_code),
                ),
              }))}
              selectedId={debt?.id}
              onSelect={(id) => {
                setPicked(id);
                setTyped(null);
              }}
            />
          )}
          {foreign && <Text style={kit.error}>{t('mobile.pur2.pay.foreign_on_web')}</Text>}
        </FormSection>
      )}
      <FormSection icon="cash" title={t('mobile.pur2.pay.details')}>
        <DocDateField doc="supplier_payment" value={date} onChange={setDate} />
        <MoneyField
          label={t('mobile.pur2.pay.amount')}
          required
          value={amount}
          onChange={(text) => setTyped(text)}
          comma="keep"
          helper={most !== null ? t('mobile.pur2.pay.partial_hint', { max: money(most) }) : undefined}
          fault={tooMuch ? t('mobile.pur2.pay.too_much', { max: money(most) }) : undefined}
        />
        <AccountChips
          label={t('mobile.pur2.acc.label')}
          value={account}
          onChange={setAccount}
          texts="mobile.pur2.acc"
          balances={balances}
          amount={value}
        />
        <Field label={t('mobile.pur2.notes')} value={note} onChangeText={setNote} />
      </FormSection>
    </FormScreen>
  );
}
