import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sameFields } from '@/core/sameFields';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { ExcelSquare } from '@/ui/excelSquare';
import { fmtDate, joined, money, NONE, unbroken } from '@/ui/format';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useLink } from '@/ui/useLink';
import { useRecord } from '@/ui/useRecord';
import { taxErr } from '@/workspaces/tax/errors';
import { thisMonth, useMonth } from '@/workspaces/tax/periodPage';
import { TaxLock } from '@/workspaces/tax/taxLock';
import {
  fetchVatRegisters,
  rebuildVatRegisters,
  type VatRegisterKind,
  type VatRegisterRow,
  type VatRegisters,
  vatRegistersExportPath,
} from '@/workspaces/tax/vatRegisters';

const TABS = ['summary', 'sales', 'purchase'] as const;

/** The VAT of a month entry by entry, and whether it agrees with the ledger. */
export default function VatRegistersScreen() {
  const { t } = useTranslation();
  const link = useLink();
  const [period, setPeriod] = useMonth(thisMonth);
  const [tab, setTab] = useState<(typeof TABS)[number]>('summary');
  const registers = useRecord(() => fetchVatRegisters(period), {
    question: period,
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
  });
  const { data, busy, act, reload } = registers;
  const kind: VatRegisterKind = tab === 'purchase' ? 'purchase' : 'sales';
  const [year, month] = period.split('-');
  useHeader({
    title: t('mobile.acc3.tax4.vat_title', { period: `${month}.${year}` }),
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={vatRegistersExportPath(period, kind)} name={`vat-${kind}-${period}`} errorText={taxErr} />
      </HeaderActions>
    ),
  });
  const rebuild = () =>
    act(
      'rebuild',
      () => rebuildVatRegisters(period),
      (answer) => answer && 'added' in answer && tell(t('mobile.acc3.tax4.rebuilt', { count: answer.added })),
    );
  const rows = data && (kind === 'purchase' ? data.purchases : data.sales);
  return (
    <ListFrame
      items={tab === 'summary' ? data && [] : rows}
      keyOf={(row) => row.id}
      row={(row) => (
        <Row
          row={row}
          kind={kind}
          onPress={link({
            pathname: '/manage/finance/accounting/journal/[id]',
            params: { id: row.journal_entry_id },
          })}
        />
      )}
      head={
        <>
          <Text style={kit.muted}>{t('mobile.acc3.tax4.vat_hint')}</Text>
          <MonthStepper period={period} onChange={setPeriod} />
          {data && (
            <>
              <TaxLock
                tax="vat"
                period={period}
                report={data}
                reload={reload}
                still={async () => {
                  const { taxable_sales, output_vat, input_vat, input_recoverable } = data;
                  const figures = { taxable_sales, output_vat, input_vat, input_recoverable };
                  return sameFields(await fetchVatRegisters(period), figures);
                }}
                asks={false}
                told={t('mobile.acc3.tax4.locked_banner', { at: fmtDate(data.locked_at) })}
              />
              <ChipSet
                tabs
                look="segment"
                options={TABS}
                value={tab}
                onChange={setTab}
                labelOf={(one) => t(`mobile.acc3.tax4.tab_${one}`)}
              />
            </>
          )}
          {data && tab === 'summary' && (
            <>
              <Summary data={data} period={period} />
              <Reconciliation data={data} busy={busy === 'rebuild'} onRebuild={rebuild} />
            </>
          )}
          {tab !== 'summary' && !!rows?.length && <Totals rows={rows} />}
        </>
      }
      error={registers.error}
      errorAbove
      empty={tab === 'summary' ? <View /> : t('mobile.fin2.gl.empty')}
      refreshing={registers.refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Summary({ data, period }: { data: VatRegisters; period: string }) {
  const { t } = useTranslation();
  const declaration = useLink()(`/manage/finance/tax/vat?period=${period}`);
  const payable = numberOf(data.payable);
  return (
    <Panel
      title={t('mobile.acc3.tax4.summary')}
      right={
        data.locked ? (
          <Pill label={t('mobile.acc3.tax4.locked')} tone="green" />
        ) : (
          <Pill label={t('mobile.acc3.tax4.draft')} tone="grey" />
        )
      }
    >
      <Pair label={t('mobile.acc3.tax4.s_taxable_sales')} value={money(data.taxable_sales)} />
      <Pair label={t('mobile.acc3.tax4.s_output_vat')} value={money(data.output_vat)} />
      <Pair label={t('mobile.acc3.tax4.s_input_vat')} value={money(data.input_vat)} />
      <View style={{ paddingLeft: 18, gap: 8 }}>
        <Pair label={t('mobile.acc3.tax4.s_input_recoverable')} value={money(data.input_recoverable)} />
        <Pair label={t('mobile.acc3.tax4.s_input_not_recoverable')} value={money(data.input_not_recoverable)} />
      </View>
      <Pair
        line="above"
        bold="both"
        label={t(payable < 0 ? 'mobile.acc3.tax4.s_refund' : 'mobile.acc3.tax4.s_payable')}
        value={money(Math.abs(payable))}
      />
      <Text style={kit.muted}>{t('mobile.acc3.tax4.summary_hint')}</Text>
      {declaration && (
        <Tap role="link" onPress={declaration}>
          <Text style={kit.link}>{t('mobile.acc3.tax4.open_declaration')}</Text>
        </Tap>
      )}
    </Panel>
  );
}

type ReconciliationProps = { data: VatRegisters; busy: boolean; onRebuild: () => Promise<unknown> };

/** The registers beside the accounts of the ledger, and what helps when entries are missing from them. */
function Reconciliation({ data, busy, onRebuild }: ReconciliationProps) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const mayRebuild = hasPerm(claims, 'accounting.post') || hasPerm(claims, 'finance.tax_reports.edit');
  const { reconciliation, unbased_rows, locked } = data;
  const agrees = reconciliation.every((row) => numberOf(row.difference) === 0);
  return (
    <Panel
      title={t('mobile.acc3.tax4.gl_reconciliation')}
      right={
        agrees ? (
          <Pill label={t('mobile.acc3.tax4.reconciled')} tone="green" />
        ) : (
          <Pill label={t('mobile.acc3.tax4.difference')} tone="red" />
        )
      }
    >
      {reconciliation.map(({ kind, account_codes, gl, register_total, difference }) => (
        <View key={kind}>
          <Text style={kit.text}>
            <Text style={[kit.strong, fonts.mono]}>{account_codes.join(', ')}</Text>{' '}
            {codeText('mobile.acc3.tax4.recon_', kind)}
          </Text>
          <Pair label={t('mobile.acc3.tax4.gl')} value={money(gl)} />
          <Pair label={t('mobile.acc3.tax4.register')} value={money(register_total)} />
          <Pair
            bold="both"
            label={t('mobile.acc3.tax4.diff')}
            value={money(difference)}
            color={numberOf(difference) === 0 ? undefined : colors.danger}
          />
        </View>
      ))}
      {!agrees && mayRebuild && !locked && (
        <>
          <Text style={kit.muted}>{t('mobile.acc3.tax4.rebuild_hint')}</Text>
          <Button look="soft" label={t('mobile.acc3.tax4.rebuild')} busy={busy} onPress={onRebuild} />
        </>
      )}
      {unbased_rows > 0 && <Text style={kit.muted}>{t('mobile.acc3.tax4.unbased', { count: unbased_rows })}</Text>}
    </Panel>
  );
}

function Totals({ rows }: { rows: readonly VatRegisterRow[] }) {
  const { t } = useTranslation();
  return (
    <Panel>
      <Pair bold="both" label={t('mobile.acc3.tax4.base')} value={money(sumMoney(rows.map((row) => row.base)))} />
      <Pair bold="both" label={t('tax.vat')} value={money(sumMoney(rows.map((row) => row.vat)))} />
    </Panel>
  );
}

function Row({ row, kind, onPress }: { row: VatRegisterRow; kind: VatRegisterKind; onPress?: () => void }) {
  const { t } = useTranslation();
  const { doc_no, entry_date, party_name, voen, base, tax_code, vat, source, recoverable } = row;
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, fonts.mono, kit.fill]}>{doc_no ?? NONE}</Text>
        <Text style={kit.muted}>{fmtDate(entry_date)}</Text>
      </View>
      <Text style={kit.text} numberOfLines={1}>
        {joined(party_name ?? NONE, voen)}
      </Text>
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>
          {unbroken(joined(`${t('mobile.acc3.tax4.base')}: ${money(base)}`, tax_code))}
        </Text>
        <Text style={kit.amount}>{money(vat)}</Text>
      </View>
      <View style={kit.wrap}>
        {source !== 'posting' && <Pill label={codeText('mobile.acc3.tax4.source_', source)} tone="grey" />}
        {kind === 'purchase' && !recoverable && <Pill label={t('tax.not_recoverable')} tone="orange" />}
      </View>
    </Tap>
  );
}
