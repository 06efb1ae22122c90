import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { query } from '@/core/paths';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { makesNew } from '@/workspaces/tax/eInvoice/makesNew';
import { MATCH_TONE, MatchCard } from '@/workspaces/tax/eInvoice/matchCard';
import {
  type EqaimeMatchRow,
  eqaimeCreatePurchase,
  eqaimePath,
  eqaimeUploadPath,
  fetchEqaimeRecon,
  isUnbooked,
} from '@/workspaces/tax/eInvoices';
import { taxErr } from '@/workspaces/tax/errors';
import { PeriodHead, useMonth } from '@/workspaces/tax/periodPage';
import { UploadButton } from '@/workspaces/tax/uploadButton';

const RESULTS = ['matched', 'different', 'only_etaxes', 'only_tarquen'] as const;

/** The vendors' e-invoices of a month, as the tax portal lists them, beside the company's purchases. */
export default function EInvoiceReconciliation() {
  const { t } = useTranslation();
  const [period, setPeriod] = useMonth();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const { data, error, refreshing, reload } = useFresh(() => fetchEqaimeRecon(period), { question: period });
  const counts = data?.counts;
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row, i) => `${row.id ?? row.po_id} ${i}`}
      row={(row) => <Match row={row} rows={data?.rows ?? []} period={period} edits={edits} reload={reload} />}
      head={
        <>
          <PeriodHead
            stepper={<MonthStepper period={period} onChange={setPeriod} />}
            files={{ path: eqaimePath(period), name: `eqaime-${period}` }}
            head={
              edits && (
                <UploadButton
                  label={t('tax.upload_etaxes')}
                  path={eqaimeUploadPath(period)}
                  reload={reload}
                  onDone={() => tell(t('common.saved'))}
                />
              )
            }
          />
          <Text style={kit.muted}>{t('tax.eqaime_hint_upload')}</Text>
          {counts && (
            <View style={kit.wrap}>
              <Pill label={t('tax.recon.total', { count: data.uploaded })} tone="grey" />
              {RESULTS.map((result) => (
                <Pill
                  key={result}
                  label={`${t(`tax.recon.${result}`)}: ${counts[result] ?? 0}`}
                  tone={MATCH_TONE[result]}
                />
              ))}
            </View>
          )}
        </>
      }
      error={error}
      errorAbove
      empty={t('tax.recon.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type Props = {
  row: EqaimeMatchRow;
  /** All of the month. */
  rows: readonly EqaimeMatchRow[];
  period: string;
  edits: boolean;
  reload: () => unknown;
};

function Match({ row, rows, period, edits, reload }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
    row,
    still: async (signal) => isUnbooked(await fetchEqaimeRecon(period, signal), row.id),
  });
  const allowed = useMenuAllowed();
  const { po_id, issue_date, result } = row;
  const id = row.expense_id ? null : row.id; // it is booked already
  const open = (purchase: string) => {
    const back = `/manage/finance/tax/eqaime?period=${period}`;
    const to = `/manage/finance/tax/purchase/${encodeURIComponent(purchase)}${query({ back, date: issue_date })}`;
    router.navigate(to as Href);
  };
  const fix = async () => {
    if (po_id) return open(po_id);
    if (id && (await makesNew(row, rows, open))) {
      return act(
        'purchase',
        () => eqaimeCreatePurchase({ id, period }),
        (made) => {
          const order = `/manage/purchasing/orders/${encodeURIComponent(made?.po_id ?? '')}`;
          if (allowed(order)) router.navigate(order as Href);
          else tell(t('common.saved'));
        },
      );
    }
  };
  return (
    <MatchCard row={row}>
      {edits && result !== 'matched' && (po_id || id) && (
        <Button
          size="s"
          look="soft"
          icon="wrench-outline"
          label={t('tax.fix')}
          busy={busy !== null}
          onPress={fix}
          style={{ alignSelf: 'flex-start', marginTop: 6 }}
        />
      )}
    </MatchCard>
  );
}
