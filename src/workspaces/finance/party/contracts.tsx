import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Counterparty } from '../parties';
import { useWritesParties } from './rights';

export function Contracts({ party }: { party: Counterparty }) {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useWritesParties();
  const { contracts, party_type, id: party_id } = party;
  const open = (params: { id: string; party_type?: string; party_id?: string }) =>
    router.navigate({ pathname: '/manage/finance/contracts/[id]', params });
  return (
    <>
      {writes && (
        <AddButton label={t('mobile.fin2.cp.new_contract')} onPress={() => open({ id: 'new', party_type, party_id })} />
      )}
      {contracts.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.cp.no_contracts')}</Text>}
      {contracts.map((contract) => (
        <ListRow
          key={contract.id}
          icon="file-sign"
          tint={contract.status === 'active' ? 'purple' : 'grey'}
          title={joined(contract.number, t(`mobile.fin2.cp.kind_${contract.kind}`))}
          subtitle={joined(
            fmtDate(contract.contract_date),
            contract.currency_code,
            t(`mobile.fin2.cp.settle_${contract.settlement_level}`),
            contract.valid_to && `→ ${fmtDate(contract.valid_to)}`,
            numberOf(contract.amount_limit) > 0 && `${t('mobile.fin2.cp.limit')} ${money(contract.amount_limit)}`,
          )}
          subLines={4}
          value={numberOf(contract.debt) === 0 ? undefined : money(contract.debt)}
          onPress={() => open({ id: contract.id })}
        />
      ))}
      {contracts.length > 0 && (
        <Panel>
          <Pair
            bold="both"
            label={t('mobile.fin2.cp.total_debt')}
            value={money(sumMoney(contracts.map((contract) => contract.debt)))}
          />
        </Panel>
      )}
    </>
  );
}
