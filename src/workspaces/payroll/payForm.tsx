import { useTranslation } from 'react-i18next';
import { fetchAccountBalances, type PayAccount } from '@/core/company/payAccounts';
import { AccountChips, overdraft } from '@/ui/accountChips';
import { MoneyField } from '@/ui/numberField';
import { amountOf } from '@/ui/numbers';
import { useAnyForm } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';

const START = { employee: '', date: '', amount: '', account: 'cash' as PayAccount, note: '' };
type Pay = typeof START;

/** A payment to one employee, from an account that must hold as much. */
export function usePayForm<M extends object>(more: M) {
  const start = { ...START, ...more };
  const record = useAnyForm(
    async () => ({ balances: await fetchAccountBalances() }),
    () => start,
    start,
    { focus: true, terms: () => undefined, errorText: hrErr },
  );
  const { employee, account } = record.form;
  const amount = amountOf(record.form.amount);
  const balances = record.data?.balances ?? null;
  return { record, amount, balances, ready: !!employee && amount > 0 && !overdraft(balances, account, amount) };
}

type Props = Pick<ReturnType<typeof usePayForm>, 'amount' | 'balances'> & {
  record: { form: Pay; set: (change: Partial<Pay>) => void };
};

/** How much, and from which account. */
export function PayFields({ record: { form, set }, amount, balances }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <MoneyField
        required
        label={t('mobile.hr2.w.amount')}
        placeholder="0.00"
        value={form.amount}
        onChange={(typed) => set({ amount: typed })}
      />
      <AccountChips
        label={t('mobile.hr2.pay.account')}
        texts="mobile.hr2.pay"
        value={form.account}
        onChange={(account) => set({ account })}
        balances={balances}
        amount={amount}
      />
    </>
  );
}
