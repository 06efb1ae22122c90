import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { fetchAllAccounts } from '@/core/company/ledgerAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { joined } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { MenuGroup, MenuRow, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { finErr } from '@/workspaces/finance/errors';
import { fetchCounterparty, type PartyType } from '@/workspaces/finance/parties';
import { BankAccounts } from '@/workspaces/finance/party/bankAccounts';
import { Contracts } from '@/workspaces/finance/party/contracts';
import { CreditLimit, RequisitesCard } from '@/workspaces/finance/party/main';
import { PARTY_TEXT } from '@/workspaces/finance/party/rights';

/** The ledger's accounts for customers and for suppliers. */
const LEDGER = { customer: '1030', supplier: '2010' };
const TABS = ['main', 'contracts'] as const;

export default function CounterpartyCard() {
  const { t } = useTranslation();
  const router = useRouter();
  const { type, id } = useParams<{ type: PartyType; id: string }>();
  const seesLedger = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.view'));
  const [tab, setTab] = useState<(typeof TABS)[number]>('main');
  const {
    data: party,
    error,
    refreshing,
    reload,
  } = useFresh(() => fetchCounterparty(type, id), {
    question: `${type} ${id}`,
    errorText: finErr,
  });
  const { data: accounts } = useFresh(seesLedger ? fetchAllAccounts : null, { focus: false });
  useHeader({ title: party?.name ?? t('mobile.fin2.cp.title') });
  if (!party) return <PageState error={error} onRetry={reload} />;

  const account = accounts?.find((one) => one.code === LEDGER[party.party_type]);
  const other = ([party.also_supplier_id, party.also_customer_id] as const).flatMap((other, i) =>
    other ? [{ type: i === 0 ? ('supplier' as const) : ('customer' as const), id: other }] : [],
  );
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      <View style={kit.wrap}>
        <Pill tone="blue" label={t(PARTY_TEXT[party.party_type])} />
        {other.map((params) => (
          <Tap
            key={params.type}
            role="link"
            onPress={() => router.push({ pathname: '/manage/finance/counterparties/[type]/[id]', params })}
          >
            <Pill tone="grey" label={t(PARTY_TEXT[params.type])} />
          </Tap>
        ))}
      </View>
      {account && (
        <MenuGroup>
          <MenuRow
            first
            icon="book-open-variant"
            tint="purple"
            lines={2}
            title={joined(t('mobile.fin2.cp.account_card'), account.code)}
            onPress={() =>
              router.navigate({
                pathname: '/manage/finance/accounting/account/[id]',
                params: { id: account.id, dims: JSON.stringify({ 1: party.id }) },
              })
            }
          />
        </MenuGroup>
      )}
      <ChipSet
        tabs
        look="segment"
        options={TABS}
        value={tab}
        onChange={setTab}
        labelOf={(one) =>
          one === 'main' ? t('mobile.fin2.cp.tab_main') : `${t('mobile.fin2.cp.contracts')} (${party.contracts.length})`
        }
      />
      {tab === 'main' ? (
        <>
          <RequisitesCard party={party} />
          <CreditLimit party={party} />
          <BankAccounts party={party} reload={reload} />
        </>
      ) : (
        <Contracts party={party} />
      )}
    </PageScroll>
  );
}
