import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { ask } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { fmtDate, fmtDateTime, joined, money, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import {
  batchTitle,
  type OpeningBatch,
  type OpeningClient,
  type OpeningDebt,
  type OpeningImportIssue,
  type OpeningImportResult,
  rollbackOpening,
} from './opening';

export function Issues({ issues }: { issues: readonly OpeningImportIssue[] }) {
  const { t } = useTranslation();
  if (issues.length === 0) return null;
  const place = ({ row, line, external_ref, field }: OpeningImportIssue) =>
    joined(
      row != null && `${t('mobile.dist4.open.col.row')} ${row}${line == null ? '' : ` / ${line}`}`,
      external_ref,
      field,
    );
  return (
    <Notice tone="red">
      {issues.map((issue, i) => (
        <Text key={i} style={kit.error}>{`${place(issue)}: ${issue.message}`}</Text>
      ))}
    </Notice>
  );
}

/** What an import does, or would do, in one sentence. */
export function useSummary() {
  const { t } = useTranslation();
  return ({ as_of, totals }: OpeningImportResult) =>
    t('mobile.dist4.open.summary', {
      as_of: fmtDate(as_of),
      clients: totals.clients,
      placements: totals.placements,
      skipped: totals.skipped,
      lines: totals.lines,
      units: serverQty(totals.units),
      stores: totals.new_stores,
    });
}

function Debt({ of, warn }: { of: OpeningDebt; warn?: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      <Pair label={t('mobile.dist4.open.col.open_receivable')} value={money(of.open_receivable)} />
      <Pair label={t('mobile.dist4.open.col.offset')} value={money(of.receivable_offset)} bold="both" />
      <Pair
        label={t('mobile.dist4.open.col.remaining')}
        value={money(of.remaining_receivable)}
        color={warn && numberOf(of.remaining_receivable) < 0 ? colors.danger : undefined}
      />
    </>
  );
}

function Values({ of }: { of: OpeningDebt }) {
  const { t } = useTranslation();
  return (
    <>
      <Pair label={t('mobile.dist4.open.col.value_cost')} value={money(of.value_at_cost)} />
      <Pair label={t('mobile.dist4.open.col.value_price')} value={money(of.value_at_price)} />
    </>
  );
}

export function ResultCard({ result }: { result: OpeningImportResult }) {
  const { t } = useTranslation();
  const summary = useSummary();
  const title = result.dry_run
    ? result.ok
      ? t('mobile.dist4.open.dry_ok')
      : t('mobile.dist4.open.dry_errors', { count: result.error_count })
    : t('mobile.dist4.open.done', { batch: result.batch_no ?? '' });
  return (
    <Panel title={title}>
      <Text style={kit.text}>{summary(result)}</Text>
      <Issues issues={result.errors} />
    </Panel>
  );
}

export function ClientCard({ client }: { client: OpeningClient }) {
  const { t } = useTranslation();
  const stores = client.stores.map((store) =>
    store.new ? `${store.name} (${t('mobile.dist4.open.new_store')})` : store.name,
  );
  return (
    <Panel title={client.customer_name || '—'} gap={2}>
      <Text style={kit.muted}>
        {joined(
          stores.join(', ') || '—',
          client.skipped > 0 && t('mobile.dist4.open.skipped', { count: client.skipped }),
        )}
      </Text>
      <Debt of={client} warn />
      <Pair
        label={`${t('mobile.dist4.open.col.lines')} · ${t('mobile.dist4.open.col.units')}`}
        value={`${client.lines} · ${serverQty(client.units)}`}
      />
      <Values of={client} />
    </Panel>
  );
}

export function TotalCard({ result }: { result: OpeningImportResult }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('mobile.dist4.open.total')} gap={2}>
      <Debt of={result.totals} />
      <Values of={result.totals} />
      <Note>{t('mobile.dist4.open.no_stock_note')}</Note>
    </Panel>
  );
}

const notRolledBack = (e: unknown) =>
  errorText(e, {
    keys: (code) => (code === 'batch_has_later_documents' ? ['mobile.dist4.open.rollback_refused'] : []),
    none: 'mobile.mgmt.save_failed',
  });

export function BatchCard({ batch, reload }: { batch: OpeningBatch; reload: () => unknown }) {
  const { t } = useTranslation();
  const { act, busy, refusal } = useRowAction(reload, { title: '', errorText: notRolledBack, row: batch });
  const rollBack = async () => {
    const sure = await ask({
      title: t('mobile.dist4.open.rollback'),
      message: `${batchTitle(batch)}\n${t('mobile.dist4.open.confirm_rollback')}`,
      yes: t('mobile.dist4.open.rollback_yes'),
      no: t('mobile.dist4.open.cancel'),
      danger: true,
    });
    if (sure) await act('rollback', () => rollbackOpening(batch.id));
  };
  const { status, totals, rolled_back_at } = batch;
  const made = `${t('mobile.dist4.open.col.created')}: ${fmtDateTime(batch.created_at)}`;
  return (
    <Panel
      title={batchTitle(batch)}
      gap={2}
      right={
        <Pill label={codeText('mobile.dist4.open.status.', status)} tone={status === 'posted' ? 'green' : 'grey'} />
      }
    >
      <Text style={kit.muted}>{joined(made, `${t('mobile.dist4.open.as_of')}: ${fmtDate(batch.as_of)}`)}</Text>
      <Pair label={t('mobile.dist4.open.col.clients')} value={totals.clients ?? 0} none="hide" />
      <Pair label={t('mobile.dist4.open.col.units')} value={serverQty(totals.units ?? 0)} />
      <Pair label={t('mobile.dist4.open.col.value_cost')} value={money(totals.value_at_cost ?? 0)} />
      <Pair label={t('mobile.dist4.open.col.offset')} value={money(totals.receivable_offset ?? 0)} />
      {rolled_back_at && <Pair label={t('mobile.dist4.open.status.rolled_back')} value={fmtDateTime(rolled_back_at)} />}
      {refusal && <Text style={kit.error}>{refusal}</Text>}
      {status === 'posted' && (
        <Button
          icon="undo"
          label={t('mobile.dist4.open.rollback')}
          look="line"
          tone="red"
          size="s"
          busy={busy !== null}
          onPress={rollBack}
          style={{ alignSelf: 'flex-start', marginTop: 6 }}
        />
      )}
    </Panel>
  );
}
