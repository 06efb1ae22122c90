import { Text } from 'react-native';
import { type AccountBalances, PAY_ACCOUNTS, type PayAccount } from '@/core/company/payAccounts';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { ChoiceChips } from './form';
import { money } from './format';
import { roundMoney } from './numbers';
import { kit } from './styles';

/** The account does not hold that much. Unknown balances hold nothing back. */
export const overdraft = (balances: AccountBalances | null, account: string, amount: number): boolean =>
  balances !== null && roundMoney(amount) > roundMoney(balances[account] ?? 0);

type Props = {
  label: string;
  value: PayAccount;
  onChange: (account: PayAccount) => void;
  balances: AccountBalances | null;
  amount: number;
  /** The section whose texts "available" and "short" tell the balance. */
  texts: string;
  /** False: the money comes in, so the account can't be short of it. */
  out?: boolean;
};

/** Which account the money leaves or reaches, with what lies on it. */
export function AccountChips({ label, value, onChange, balances, amount, texts, out = true }: Props) {
  const short = out && overdraft(balances, value, amount);
  return (
    <>
      <ChoiceChips
        label={label}
        options={PAY_ACCOUNTS}
        selected={value}
        onSelect={onChange}
        labelOf={(account) => codeText('accounts.', account)}
      />
      {balances && (
        <Text style={short ? kit.error : kit.muted}>
          {textOf(`${texts}.${short ? 'short' : 'available'}`, { amount: money(balances[value] ?? 0) })}
        </Text>
      )}
    </>
  );
}
