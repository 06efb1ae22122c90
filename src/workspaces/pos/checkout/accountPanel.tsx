import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { CustomerRow } from '@/workspaces/customers/records';
import { nameOf } from './tender';

type Props = { customer: CustomerRow | null; blocked: string | null; online: boolean };

/** Who will owe the money, and how much he owes already. */
export function AccountPanel({ customer, blocked, online }: Props) {
  const { t } = useTranslation();
  const amount = (value: unknown) => money(Number(value) || 0);
  const has = (value: unknown) => value !== null && value !== undefined;
  return (
    <Panel fill={blocked ? 'orange' : undefined}>
      {customer && (
        <>
          <Text style={kit.muted}>{t('mobile.pos2.credit_to')}</Text>
          <Text style={[kit.heading, { fontSize: 20 }]}>{nameOf(customer)}</Text>
          {customer.name && customer.phone && <Text style={kit.muted}>{customer.phone}</Text>}
          <Pair label={t('mobile.pos2.balance')} value={amount(customer.current_balance)} none="hide" />
          {has(customer.credit_limit) && (
            <Pair label={t('mobile.pos2.credit_limit')} value={amount(customer.credit_limit)} none="hide" />
          )}
          {has(customer.available_credit) && (
            <Pair label={t('mobile.pos2.available_credit')} value={amount(customer.available_credit)} none="hide" />
          )}
          {Number(customer.overdue_amount) > 0 && (
            <Pair
              label={t('mobile.pos2.overdue')}
              value={amount(customer.overdue_amount)}
              color={colors.danger}
              none="hide"
            />
          )}
        </>
      )}
      {blocked && <Text style={[kit.strong, { color: TINT.orange.fg }]}>{blocked}</Text>}
      {!online && <Text style={kit.error}>{t('mobile.pos2.credit_needs_online')}</Text>}
    </Panel>
  );
}
