import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { Figure, Figures } from '@/ui/figure';
import { Field, SearchBox, ToggleRow } from '@/ui/form';
import { fmtDate, isForeign, joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useRecord } from '@/ui/useRecord';
import {
  changedRows,
  fetchOpening,
  filterNodes,
  isBank,
  isUnreadable,
  saveOpening,
} from '@/workspaces/accounting/opening';
import { OpeningHistory } from '@/workspaces/accounting/openingHistory';

const openingErr = errorIn('mobile.acc3.opbal.err', 'mobile.fin2.err');
const ALL = { text: '', kind: 'all', state: 'all', inactive: false };

/** The money that each place held when work in the system began. */
export default function OpeningScreen() {
  const { t } = useTranslation();
  useHeader({ title: t('mobile.acc3.opbal.title') });
  const now = useToday();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post') && hasPerm(claims, 'cash.write'));
  const [picked, pick] = useState<string | null>(null); // null: yesterday
  const [filter, setFilter] = useState(ALL);
  const [typed, setTyped] = useState<Record<string, string>>({});
  const [note, setNote] = useState('');
  const record = useRecord(() => fetchOpening(), {
    errorText: openingErr,
    terms: ({ money }) => money.filter(({ id }) => typed[id]).map(({ id, opening }) => [id, opening]),
  });
  const { data, error, refusal, refuse, refreshing, reload } = record;
  const rows = edits && data ? changedRows(data.money, typed) : [];
  const changed = new Set(rows.map((row) => row.cash_location_id));
  const bad = Object.values(typed).some(isUnreadable);
  const dirty = rows.length > 0 || bad;
  useAskBack(() => dirty);
  if (!data) return <PageState error={error} onRetry={reload} />;

  const day = picked ?? addDays(now, -1);
  const save = () => {
    if (bad) return refuse(t('mobile.crm2.bad_number'));
    return record.act(
      'save',
      () => saveOpening({ entry_date: day, note: note.trim() || null, rows }),
      (next) => {
        record.setData(next);
        setTyped({});
        setNote('');
        tell(t('mobile.acc3.opbal.saved', { count: rows.length }));
      },
    );
  };
  const total = (bank: boolean) => sumMoney(data.money.filter((one) => isBank(one) === bank).map((one) => one.opening));
  const empty = data.money.filter((one) => one.active && numberOf(one.opening) === 0).length;
  const shown = filterNodes(data.money, filter, typed);
  const labels: Record<string, string> = {
    all: t('mobile.acc3.opbal.all'),
    cash: t('mobile.acc3.opbal.kind_cash_pl'),
    bank: t('mobile.acc3.opbal.kind_bank_pl'),
    entered: t('mobile.acc3.opbal.state_entered'),
    empty: t('mobile.acc3.opbal.state_empty'),
  };
  const content = (
    <>
      <Text style={kit.muted}>{t('mobile.acc3.opbal.explain')}</Text>
      <Figures across={2}>
        <Figure label={t('mobile.acc3.opbal.tile_cash')} value={money(total(false))} />
        <Figure label={t('mobile.acc3.opbal.tile_bank')} value={money(total(true))} />
        <Figure
          fill="blue"
          label={t('mobile.acc3.opbal.tile_total')}
          value={money(sumMoney([total(false), total(true)]))}
        />
        <Figure
          fill={empty > 0 ? 'orange' : undefined}
          label={t('mobile.acc3.opbal.tile_empty')}
          value={String(empty)}
          onPress={empty > 0 ? () => setFilter({ ...filter, text: '', kind: 'all', state: 'empty' }) : undefined}
        />
      </Figures>
      {edits && (
        <>
          <DayField
            sheet
            label={t('mobile.acc3.opbal.date')}
            value={day}
            after="2000-01-01"
            until={now}
            onChange={pick}
          />
          <Text style={kit.muted}>{t('mobile.acc3.opbal.date_hint')}</Text>
        </>
      )}
      <SearchBox
        placeholder={t('mobile.acc3.opbal.search_ph')}
        value={filter.text}
        onChangeText={(text) => setFilter({ ...filter, text })}
      />
      <ChipSet
        options={['all', 'cash', 'bank']}
        value={filter.kind}
        onChange={(kind) => setFilter({ ...filter, kind })}
        labelOf={(kind) => labels[kind]}
      />
      <ChipSet
        options={['all', 'entered', 'empty']}
        value={filter.state}
        onChange={(state) => setFilter({ ...filter, state })}
        labelOf={(state) => labels[state]}
      />
      <ToggleRow
        title={t('mobile.acc3.opbal.show_inactive')}
        value={filter.inactive}
        onChange={(inactive) => setFilter({ ...filter, inactive })}
      />
      {shown.length === 0 && (
        <Text style={kit.muted}>
          {t(data.money.length === 0 ? 'mobile.acc3.opbal.no_money' : 'mobile.acc3.opbal.no_match')}
        </Text>
      )}
      {shown.map((node) => (
        <Panel
          key={node.id}
          fill={changed.has(node.id) ? 'orange' : undefined}
          edge={changed.has(node.id) ? TINT.orange.fg : undefined}
        >
          <View style={kit.row}>
            <Text style={[kit.strong, kit.fill]} numberOfLines={2}>
              {node.name}
              {!node.active && <Text style={kit.muted}>{` (${t('mobile.acc3.opbal.inactive')})`}</Text>}
            </Text>
            <Text style={[kit.amount, numberOf(node.opening) === 0 && { color: colors.textMuted }]}>
              {money(node.opening)}
            </Text>
          </View>
          <Text style={kit.muted}>
            {joined(
              t(isBank(node) ? 'mobile.acc3.opbal.kind_bank' : 'mobile.acc3.opbal.kind_cash'),
              isForeign(node.currency_code) && node.currency_code,
              node.account_code,
              node.account_name,
              node.opening_date && fmtDate(node.opening_date),
            )}
          </Text>
          {edits && (
            <MoneyField
              minus
              accessibilityLabel={`${t('mobile.acc3.opbal.col_new')}: ${node.name}`}
              placeholder={`${t('mobile.acc3.opbal.col_new')}: ${numberOf(node.opening).toFixed(2)}`}
              value={typed[node.id] ?? ''}
              onChange={(text) => setTyped((all) => ({ ...all, [node.id]: text }))}
              style={{ textAlign: 'right' }}
            />
          )}
        </Panel>
      ))}
      {shown.some((node) => isForeign(node.currency_code)) && (
        <Notice tone="orange" text={t('mobile.acc3.opbal.fx_hint')} />
      )}
      {rows.length > 0 && (
        <Field
          label={t('mobile.acc3.opbal.note')}
          placeholder={t('mobile.acc3.opbal.note_ph')}
          value={note}
          onChangeText={setNote}
        />
      )}
      {data.money_moves.length > 0 && <OpeningHistory {...data} />}
    </>
  );
  if (!edits) {
    return (
      <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
        {content}
      </PageScroll>
    );
  }
  return (
    <FormScreen
      saveLabel={joined(
        t('mobile.acc3.opbal.save'),
        rows.length > 0 && t('mobile.acc3.opbal.pending', { count: rows.length }),
      )}
      onSave={save}
      record={record}
      disabled={!dirty}
      secondaryLabel={t('mobile.acc3.opbal.discard')}
      onSecondary={
        dirty
          ? () => {
              setTyped({});
              refuse(null);
            }
          : undefined
      }
      error={refusal ?? error}
    >
      {content}
    </FormScreen>
  );
}
