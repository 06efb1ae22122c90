import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { FieldLabel, SearchBox, ToggleRow } from '@/ui/form';
import { joined, money, unbroken } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { ContractRow } from '@/workspaces/subs/contract/contractRow';
import { useTicks } from '@/workspaces/subs/contract/ticks';
import { type ContractList, fetchContracts, LIST_STATUSES, remindOverdue } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';
import { statusText } from '@/workspaces/subs/texts';

const DAYS = [null, '30', '60', '90'] as const;

export default function SubsContracts() {
  const params = useParams();
  return <Contracts key={JSON.stringify(params)} {...params} />;
}

type Given = { status?: string; renew?: string; overdue?: string };

/** The contracts, and reminders to those whose payment is late. */
function Contracts(given: Given) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'subs.manage'));
  const [typed, setTyped] = useState('');
  const [status, setStatus] = useState(LIST_STATUSES.find((one) => one === given.status) ?? 'live');
  const [renew_within, setRenew] = useState(DAYS.find((one) => one === given.renew) ?? null);
  const [overdue_only, setOverdue] = useState(given.overdue === '1');
  const [told, setTold] = useState<'remind_done' | 'remind_none' | null>(null);
  const q = useDebounced(typed.trim(), typed.trim() ? 400 : 0);
  const filter = { status, renew_within, overdue_only };
  const load = async () => {
    const asked = { q, ...filter };
    return { ...(await fetchContracts(asked)), late: overdue_only ? JSON.stringify(asked) : null };
  };
  const { data, error, refreshing, reload } = useFresh(load, {
    question: JSON.stringify(filter),
    watch: q,
    errorText: subsErr,
  });
  const { ticked, isTicked, toggle, clear } = useTicks(data);
  const { act, busy, refusal } = useRecord(null, { errorText: subsErr });
  const remind = async () => {
    const title = t('mobile.subs4.remind');
    if (!(await ask({ title, message: t('mobile.subs4.remind_confirm', { n: ticked.length }), yes: title }))) return;
    setTold(null);
    await act(
      'remind',
      () => remindOverdue(ticked),
      () => {
        setTold(ticked.some((one) => one.customer_phone) ? 'remind_done' : 'remind_none');
        clear();
        reload();
      },
    );
  };
  return (
    <View style={kit.page}>
      <ListFrame
        items={data?.items ?? null}
        keyOf={({ id }) => id}
        row={(contract) => (
          <ContractRow
            contract={contract}
            picked={isTicked(contract)}
            onToggle={
              manages && numberOf(contract.overdue_amount) > 0
                ? () => {
                    setTold(null);
                    toggle(contract);
                  }
                : undefined
            }
            onPress={() => router.navigate({ pathname: '/subs/contracts/[id]', params: { id: contract.id } })}
          />
        )}
        head={
          <>
            {manages && <AddButton label={t('mobile.subs4.new')} to="/subs/contracts/new" />}
            <SearchBox inset placeholder={t('mobile.subs4.search_ph')} value={typed} onChangeText={setTyped} />
            <ChipSet
              scroll
              options={LIST_STATUSES}
              value={status}
              onChange={setStatus}
              labelOf={(one) => (one === 'live' || one === 'all' ? t(`mobile.subs4.${one}`) : statusText(one))}
            />
            <FieldLabel>{t('mobile.subs4.renewals_within')}</FieldLabel>
            <ChipSet
              scroll
              options={DAYS}
              value={renew_within}
              onChange={setRenew}
              labelOf={(days) => (days ? t('mobile.subs4.days_n', { count: Number(days) }) : t('mobile.subs4.any'))}
            />
            <ToggleRow title={t('mobile.subs4.only_overdue')} value={overdue_only} onChange={setOverdue} />
            {data && <Summary of={data} />}
            {manages && data?.items.some((one) => numberOf(one.overdue_amount) > 0) && (
              <Text style={kit.muted}>{t('mobile.subs4.remind_hint')}</Text>
            )}
          </>
        }
        error={error}
        errorAbove
        empty={t('mobile.subs4.empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      {(refusal || told) && (
        <View style={{ paddingHorizontal: 16, paddingVertical: 8 }}>
          {refusal && <ErrorLine text={refusal} />}
          {told && <Notice tone={told === 'remind_done' ? 'green' : 'orange'} text={t(`mobile.subs4.${told}`)} />}
        </View>
      )}
      {manages && ticked.length > 0 && (
        <FooterButton
          label={joined(t('mobile.subs4.remind'), t('mobile.subs4.selected', { n: ticked.length }))}
          busy={busy !== null}
          onPress={remind}
        />
      )}
    </View>
  );
}

function Summary({ of: { total, sum } }: { of: ContractList }) {
  const { t } = useTranslation();
  return (
    <Text style={kit.muted}>
      {unbroken(joined(t('mobile.subs4.contracts_n', { n: total }), `${t('mobile.subs4.mrr')}: ${money(sum.mrr)}`))}
      {numberOf(sum.overdue) > 0 && (
        <Text style={kit.error}>{unbroken(` · ${t('mobile.subs4.overdue_amount')}: ${money(sum.overdue)}`)}</Text>
      )}
    </Text>
  );
}
