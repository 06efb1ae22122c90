import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { dmy } from '@/ui/days';
import { ExcelSquare } from '@/ui/excelSquare';
import { SearchBox } from '@/ui/form';
import { joined, money, unbroken } from '@/ui/format';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import {
  fetchInternalCredits,
  fetchPartnerDebts,
  type InternalCreditRow,
  internalExportPath,
  type PartnerDebt,
  partnerDebtsExportPath,
  STATUS_FILTERS,
  type StatusFilter,
} from '@/workspaces/credit/calls';
import { creditErr } from '@/workspaces/credit/errors';
import { StatusPill } from '@/workspaces/credit/kit';

const TABS = ['internal', 'partners'] as const;

export default function CreditListScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const seesPartners = useAuthStore((a) => hasPerm(a.claims, 'credit.setup', 'credit.view_profit'));
  const settles = useAuthStore((a) => hasPerm(a.claims, 'credit.setup'));
  const [tab, setTab] = useState<(typeof TABS)[number]>('internal');
  const [status, setStatus] = useState<StatusFilter>('all');
  const [typed, setTyped] = useState('');
  const query = useDebounced(typed);
  const own = tab === 'internal';

  const credits = useFresh(own ? () => fetchInternalCredits(status, query) : null, {
    watch: `${status} ${query.trim()}`,
    errorText: creditErr,
  });
  const debts = useFresh(own ? null : fetchPartnerDebts, { errorText: creditErr });

  const path = own ? internalExportPath(status, query) : partnerDebtsExportPath;
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={path} name={own ? 'daxili-kreditler' : 'partnyor-borclari'} errorText={creditErr} />
      </HeaderActions>
    ),
  });

  const tabs = seesPartners && (
    <ChipSet
      options={TABS}
      value={tab}
      onChange={setTab}
      labelOf={(one) => t(`mobile.kredit4.list.tab_${one}`)}
      look="segment"
      tabs
    />
  );
  if (!own) {
    return (
      <ListFrame
        items={debts.data}
        keyOf={(row) => row.partner_id}
        row={(row) => <PartnerCard row={row} settles={settles} />}
        head={
          <>
            {tabs}
            <Button
              look="soft"
              icon="history"
              label={t('mobile.kredit4.st.history')}
              onPress={() => router.navigate('/credit/settlements')}
            />
          </>
        }
        error={debts.busy ? null : debts.error}
        errorAbove
        empty={t('mobile.kredit4.st.no_debts')}
        refreshing={debts.refreshing}
        onRefresh={() => debts.reload(true)}
      />
    );
  }
  return (
    <ListFrame
      items={credits.data?.rows ?? null}
      keyOf={(row) => row.id}
      row={(row) => <InternalCard row={row} />}
      head={
        <>
          {tabs}
          <ChipSet
            options={STATUS_FILTERS}
            value={status}
            onChange={setStatus}
            labelOf={(one) => `${t(`mobile.kredit4.int.f_${one}`)} ${credits.data?.counts[one] ?? 0}`}
            look="tint"
            scroll
          />
          <SearchBox inset placeholder={t('mobile.kredit4.int.search')} value={typed} onChangeText={setTyped} />
        </>
      }
      error={credits.busy ? null : credits.error}
      errorAbove
      empty={t('mobile.kredit4.int.empty')}
      refreshing={credits.refreshing}
      onRefresh={() => credits.reload(true)}
    />
  );
}

function InternalCard({ row }: { row: InternalCreditRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const left = `${t('mobile.kredit4.int.principal_left')}: ${money(row.principal_left)}`;
  const next = row.next_due && `${t('mobile.kredit4.int.next')}: ${dmy(row.next_due)}`;
  return (
    <Panel
      title={row.customer_name || '—'}
      right={<Text style={kit.amount}>{money(row.total_left)}</Text>}
      onPress={() => router.navigate({ pathname: '/credit/internal/[id]', params: { id: row.id } })}
    >
      <Text style={kit.muted} numberOfLines={1}>
        {joined(row.doc_no, row.customer_phone)}
      </Text>
      <View style={kit.wrap}>
        <StatusPill row={row} />
        {Number(row.overdue_amount) > 0 && (
          <Text style={[kit.error, { fontWeight: '700' }]}>
            {unbroken(`${t('mobile.kredit4.int.overdue')}: ${money(row.overdue_amount)}`)}
          </Text>
        )}
      </View>
      <Text style={kit.muted}>{unbroken(joined(left, next, next && money(row.next_amount)))}</Text>
    </Panel>
  );
}

function PartnerCard({ row, settles }: { row: PartnerDebt; settles: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const oldest = row.oldest && `${t('mobile.kredit4.st.oldest')}: ${dmy(row.oldest)}`;
  return (
    <Panel title={row.partner_name} right={<Text style={kit.amount}>{money(row.owed)}</Text>}>
      <Text style={kit.muted}>{joined(t('mobile.kredit4.st.count_n', { count: row.count }), oldest)}</Text>
      {row.late && <Pill tone="red" label={t('mobile.kredit4.st.late', { count: row.late_days })} />}
      {settles && (
        <Button
          icon="bank-transfer-in"
          label={t('mobile.kredit4.st.receive')}
          onPress={() => router.navigate({ pathname: '/credit/settlements/new', params: { partner: row.partner_id } })}
        />
      )}
    </Panel>
  );
}
