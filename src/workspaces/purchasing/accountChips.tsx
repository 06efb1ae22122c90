import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, FieldLabel } from '@/ui/form';
import { money } from '@/ui/format';
import { roundMoney } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { PAY_ACCOUNTS, type PayAccount } from '@/workspaces/finance/money';
import type { AccountBalances } from './payments';

/** The account does not hold that much. Unknown balances hold nothing back. */
export const overdraft = (balances: AccountBalances | null, account: string, amount: number): boolean =>
  balances !== null && roundMoney(amount) > roundMoney(balances[account] ?? 0);

type Props = {
  label: string;
  value: PayAccount;
  onChange: (account: PayAccount) => void;
  balances: AccountBalances | null;
  amount: number;
  /** False: the money comes in, so the account can't be short of it. */
  out?: boolean;
};

/** Which account the money leaves or reaches, with what lies on it. */
export function AccountChips({ label, value, onChange, balances, amount, out = true }: Props) {
  const { t } = useTranslation();
  const short = out && overdraft(balances, value, amount);
  return (
    <>
      <FieldLabel>{label}</FieldLabel>
      <ChoiceChips
        options={PAY_ACCOUNTS}
        selected={value}
        onSelect={onChange}
        labelOf={(account) => codeText('accounts.', account)}
      />
      {balances && (
        <Text style={short ? kit.error : kit.muted}>
          {t(short ? 'mobile.pur2.acc.short' : 'mobile.pur2.acc.available', { amount: money(balances[value] ?? 0) })}
        </Text>
      )}
    </>
  );
}
