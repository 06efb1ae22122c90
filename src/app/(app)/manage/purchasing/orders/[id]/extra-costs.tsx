import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import {
  blankCostRow,
  costNumbersOk,
  costPayeesOk,
  costRowsPayload,
  isFilled,
} from '@/workspaces/purchasing/extraCost/costRows';
import { CostRowsEditor, costError, PreviewLoading, SplitMethodPicker } from '@/workspaces/purchasing/extraCost/editor';
import { OfOrder, type OrderFormProps, useOrderForm } from '@/workspaces/purchasing/extraCost/orderForm';
import { PreviewError, WhoIsOwed } from '@/workspaces/purchasing/extraCost/result';
import { usePreview } from '@/workspaces/purchasing/extraCost/usePreview';
import {
  addExtraCosts,
  type ExtraCostPreview,
  type ExtraCosts,
  previewExtraCosts,
  type SplitMethod,
} from '@/workspaces/purchasing/extraCosts';

const errorOf = (e: unknown) => costError(e);

export default function ExtraCostsScreen() {
  return <OfOrder form={Costs} errorText={errorOf} />;
}

function Costs({ order, record }: OrderFormProps) {
  const { t } = useTranslation();
  useHeader({ title: t('mobile.fin2.ec.title', { doc: order.doc_no ?? '' }) });
  const now = useToday();
  const [rows, setRows] = useState(() => [blankCostRow(1, 'customs', order.supplier_id)]);
  const [method, setMethod] = useState<SplitMethod>('amount');
  const [chosen, setDate] = useState(''); // untouched: today, also after midnight
  const { close, approves, payees } = useOrderForm(order);
  const filled = rows.some(isFilled);
  useAskBack(() => filled);
  const bodyOf = (): ExtraCosts => ({
    split_method: method,
    cost_date: chosen || now,
    costs: costRowsPayload(rows, order.supplier_id),
  });
  const readable = costNumbersOk(rows);
  const preview = usePreview(
    filled && readable ? bodyOf() : null,
    (body) => previewExtraCosts(order.id, body),
    errorOf,
  );
  const { current, latest } = preview;
  const save = () =>
    record.act(
      'save',
      () => addExtraCosts(order.id, bodyOf()),
      () => {
        tell(t('mobile.fin2.ec.saved'), order.doc_no ?? undefined);
        close();
      },
    );
  const fifo = latest?.lines.filter((line) => line.method === 'fifo').length ?? 0;
  const intro = [
    !(latest && latest.lines.length > 0 && fifo === latest.lines.length) && t('mobile.fin2.ec.intro'),
    fifo > 0 && t('mobile.fin2.ec.fifo_intro'),
  ];
  return (
    <FormScreen
      saveLabel={t(preview.busy ? 'mobile.pur2.rcv.calculating' : 'mobile.fin2.ec.save')}
      onSave={save}
      record={record}
      disabled={!approves || !current || !readable || !costPayeesOk(rows)}
    >
      <Text style={kit.muted}>{intro.filter(Boolean).join('\n')}</Text>
      <FormSection title={`1 · ${t('mobile.fin2.ec.extras')}`}>
        <DateField sheet label={t('mobile.fin2.ec.cost_date')} value={chosen || now} onChange={setDate} required />
        <CostRowsEditor rows={rows} onChange={setRows} supplierId={order.supplier_id} payeeOptions={payees} />
      </FormSection>
      <FormSection title={`2 · ${t('mobile.fin2.ec.split_how')}`}>
        <SplitMethodPicker method={method} onChange={setMethod} weightAvailable={latest?.weight_available} />
      </FormSection>
      <FormSection title={`3 · ${t('mobile.fin2.ec.result')}`}>
        {preview.busy && <PreviewLoading />}
        <PreviewError error={preview.error} onRetry={preview.retry} />
        {!filled && <Text style={kit.muted}>{t('mobile.fin2.ec.preview_wait')}</Text>}
        {current && <Result preview={current} />}
      </FormSection>
    </FormScreen>
  );
}

type Line = ExtraCostPreview['lines'][number];

function useCostChange() {
  const { t } = useTranslation();
  return (line: Line) => {
    if (numberOf(line.asset_qty) > 0 && numberOf(line.in_stock_qty) <= 0) {
      return t('mobile.fin2.ec.asset_part', { n: numberOf(line.asset_qty), amount: money(line.asset_part) });
    }
    if (line.method !== 'fifo') return `${money(line.cost_before)} → ${money(line.cost_after)}`;
    const layers = (line.layers ?? []).map(
      ({ doc_no, seq, before, after }) => `${doc_no ?? seq ?? '—'}: ${money(before)} → ${money(after)}`,
    );
    return layers.join(' · ') || t('mobile.fin2.ec.layer_sold_out');
  };
}

function Result({ preview }: { preview: ExtraCostPreview }) {
  const { t } = useTranslation();
  const costChange = useCostChange();
  return (
    <>
      {preview.lines.map((line) => (
        <View key={line.po_line_id}>
          <Text style={kit.title}>{line.product_name ?? '—'}</Text>
          <Text style={kit.muted}>
            {[
              `${t('mobile.fin2.ec.col_received')} ${numberOf(line.received_qty)}`,
              `${t('mobile.fin2.ec.col_in_stock')} ${numberOf(line.in_stock_qty)}`,
              `${t('mobile.fin2.ec.col_sold')} ${numberOf(line.sold_qty)}`,
            ].join(' · ')}
          </Text>
          <Pair color={TINT.purple.fg} label={t('mobile.fin2.ec.col_extra_share')} value={`+ ${money(line.share)}`} />
          <Pair label={t('mobile.fin2.ec.col_stock_part')} value={money(line.stock_part)} />
          <Pair label={t('mobile.fin2.ec.col_cogs_part')} value={money(line.cogs_part)} />
          <Pair bold="both" label={t('mobile.fin2.ec.col_avg_after')} value={costChange(line)} none="hide" />
        </View>
      ))}
      <Pair line="above" bold="both" label={t('mobile.fin2.ec.extras_total')} value={money(preview.extras_total)} />
      <Pair label={t('mobile.fin2.ec.to_stock')} value={money(preview.stock_total)} />
      <Pair label={t('mobile.fin2.ec.to_cogs')} value={money(preview.cogs_total)} />
      {numberOf(preview.asset_total) > 0 && (
        <Pair label={t('mobile.fin2.ec.to_assets')} value={money(preview.asset_total)} />
      )}
      {numberOf(preview.extras_vat) > 0 && preview.vat_payer && (
        <Text style={kit.muted}>{t('mobile.fin2.ec.vat_note', { amount: money(preview.extras_vat) })}</Text>
      )}
      <WhoIsOwed title={t('mobile.fin2.ec.debt_after')} debts={preview.debts} />
    </>
  );
}
