import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { NONE } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { setParams, useParams } from '@/ui/useParams';
import { useRowAction } from '@/ui/useRecord';
import { DocumentCard } from '@/workspaces/tax/eInvoice/documentCard';
import { makesNew } from '@/workspaces/tax/eInvoice/makesNew';
import { MATCH_TONE, MatchCard } from '@/workspaces/tax/eInvoice/matchCard';
import {
  type EDocInbox,
  type EDocOutbox,
  type EqaimeMatchRow,
  eDocPackagePath,
  fetchEDocInbox,
  fetchEDocOutbox,
  inboxRowToExpense,
  isUnbooked,
} from '@/workspaces/tax/eInvoices';
import { taxErr } from '@/workspaces/tax/errors';
import { FileButton } from '@/workspaces/tax/fileButton';
import { thisMonth, useMonth } from '@/workspaces/tax/periodPage';

const TABS = ['out', 'in', 'rejected'] as const;

/** The e-invoices of a month: those on their way to the tax portal, and those that vendors have sent. */
export default function EDocuments() {
  const { t } = useTranslation();
  const [period, setPeriod] = useMonth(thisMonth);
  const asked = useParams().tab;
  const tab = TABS.find((one) => one === asked) ?? 'out';
  const writes = useAuthStore(({ claims }) =>
    hasPerm(claims, 'eqf.export', 'accounting.post', 'finance.tax_reports.edit'),
  );
  const load = async () => ({
    outbox: await fetchEDocOutbox(period),
    inbox: tab === 'in' ? await fetchEDocInbox(period) : null,
  });
  const { data, error, refreshing, reload } = useFresh(load, { question: period, watch: tab });
  const rejected = data?.outbox.counts.rejected ?? 0;
  const head = (
    <>
      <Text style={kit.muted}>{t('mobile.acc3.tax4.edocs_hint')}</Text>
      <MonthStepper period={period} onChange={setPeriod} />
      <ChipSet
        tabs
        look="segment"
        options={TABS}
        value={tab}
        onChange={(one) => setParams({ tab: one })}
        labelOf={(one) => t(`mobile.acc3.tax4.tab_${one}`) + (one === 'rejected' && rejected ? ` (${rejected})` : '')}
      />
    </>
  );
  const frame = { error, errorAbove: true, refreshing, onRefresh: () => reload(true) };
  if (tab === 'in') {
    return (
      <ListFrame
        {...frame}
        items={data?.inbox?.rows ?? null}
        keyOf={(row, i) => row.id ?? `m${i}`}
        row={(row) => (
          <Received row={row} rows={data?.inbox?.rows ?? []} period={period} writes={writes} reload={reload} />
        )}
        head={
          <>
            {head}
            {data?.inbox && <InboxHead inbox={data.inbox} period={period} />}
          </>
        }
        empty={t('tax.recon.empty')}
      />
    );
  }
  const items = data?.outbox.items.filter(({ status }) => tab === 'out' || status === 'rejected') ?? null;
  return (
    <ListFrame
      {...frame}
      items={items}
      keyOf={(document) => document.id}
      row={(document) => <DocumentCard document={document} period={period} writes={writes} reload={reload} />}
      head={
        <>
          {head}
          {data && <OutboxHead outbox={data.outbox} period={period} />}
        </>
      }
      foot={data && <Flow />}
      empty={t('mobile.acc3.tax4.no_edocs')}
    />
  );
}

function OutboxHead({ outbox: { items, counts }, period }: { outbox: EDocOutbox; period: string }) {
  const { t } = useTranslation();
  const { pending = 0, exported = 0, submitted = 0, accepted = 0, rejected = 0 } = counts;
  const toSend = items.filter(({ status }) => status !== 'not_required' && status !== 'cancelled').length;
  return (
    <>
      <Figures across={3}>
        <Figure label={t('mobile.acc3.tax4.k_to_send')} value={String(toSend)} />
        <Figure label={t('mobile.acc3.tax4.k_pending')} value={String(pending)} />
        <Figure label={t('mobile.acc3.tax4.k_exported')} value={String(exported + submitted)} />
        <Figure label={t('mobile.acc3.tax4.k_accepted')} value={String(accepted)} />
        <Figure
          label={t('mobile.acc3.tax4.k_rejected')}
          value={String(rejected)}
          color={rejected > 0 ? TINT.orange.fg : undefined}
        />
      </Figures>
      {exported > 0 && (
        <FileButton
          path={eDocPackagePath(period)}
          name={`eqaime-${period}.zip`}
          mimeType="application/zip"
          size="m"
          icon="folder-zip-outline"
          label={t('mobile.acc3.tax4.package')}
        />
      )}
    </>
  );
}

