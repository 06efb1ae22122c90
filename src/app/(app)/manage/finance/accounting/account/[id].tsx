import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { ExcelSquare } from '@/ui/excelSquare';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { BalanceGrid, creditText, debitText } from '@/workspaces/accounting/balances';
import {
  type AccountCardLine,
  type AccountCardReport,
  accountCardExportPath,
  type DimFilter,
  fetchAccountCard,
} from '@/workspaces/accounting/reports';
import { finErr } from '@/workspaces/finance/errors';

const TABS = ['lines', 'corr'] as const;

/** The analytic values by which a link narrows the card; a text that can't be read narrows nothing. */
function readDims(text: string | undefined): DimFilter {
  try {
    const read = JSON.parse(text ?? '{}');
    return read && typeof read === 'object' && !Array.isArray(read) ? read : {};
  } catch {
    return {};
  }
}

/** The lines of one ledger account over a period, and the accounts on their other side. */
export default function AccountCardScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const params = useParams<{ id: string; from?: string; to?: string; dims?: string }>();
  const { id } = params;
  const filter = readDims(params.dims);
  const [range, setRange] = useRange(params);
  const { from, to } = range;
  const [tab, setTab] = useState<(typeof TABS)[number]>('lines');
  const { data, error, refreshing, reload } = useFresh(() => fetchAccountCard(id, from, to, filter), {
    question: `${id} ${JSON.stringify(filter)} ${from} ${to}`,
    errorText: finErr,
  });
  useHeader({
    title: data ? `${data.code} ${data.name}` : t('mobile.fin2.gl.card_title'),
    headerRight: () =>
      data && (
        <HeaderActions>
          <ExcelSquare
            path={accountCardExportPath(id, from, to, filter)}
            name={`account-card-${data.code}`}
            errorText={finErr}
          />
        </HeaderActions>
      ),
  });
  const openEntry = (entry: string) =>
    router.push({ pathname: '/manage/finance/accounting/journal/[id]', params: { id: entry } });
  const openAccount = (account: string) =>
    router.push({ pathname: '/manage/finance/accounting/account/[id]', params: { id: account, from, to } });
  type Row = { key: string; line?: AccountCardLine; other?: AccountCardReport['correspondence'][number] };
  const rows: Row[] | null =
    data &&
    (tab === 'lines'
      ? data.lines.map((line) => ({ key: line.line_id, line }))
      : data.correspondence.map((other) => ({ key: other.account_id, other })));
  return (
    <ListFrame
      items={rows}
      keyOf={(row) => row.key}
      row={({ line, other }) =>
        line ? (
          <CardLine line={line} onPress={() => openEntry(line.entry_id)} />
        ) : other ? (
          <Panel title={`${other.code} ${other.name}`} gap={2} onPress={() => openAccount(other.account_id)}>
            <Pair label={t('mobile.fin2.gl.corr_debit')} value={amountOf(other.debit)} />
            <Pair label={t('mobile.fin2.gl.corr_credit')} value={amountOf(other.credit)} />
          </Panel>
        ) : (
          <View />
        )
      }
      head={
        <>
          <DateRangeBar value={range} onChange={setRange} />
          {Object.keys(filter).length > 0 && <Text style={kit.muted}>{t('mobile.fin2.gl.card_filtered')}</Text>}
          {data && (
            <Panel>
              <BalanceGrid row={data} />
            </Panel>
          )}
          {data?.truncated && <Text style={kit.muted}>{t('mobile.fin2.gl.truncated')}</Text>}
          <ChipSet
            tabs
            look="segment"
            options={TABS}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`mobile.fin2.gl.tab_${one}`)}
          />
        </>
      }
      foot={tab === 'corr' && <Text style={kit.muted}>{t('mobile.fin2.gl.corr_hint')}</Text>}
      error={error}
      errorAbove
      empty={t('mobile.fin2.gl.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const amountOf = (amount: AccountCardLine['debit']) => (numberOf(amount) === 0 ? NONE : money(amount));

function CardLine({ line, onPress }: { line: AccountCardLine; onPress: () => void }) {
  const { t } = useTranslation();
  const { entry_date, doc_no, memo, description, debit, credit, dims, corr_accounts, balance, balance_side } = line;
  const left = Math.abs(numberOf(balance));
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{joined(fmtDate(entry_date), doc_no || '—')}</Text>
        {numberOf(debit) !== 0 ? (
          <Text style={kit.amount}>{debitText(debit)}</Text>
        ) : numberOf(credit) !== 0 ? (
          <Text style={[kit.amount, { color: colors.danger }]}>{creditText(credit)}</Text>
        ) : null}
      </View>
      {memo ? (
        <Text style={kit.text} numberOfLines={2}>
          {memo}
        </Text>
      ) : null}
      {description && description !== memo ? <Text style={kit.muted}>{description}</Text> : null}
      {dims.map(({ slot, type_name, label }) => (
        <Text key={slot} style={kit.muted}>{`${type_name}: ${label}`}</Text>
      ))}
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{corr_accounts.join(', ')}</Text>
        <Text style={kit.muted}>
          {`${t('mobile.fin2.gl.balance')}: ${balance_side === 'debit' ? debitText(left) : creditText(left)}`}
        </Text>
      </View>
    </Tap>
  );
}
