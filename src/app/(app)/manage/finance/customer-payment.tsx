import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { isForeign, money, unbroken } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { amountOf, numberOf, roundMoney } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchDebtDocuments } from '@/workspaces/customers/receivables';
import { fetchCustomerContracts } from '@/workspaces/finance/contracts';
import { finErr } from '@/workspaces/finance/errors';
import { dayOf, NEW_PAY, PayFields, payBody, usePayDesks } from '@/workspaces/finance/payFields';
import { RateFields, useDocRate } from '@/workspaces/finance/payment/currency';
import { DebtsCard } from '@/workspaces/finance/payment/debtsCard';
import { type Payer, PayerSection } from '@/workspaces/finance/payment/payer';
import { leftOf, type Rates, type Shares, splitOf } from '@/workspaces/finance/payment/split';
import { FX_CURRENCIES } from '@/workspaces/finance/rates';
import { fetchContractOpenItems, fetchPayCustomer, recordCustomerPayment } from '@/workspaces/finance/receipts';

const ONCE = { focus: false };
const START = { ...NEW_PAY, currency: 'AZN', rate: '' };

export default function CustomerPaymentScreen() {
  const { customer_id } = useParams<{ customer_id?: string }>();
  return <CustomerPayment key={customer_id} customerId={customer_id} />;
}

function CustomerPayment({ customerId }: { customerId?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/receipts');
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'ar.write'));
  const record = useForm<never, typeof START>(null, () => START, START, { errorText: finErr });
  const { form, set } = record;
  const [picked, setPicked] = useState<Payer | null>(null);
  const [contract, setContract] = useState<string | null>(null);
  const [shares, setShares] = useState<Shares | null>(null);

  const id = picked?.id ?? customerId ?? '';
  const profile = useFresh(id ? () => fetchPayCustomer(id) : null, { ...ONCE, question: id });
  const payer = profile.data ?? picked;
  const desks = usePayDesks();
  const contracts = useFresh(id ? () => fetchCustomerContracts(id) : null, { ...ONCE, question: id });
  const all = useFresh(id ? () => fetchDebtDocuments(id) : null, { ...ONCE, question: id });
  const under = useFresh(contract ? () => fetchContractOpenItems(id, contract) : null, {
    ...ONCE,
    question: `${id} ${contract}`,
  });
  const debts = contract
    ? (under.data && all.data?.filter((debt) => under.data?.has(debt.receivable_id))) || null
    : all.data;

  const { currency } = form;
  const foreign = isForeign(currency);
  const debtCurrency = debts?.find((debt) => debt.currency_code)?.currency_code ?? 'AZN';
  const asked = foreign ? currency : debtCurrency;
  const today = useBusinessToday();
  const table = useDocRate(isForeign(asked) ? asked : null, form.date || today);
  const typedRate = Math.max(0, numberOf(form.rate));
  const rate = foreign ? typedRate || table.rate : 1;
  const amount = amountOf(form.amount);
  const manats = roundMoney(amount * rate);
  const rates: Rates = foreign ? { [currency]: rate } : { [debtCurrency]: table.rate, AZN: 1 };
  const lines = (debts ?? []).map((debt) => leftOf(debt, rates));
  const split = splitOf(lines, manats, shares);

  const name = payer?.name || payer?.phone || '';
  const facts = { name, amount: money(manats) };
  /** Until it is known what has become of a payment, the next press sends the same one: the debts stay as they are. */
  const failed = (e: unknown) => {
    if (!(e instanceof UnsureError) || e.reason === 'earlier') all.reload();
    profile.reload();
    throw e;
  };
  const save = async () => {
    if (!payer) return;
    const typed = lines.map((line, i) => ({ receivable_id: line.id, amount: split.parts[i] }));
    const body = {
      ...(foreign ? { currency_code: currency, amount_fc: amount, fx_rate: typedRate || null } : { amount }),
      ...payBody(form),
      customer_id: id,
      received_by: form.receiver,
      contract_id: contract,
      doc_date: dayOf(form),
      allocations: shares ? typed.filter((part) => part.amount > 0) : undefined,
    };
    await record.act(
      'save',
      () => recordCustomerPayment(body, payer, manats).catch(failed),
      (made) => {
        // The server may have taken another rate.
        tell(t('mobile.fin2.pay.success', { name, amount: money(made.amount) }), made.doc_no ?? undefined);
        close();
      },
    );
  };
  const noDesk = form.method === 'cash' ? t('mobile.fin2.pay.desk_default') : '—';
  return (
    <FormScreen
      saveLabel={name && manats > 0 ? t('mobile.fin2.pay.submit', facts) : t('mobile.fin2.pay.record')}
      onSave={save}
      record={record}
      disabled={!may || !payer || !(manats > 0) || split.ahead < 0 || split.bad}
    >
      <PayerSection
        payer={payer}
        error={profile.error}
        onRetry={profile.reload}
        onPick={(one) => {
          setPicked(one);
          if (one.id === id) return;
          setContract(null);
          setShares(null);
        }}
      />
      <FormSection icon="cash" title={t('mobile.fin2.pay.payment')}>
        <PayFields
          form={form}
          set={set}
          desks={desks}
          amountLabel={foreign ? t('mobile.fin2.fx.amount_in', { cur: currency }) : undefined}
          after={
            contracts.data?.length ? (
              <SelectField
                title={t('mobile.fin2.contract')}
                captioned
                icon="file-sign"
                options={[
                  { id: null, label: t('mobile.fin2.pay.all_contracts') },
                  ...contracts.data.map((one) => ({ id: one.id, label: one.number })),
                ]}
                selectedId={contract}
                onSelect={(chosen) => {
                  if (chosen === contract) return;
                  setContract(chosen);
                  setShares(null);
                }}
              />
            ) : null
          }
        >
          <SelectField
            title={t('mobile.fin2.fx.currency')}
            captioned
            options={FX_CURRENCIES.map((code) => ({ id: code, label: code }))}
            selectedId={currency}
            onSelect={(chosen) => {
              if (!chosen || chosen === currency) return;
              set({ currency: chosen, rate: '' });
              setShares(null);
            }}
          />
          {foreign && (
            <RateFields
              currency={currency}
              table={table}
              amount={amount}
              manats={manats}
              typed={form.rate}
              onType={(typed) => set({ rate: typed })}
            />
          )}
        </PayFields>
      </FormSection>
      <DebtsCard
        hasPayer={!!payer}
        debts={debts}
        error={all.error ?? under.error}
        onRetry={() => Promise.all([all.reload(), under.reload()])}
        split={split}
        typed={shares}
        onType={(debt, share) => setShares((now) => ({ ...now, [debt]: share }))}
        onManual={
          foreign
            ? undefined
            : (manual) =>
                setShares(manual ? Object.fromEntries(lines.map((line, i) => [line.id, String(split.parts[i])])) : null)
        }
        foreign={foreign}
      />
      {debts && manats > 0 && (
        <Notice
          tone="purple"
          text={unbroken(
            t('mobile.fin2.pay.summary', {
              ...facts,
              method: codeText('accounts.', form.method),
              desk: desks.data?.find((desk) => desk.id === form.desk)?.name ?? noDesk,
              before: money(split.before),
              after: money(split.after),
            }),
          )}
        />
      )}
      <Text style={kit.muted}>{t('mobile.fin2.pay.count_hint')}</Text>
    </FormScreen>
  );
}