/** What happens to an e-invoice, in the app and outside of it. */
function Flow() {
  const { t } = useTranslation();
  return (
    <Panel title={t('mobile.acc3.tax4.flow_title')} gap={0}>
      {([1, 2, 3, 4] as const).map((n) => (
        <InnerRow
          key={n}
          first={n === 1}
          title={`${n}. ${t(`mobile.acc3.tax4.flow_${n}`)}`}
          sub={t(`mobile.acc3.tax4.flow_${n}_hint`)}
        />
      ))}
    </Panel>
  );
}

function InboxHead({ inbox, period }: { inbox: EDocInbox; period: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const reports = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.view'));
  const { uploaded, auto_match_rate: rate } = inbox;
  const { matched = 0, different = 0, only_etaxes = 0 } = inbox.counts;
  const toCheck = different + only_etaxes;
  return (
    <>
      <Figures across={2}>
        <Figure label={t('mobile.acc3.tax4.k_uploaded')} value={String(uploaded)} />
        <Figure label={t('mobile.acc3.tax4.k_matched')} value={String(matched)} />
        <Figure
          label={t('mobile.acc3.tax4.k_check')}
          value={String(toCheck)}
          color={toCheck > 0 ? TINT.orange.fg : undefined}
        />
        <Figure
          label={t('mobile.acc3.tax4.k_rate')}
          value={rate === null ? NONE : `${Number(rate)}%`}
          sub={t('mobile.acc3.tax4.k_target')}
        />
      </Figures>
      {reports && (
        <Button
          leads
          icon="plus"
          label={t('tax.upload_etaxes')}
          onPress={() => router.navigate(`/manage/finance/tax/eqaime?period=${period}`)}
        />
      )}
    </>
  );
}

/** In the list of those received nothing has to be done about a purchase that the portal doesn't know. */
const TONES = { ...MATCH_TONE, only_tarquen: 'grey' } as const;

type ReceivedProps = {
  row: EqaimeMatchRow;
  /** All of the month. */
  rows: readonly EqaimeMatchRow[];
  period: string;
  writes: boolean;
  reload: () => unknown;
};

function Received({ row, rows, period, writes, reload }: ReceivedProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
    row,
    still: async (signal) => isUnbooked(await fetchEDocInbox(period, signal), row.id),
  });
  const allowed = useMenuAllowed();
  const { id, result, expense_id, issue_date } = row;
  const open = (purchase: string) =>
    router.navigate({
      pathname: '/manage/finance/tax/purchase/[id]',
      params: { id: purchase, date: issue_date ?? '' },
    });
  const create = async (id: string) => {
    if (!(await makesNew(row, rows, allowed('/manage/finance/tax') && open))) return;
    await act(
      'create',
      () => inboxRowToExpense({ id, period }),
      (made) => {
        const expense = `/manage/finance/expenses/${encodeURIComponent(made?.expense_id ?? '')}`;
        if (made?.supplier_found === false) tell(t('mobile.acc3.tax4.supplier_not_found'));
        else if (!allowed(expense)) tell(t('common.saved'));
        if (allowed(expense)) router.navigate(expense as Href);
      },
    );
  };
  return (
    <MatchCard row={row} tones={TONES}>
      {id && result === 'only_etaxes' && !expense_id && writes && (
        <Button
          size="s"
          look="soft"
          label={t('mobile.acc3.tax4.create_expense')}
          busy={busy !== null}
          onPress={() => create(id)}
          style={{ alignSelf: 'flex-start', marginTop: 6 }}
        />
      )}
    </MatchCard>
  );
}
