/*
 * Loads the customer's history page by page and turns it into list pieces with filter chips and
 * day headings. `useHistory` keeps the state and must be called as a hook by the page;
 * `historyTab` is a plain function that reads that state and may be called only when the tab is
 * shown. Filtering happens here, on the rows already loaded, so changing the kind asks the server
 * for nothing.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { i18n, textOf } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { fmtDate, fmtTime, joined, money } from '@/ui/format';
import { Grouped } from '@/ui/groupedList';
import { InnerRow } from '@/ui/innerRow';
import { PageState } from '@/ui/pageState';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { usePaged } from '@/ui/usePaged';
import { statusLabel as archiveStatus, typeLabel } from '@/workspaces/archive/kit';
import { type CustomerHistoryItem, fetchCustomerHistory } from '@/workspaces/customers/summary';
import type { Open } from '@/workspaces/customers/useOpen';
import { byDay, type DayRow, type HistoryKind, histMatches, historyIcon, kindsIn, toEvents } from './history';
import { type Piece, piece } from './pieces';
import { n, qtyText } from './rules';
import { useDocStatus } from './tradeTabs';

/**
 * A refusal with status 403 gets its own text about missing access.
 */
const loadError = (e: unknown) => errorText(e, { status: { 403: 'custpage.no_access' } });

/**
 * The server tells just whether more follows, so the total is a signal and not a count. Infinity
 * keeps `items.length < total` true at 20 rows as at 200; 0 makes it false for any length, and the
 * button for more goes away.
 */
async function historyPage(customerId: string, offset: number) {
  const { items, has_more } = await fetchCustomerHistory(customerId, offset);
  return { items: toEvents(items), total: has_more ? Number.POSITIVE_INFINITY : 0 };
}

/** All that has happened with the customer; it loads when its tab is opened. */
export function useHistory(customerId: string, shown: boolean) {
  const [kind, setKind] = useState<HistoryKind>('all');
  // Passing null instead of a loader while the tab is hidden leaves nothing to fetch.
  const events = usePaged(shown ? (offset) => historyPage(customerId, offset) : null, customerId, {
    errorText: loadError,
  });
  return { ...events, kind, setKind };
}

export function historyTab(history: ReturnType<typeof useHistory>, open: Open): Piece[] {
  // The translator comes from `i18n` directly because a hook is not allowed here: the page calls
  // this function on some renders and not on others.
  const { t } = i18n;
  const { items, total, error, moreError, loadingMore, loadMore, setKind } = history;
  // The archive chip depends on the loaded rows, so it can appear only after a later page brings
  // the first archived event.
  const kinds = kindsIn(items?.map(({ row }) => row) ?? null);
  // If a reload leaves no archived rows, a filter still set to 'archive' counts as 'all' instead
  // of showing an empty list without a marked chip.
  const kind = kinds.includes(history.kind) ? history.kind : 'all';
  // Filter first, then group: `byDay` marks the first and last row of each day among its
  // neighbours. Grouped earlier, a day that begins with an order would lose its heading under the
  // sale filter.
  const passed = byDay((items ?? []).filter(({ row }) => histMatches(row, kind)));
  const chips = (
    <ChipSet
      options={kinds}
      value={kind}
      onChange={setKind}
      labelOf={(one) => textOf(`mobile.field.h_${one}`)}
      look="pill"
    />
  );
  // A failed load shows a line above the rows if there are any to keep, else a page state with
  // retry. The empty text waits for a load without error. The button for more depends on all
  // loaded rows, not the filtered ones, so it can stand below an empty result and bring matches.
  // History rows carry the event id as their key and need no wrapper.
  return [
    piece('kinds', chips),
    ...(items && error ? [piece('error', <ErrorLine text={error} />)] : []),
    ...(items ? [] : [piece('state', <PageState inline error={error} onRetry={() => history.reload()} />)]),
    ...(items && passed.length === 0 && !error
      ? [piece('none', <Text style={kit.muted}>{t('custpage.empty')}</Text>)]
      : []),
    ...passed.map((event) => (<HistoryRow key={event.id} event={event} open={open} />) as Piece),
    ...(moreError ? [piece('more error', <ErrorLine text={moreError} />)] : []),
    ...(items && items.length < total
      ? [
          piece(
            'more',
            <Button look="soft" spin="label" label={t('mobile.field.h_more')} busy={loadingMore} onPress={loadMore} />,
          ),
        ]
      : []),
  ];
}

const titleOf = (row: CustomerHistoryItem) =>
  row.type === 'archive'
    ? joined(textOf('archive.badge'), typeLabel(row.archive_type ?? ''))
    : codeText('custpage.type.', row.type, textOf('custpage.type.other'));

/** The screen of an event that has one. */
const screenOf = (row: CustomerHistoryItem) =>
  row.id ? { archive: '/archive/[id]', sales_order: '/field/orders/[id]' }[row.type] : undefined;

/**
 * Draws one event; the first of a day adds the heading, the last the gap below. 'posted' is not
 * worth a pill on archived rows but is shown on others. An amount of 0 is printed, a missing one
 * is not.
 */
function HistoryRow({ event, open }: { event: DayRow; open: Open }) {
  const docStatus = useDocStatus();
  const { row, first, last, day } = event;
  const { icon, tone } = historyIcon(row);
  const { status, amount } = row;
  const old = row.type === 'archive';
  // Is undefined without an id or for a type without a screen, and the row then takes no press.
  // That check is what makes the cast of `row.id` below hold.
  const screen = screenOf(row);
  return (
    <View style={last && s.end}>
      <Grouped first={first} last={last}>
        {first && <Text style={s.day}>{fmtDate(day)}</Text>}
        <InnerRow
          first={first}
          lead={<IconTile icon={icon} tint={tone} size={34} />}
          title={[titleOf(row), row.doc_no].filter(Boolean).join(' ')}
          sub={joined(fmtTime(row.at), row.title, row.qty != null && qtyText(row.qty), row.note)}
          value={amount == null ? undefined : money(n(amount))}
          onPress={screen ? () => open(screen, { id: row.id as string }) : undefined}
        >
          {!!status && !(old && status === 'posted') && (
            <Pill tone={statusTone(status)} label={old ? archiveStatus(status) : docStatus(status)} />
          )}
        </InnerRow>
      </Grouped>
    </View>
  );
}

const s = StyleSheet.create({
  end: { paddingBottom: 10 },
  day: { ...kit.strong, paddingTop: 10 },
});
