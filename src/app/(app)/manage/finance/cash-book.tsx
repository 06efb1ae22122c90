import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchMoneyNodes, type LedgerNode } from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { fetchCashBook } from '@/workspaces/finance/cash';
import { BookRow, type BookRowData, bookRows } from '@/workspaces/finance/cashBook/rows';
import { finErr } from '@/workspaces/finance/errors';

const loadNodes = async () => (await fetchMoneyNodes()).filter((node) => node.active);

/** The money of a place over a period, day by day, from the postings on its account. */
export default function CashBook() {
  const { node } = useParams<{ node?: string }>();
  const { data: nodes, error, reload } = useFresh(loadNodes);
  if (!nodes) return <PageState error={error} onRetry={reload} />;
  return <Book key={node} nodes={nodes} first={node || (nodes.find((one) => one.kind === 'drawer') ?? nodes[0])?.id} />;
}

function Book({ nodes, first }: { nodes: LedgerNode[]; first: string | undefined }) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const [chosen, choose] = useState<string | null>(null);
  const id = chosen ?? first;
  const [range, setRange] = useRange();
  const { from, to } = range;
  const days = `${from} ${to}`;
  const load = async (id: string) => ({ ...(await fetchCashBook(id, from, to)), of: days });
  const {
    data: last,
    error,
    refreshing,
    reload,
  } = useFresh(id ? () => load(id) : null, { question: id, watch: days, errorText: finErr });
  const book = error && last?.of !== days ? null : last; // no sums under days that did not load
  const node = nodes.find((one) => one.id === id);
  const sharing = nodes.filter((one) => node?.account_code && one.account_code === node.account_code).length;
  const limit = numberOf(node?.cash_limit);
  const toAccount = () => {
    if (id) router.navigate({ pathname: '/manage/finance/cash-desk-account/[id]', params: { id } });
  };
  const seesEntries = hasPerm(claims, 'accounting.view');

  return (
    <ListFrame<BookRowData>
      items={!id || book ? bookRows(book) : null}
      keyOf={(row) => row.key}
      gap={0}
      row={(row) => (
        <BookRow
          row={row}
          onOpen={
            seesEntries
              ? (entry) =>
                  router.navigate({ pathname: '/manage/finance/accounting/journal/[id]', params: { id: entry } })
              : undefined
          }
        />
      )}
      head={
        <>
          {node && node.kind !== 'bank' && hasPerm(claims, 'cash.write') && (
            <AddButton
              label={t('mobile.fin2.co.title')}
              to={{ pathname: '/manage/finance/cash-order', params: { node: node.id } }}
            />
          )}
          <SelectField
            captioned
            title={t('mobile.fin2.cb.desk')}
            icon="cash-register"
            placeholder={t('mobile.fin2.cb.pick_desk')}
            options={nodes.map((one) => ({
              id: one.id,
              label: joined(one.name, codeText('mobile.fin2.node.', one.kind)),
            }))}
            selectedId={id}
            onSelect={choose}
          />
          <DateRangeBar value={range} onChange={setRange} />
          {book && (
            <Text style={[kit.muted, fonts.mono]}>
              {joined(`${book.account_code} ${book.account_name}`, node?.currency_code)}
            </Text>
          )}
          {id && (
            <Tap role="link" onPress={toAccount}>
              <Text style={kit.link}>{t('mobile.fin2.da.link')}</Text>
            </Tap>
          )}
          {sharing > 1 && (
            <Notice
              tone="orange"
              icon="alert-outline"
              text={`${t('mobile.fin2.cb.shared', { code: node?.account_code, count: sharing })} ${t('mobile.fin2.da.shared_fix')}`}
              onPress={toAccount}
            />
          )}
          {book && (
            <Figures across={2}>
              <Figure
                label={t('mobile.fin2.cb.opening', { date: fmtDate(book.date_from) })}
                value={money(book.opening)}
              />
              <Figure label={t('mobile.fin2.cb.receipts')} value={money(book.receipts)} color={TINT.green.fg} />
              <Figure label={t('mobile.fin2.cb.payments')} value={money(book.payments)} color={TINT.red.fg} />
              <Figure
                label={t('mobile.fin2.cb.closing')}
                value={money(book.closing)}
                color={limit > 0 && numberOf(book.closing) > limit ? TINT.orange.fg : undefined}
                sub={limit > 0 ? t('mobile.fin2.cb.limit', { amount: money(limit) }) : undefined}
              />
            </Figures>
          )}
        </>
      }
      foot={book && <Text style={kit.muted}>{t('mobile.fin2.cb.hint')}</Text>}
      error={error}
      errorAbove
      empty={id ? t('mobile.fin2.cb.empty') : t('mobile.fin2.cb.no_desks')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
