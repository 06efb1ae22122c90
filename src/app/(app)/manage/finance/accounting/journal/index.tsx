import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchAllAccounts } from '@/core/company/ledgerAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { ExcelSquare } from '@/ui/excelSquare';
import { Across, SearchBox } from '@/ui/form';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { ENTRY_STATUSES, fetchJournal, journalExportPath } from '@/workspaces/accounting/entries';
import { EntryCard } from '@/workspaces/accounting/journal/entryCard';
import { finErr } from '@/workspaces/finance/errors';
import { accountOptions } from '@/workspaces/finance/options';

const CHIPS = ['all', ...ENTRY_STATUSES] as const;
const EMPTY = { status: 'all' as (typeof CHIPS)[number], account: null as string | null, from: '', to: '' };

export default function JournalList() {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const params = useParams<{ status?: string }>();
  const posts = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const [typed, setTyped] = useState('');
  const [form, setForm] = useState(() => ({
    ...EMPTY,
    status: ENTRY_STATUSES.find((one) => one === params.status) ?? EMPTY.status,
  }));
  const set = (change: Partial<typeof form>) => setForm((old) => ({ ...old, ...change }));
  const { status, account, from, to } = form;
  const q = useDebounced(typed);
  const isRange = !from || !to || from <= to;
  const filter = {
    q,
    status: status === 'all' ? null : status,
    account_id: account,
    ...(isRange && { date_from: from, date_to: to }),
  };
  const { data: accounts } = useFresh(fetchAllAccounts, { focus: false });
  const list = usePaged((offset) => fetchJournal(filter, offset), JSON.stringify(filter), { errorText: finErr });
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={journalExportPath(filter)} name="journal" errorText={finErr} />
      </HeaderActions>
    ),
  });
  const open = (id: string) => router.navigate({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } });
  const day = { sheet: true, clear: true, until: '2099-12-31', opens: from || now };
  return (
    <ListFrame
      items={list.items}
      keyOf={(entry) => entry.id}
      row={(entry) => <EntryCard entry={entry} onPress={() => open(entry.id)} />}
      head={
        <>
          {posts && <AddButton label={t('mobile.acc3.acc.je_new_title')} onPress={() => open('new')} />}
          <SearchBox placeholder={t('mobile.fin2.gl.search')} value={typed} onChangeText={setTyped} />
          <SelectField
            title={t('mobile.fin2.gl.account')}
            placeholder={t('mobile.fin2.gl.all_accounts')}
            options={[{ id: null, label: t('mobile.fin2.gl.all_accounts') }, ...accountOptions(accounts)]}
            selectedId={account}
            onSelect={(id) => set({ account: id })}
          />
          <ChipSet
            scroll
            options={CHIPS}
            value={status}
            onChange={(one) => set({ status: one === status ? 'all' : one })}
            labelOf={(one) => t(one === 'all' ? 'mobile.fin2.all' : `mobile.fin2.gl.status_${one}`)}
          />
          <Across>
            <DayField
              {...day}
              label={t('mobile.fin2.range.from')}
              value={from}
              after="2000-01-01"
              onChange={(one) => set({ from: one })}
            />
            <DayField
              {...day}
              label={t('mobile.fin2.range.to')}
              value={to}
              after={from ? addDays(from, -1) : '2000-01-01'}
              onChange={(one) => set({ to: one })}
            />
          </Across>
          {!isRange && <ErrorLine text={t('mobile.fin2.range.invalid')} />}
          {(status !== 'all' || account || from || to) && (
            <Tap role="link" onPress={() => setForm(EMPTY)}>
              <Text style={kit.link}>{t('mobile.fin2.clear_filters')}</Text>
            </Tap>
          )}
          {list.items && <Text style={kit.muted}>{t('mobile.fin2.count', { count: list.total })}</Text>}
        </>
      }
      error={list.error}
      errorAbove
      empty={t('mobile.fin2.gl.empty')}
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
      onEnd={list.loadMore}
      more={list.loadingMore}
    />
  );
}
