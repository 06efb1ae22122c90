import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { fonts, type Tone } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { partyErr } from '../errors';
import { type BankAction, type Counterparty, type PartyBankAccount, partyBankAction } from '../parties';
import { HeadLink } from './main';
import { useWritesParties } from './rights';

type Status = PartyBankAccount['status'];
const TONES: Record<Status, Tone> = { active: 'green', pending: 'orange', rejected: 'red', inactive: 'grey' };
const TEXT = {
  approve: 'mobile.fin2.cp.approve',
  reject: 'mobile.fin2.cp.reject',
  'make-default': 'mobile.fin2.cp.make_default',
  deactivate: 'mobile.fin2.cp.deactivate',
} as const satisfies Record<BankAction, string>;
const HARMS: readonly BankAction[] = ['reject', 'deactivate'];

export const actionsOf = ({ status, is_default }: Pick<PartyBankAccount, 'status' | 'is_default'>): BankAction[] => {
  if (status === 'pending') return ['reject', 'approve'];
  if (status !== 'active') return [];
  return is_default ? ['deactivate'] : ['make-default', 'deactivate'];
};

type Props = { party: Counterparty; reload: () => Promise<void> };

/** Where the party is paid to: a new account takes effect once it is approved. */
export function BankAccounts({ party, reload }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useWritesParties();
  const { party_type: type, id, bank_accounts } = party;
  const add = () => router.navigate({ pathname: '/manage/finance/counterparties/bank-account', params: { type, id } });
  return (
    <Panel
      title={t('mobile.fin2.cp.bank_accounts')}
      right={writes && <HeadLink label={`+ ${t('mobile.fin2.cp.add')}`} onPress={add} />}
      gap={12}
    >
      {bank_accounts.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.cp.no_bank_accounts')}</Text>}
      {bank_accounts.map((account) => (
        <Account key={account.id} account={account} owner={{ type, id }} reload={reload} />
      ))}
      <Text style={kit.muted}>{t('mobile.fin2.cp.bank_change_hint')}</Text>
    </Panel>
  );
}

type AccountProps = {
  account: PartyBankAccount;
  owner: Parameters<typeof partyBankAction>[0];
  reload: () => Promise<void>;
};

function Account({ account, owner, reload }: AccountProps) {
  const { t } = useTranslation();
  const approves = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.approve'));
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: partyErr,
    row: account,
  });
  const press = async (action: BankAction) => {
    const yes = t(TEXT[action]);
    const danger = HARMS.includes(action);
    if (action !== 'make-default') {
      const sure = await ask({ title: yes, message: account.iban, yes, no: t('mobile.fin2.back'), danger });
      if (!sure) return;
    }
    await act(action, () => partyBankAction(owner, account.id, action));
  };
  return (
    <View style={styles.account}>
      <Text style={[kit.text, fonts.mono]} selectable>
        {account.iban}
      </Text>
      <Text style={kit.muted}>{joined(account.bank_name, account.swift, account.currency_code)}</Text>
      <View style={kit.wrap}>
        <Pill tone={TONES[account.status]} label={t(`mobile.fin2.cp.bank_status_${account.status}`)} />
        {account.is_default && account.status === 'active' && <Pill tone="green" label={t('mobile.fin2.cp.default')} />}
      </View>
      {approves && (
        <View style={kit.wrap}>
          {actionsOf(account).map((action) => (
            <Button
              key={action}
              size="s"
              look="soft"
              tone={HARMS.includes(action) ? 'red' : 'purple'}
              label={t(TEXT[action])}
              busy={busy === action}
              disabled={busy !== null}
              onPress={() => press(action)}
            />
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ account: { gap: 6 } });
