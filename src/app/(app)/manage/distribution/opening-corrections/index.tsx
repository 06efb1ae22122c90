import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { ErrorLine } from '@/ui/errorLine';
import { Across, SearchBox } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import { DAD_TONE } from '@/workspaces/distribution/correction/rules';
import { CORRECTION_STATUSES, type CorrectionRow, fetchCorrections } from '@/workspaces/distribution/corrections';
import { dadErr } from '@/workspaces/distribution/errors';

const STATUSES = ['all', ...CORRECTION_STATUSES] as const;

export default function OpeningCorrections() {
  const { t } = useTranslation();
  const may = useAuthStore((session) => hasPerm(session.claims, 'consignment.opening.correct'));
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const [typed, setTyped] = useState('');
  const [period, setPeriod] = useState({ from: '', to: '' });
  const filters = {
    status: status === 'all' ? undefined : status,
    q: useDebounced(typed, 400).trim(),
    date_from: period.from,
    date_to: period.to,
  };
  const list = usePaged((offset) => fetchCorrections(filters, offset), JSON.stringify(filters), { errorText: dadErr });
  const shown = list.items?.length ?? 0;
  return (
    <ListFrame
      items={list.items}
      keyOf={(one) => one.id}
      row={(one) => <Row correction={one} />}
      empty={t('mobile.dist4.dad.empty')}
      error={list.error}
      errorAbove
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
      head={
        <>
          {may && <AddButton label={t('mobile.dist4.dad.new')} to="/manage/distribution/opening-corrections/new" />}
          <Text style={kit.muted}>{t('mobile.dist4.dad.subtitle')}</Text>
          <ChipSet
            options={STATUSES}
            value={status}
            onChange={setStatus}
            labelOf={(one) => t(one === 'all' ? 'mobile.dist4.dad.all' : `mobile.dist4.dad.status_${one}`)}
            look="tint"
            scroll
            tabs
          />
          <Across>
            <DateField
              sheet
              clearable
              label={t('mobile.dist4.dad.from')}
              value={period.from}
              onChange={(from) => setPeriod({ ...period, from })}
            />
            <DateField
              sheet
              clearable
              label={t('mobile.dist4.dad.to')}
              value={period.to}
              onChange={(to) => setPeriod({ ...period, to })}
            />
          </Across>
          <SearchBox placeholder={`${t('mobile.dist4.dad.search')}: DAD-00001`} value={typed} onChangeText={setTyped} />
        </>
      }
      foot={
        <>
          {list.moreError && <ErrorLine text={list.moreError} />}
          {shown < list.total && (
            <Button
              icon="chevron-down"
              label={`${shown} / ${list.total}`}
              look="soft"
              busy={list.loadingMore}
              onPress={list.loadMore}
            />
          )}
        </>
      }
    />
  );
}

function Row({ correction: one }: { correction: CorrectionRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const amount = money(one.value_at_price);
  const debt = numberOf(one.receivable_delta);
  return (
    <ListRow
      icon="file-document-edit-outline"
      tint="blue"
      title={one.customer_name || '—'}
      subtitle={joined(one.doc_no, fmtDate(one.doc_date), one.reference, one.reason)}
      value={debt === 0 ? amount : undefined}
      badge={{ label: t(`mobile.dist4.dad.status_${one.status}`), tone: DAD_TONE[one.status] }}
      onPress={() =>
        router.navigate({ pathname: '/manage/distribution/opening-corrections/[id]', params: { id: one.id } })
      }
    >
      {debt !== 0 && <Text style={kit.amount}>{joined(amount, money(debt))}</Text>}
    </ListRow>
  );
}
