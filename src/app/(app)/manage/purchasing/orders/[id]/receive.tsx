import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { keysOf } from '@/core/mergeRows';
import { businessToday } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { DocDateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, inCurrency, isForeign, joined, money, qty, uom, writeNumber } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dec, isBadNumber, isBadQty, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { QtyLine } from '@/ui/qtyLine';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useBusinessToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import {
  type CostRow,
  costNumbersOk,
  costPayeesOk,
  costRowsPayload,
  isFilled,
} from '@/workspaces/purchasing/extraCost/costRows';
import { CostRowsEditor, costError, PreviewLoading, SplitMethodPicker } from '@/workspaces/purchasing/extraCost/editor';
import { OfOrder, type OrderFormProps, useOrderForm } from '@/workspaces/purchasing/extraCost/orderForm';
import { PreviewError, WhoIsOwed } from '@/workspaces/purchasing/extraCost/result';
import { usePreview } from '@/workspaces/purchasing/extraCost/usePreview';
import type { SplitMethod } from '@/workspaces/purchasing/extraCosts';
import type { PurchaseOrderLine } from '@/workspaces/purchasing/orders';
import {
  marginWarning,
  type PreviewLine,
  previewReceivePO,
  type Receipt,
  type ReceiptPreview,
  receivePO,
  sameUnit,
  settleReceipt,
  toReceive,
} from '@/workspaces/purchasing/receipt';

const rcvError = (e: unknown) => costError(e, 'mobile.pur2.rcv.err', 'po.err');

export default function ReceiveScreen() {
  return <OfOrder form={Receive} errorText={rcvError} />;
}

function Receive({ order, record }: OrderFormProps) {
  const { t } = useTranslation();
  useHeader({ title: t('landed.receive_title', { doc: order.doc_no ?? '' }) });
  const lines = toReceive(order.lines);
  const keys = keysOf(order.lines, (line) => line.product_id); // the office's save of the order replaces its lines
  const keyOf = (line: PurchaseOrderLine) => keys[order.lines.indexOf(line)];
  const [typed, setTyped] = useState<Record<string, string>>({});
  /** All that is left, until somebody types less. */
  const textOf = (line: PurchaseOrderLine) => {
    const { remaining_qty } = line;
    const text = typed[keyOf(line)];
    return text === undefined || numberOf(text) > numberOf(remaining_qty) ? dec(remaining_qty) : text;
  };
  const [date, setDate] = useState('');
  const [invoice, setInvoice] = useState('');
  const [rate, setRate] = useState('');
  const [costs, setCosts] = useState<CostRow[]>([]);
  const [chosen, setMethod] = useState<SplitMethod>('amount');
  const { close, approves, payees } = useOrderForm(order);
  useAskBack(() => lines.some((line) => textOf(line) !== dec(line.remaining_qty)) || costs.some(isFilled));
  const today = useBusinessToday(); // after midnight the rate may be another one

  const coming = lines.filter((line) => numberOf(textOf(line)) > 0);
  const byQuantity = sameUnit(coming);
  const method = chosen === 'quantity' && !byQuantity ? 'amount' : chosen;
  if (method !== chosen) setMethod(method); // it stays so when the units fit again
  const foreign = isForeign(order.currency_code);
  const bad = lines.some((line) => isBadQty(textOf(line))) || isBadNumber(rate) || !costNumbersOk(costs);
  const bodyOf = (day: string): Receipt => ({
    receipt_date: date || day,
    split_method: method,
    lines: coming.map((line) => ({ line_id: line.id, receive_now: numberOf(textOf(line)) })),
    costs: costRowsPayload(costs, order.supplier_id),
    invoice_no: invoice.trim() || null,
    fx_rate: (foreign && numberOf(rate)) || null,
  });
  const preview = usePreview(
    coming.length > 0 && !bad ? bodyOf(today) : null,
    (body) => previewReceivePO(order.id, body),
    rcvError,
  );
  const { current } = preview;
  const save = () =>
    record.act(
      'save',
      () => receivePO(order.id, bodyOf(businessToday())),
      (grn) => {
        tell(t('mobile.pur2.rcv.saved'), grn ?? order.doc_no ?? undefined);
        close();
      },
    );
  /** What was sent before may have come in by now. A colleague may have received some of it: what is left then shows. */
  const retry = async () => {
    const sent = await settleReceipt(order.id);
    if (sent) {
      const costs = sent.input.body.costs.map((one) => inCurrency(one.amount, one.currency_code)).join(' + ');
      tell(t('mobile.common.booked.there'), joined(order.doc_no, costs && `${t('landed.extras')}: ${costs}`));
      return close();
    }
    record.refuse(null);
    record.reload();
    preview.retry();
  };
  const label = preview.busy
    ? t('mobile.pur2.rcv.calculating')
    : lines.length > 0 && coming.length === 0
      ? t('mobile.pur2.rcv.no_lines')
      : t('landed.save_receive');
  return (
    <FormScreen
      saveLabel={label}
      onSave={save}
      record={record}
      disabled={!approves || !current || bad || !costPayeesOk(costs)}
    >
      <Text style={kit.muted}>
        {`${joined(order.supplier_name, order.location_name)}\n${t('mobile.pur2.rcv.intro')}`}
      </Text>
      <FormSection title={`1 · ${t('landed.goods')}`}>
        <DocDateField doc="purchase_receipt" label={t('landed.receipt_date')} value={date} onChange={setDate} />
        {lines.length === 0 && <Text style={kit.muted}>{t('mobile.pur2.rcv.nothing_left')}</Text>}
        {lines.map((line, i) => (
          <ReceiveLine
            key={keyOf(line)}
            line={line}
            first={i === 0}
            value={textOf(line)}
            onChange={(text) => setTyped((now) => ({ ...now, [keyOf(line)]: text }))}
            shown={current?.lines.find((one) => one.po_line_id === line.id)}
            preview={current}
          />
        ))}
        <Field
          label={t('landed.invoice_no')}
          value={invoice}
          onChangeText={setInvoice}
          maxLength={60}
          autoCapitalize="characters"
        />
      </FormSection>
      {foreign && (
        <FormSection title={t('landed.fx_title', { cur: order.currency_code ?? '' })}>
          {preview.latest?.fx && (
            <Text style={kit.muted}>
              {[
                t('mobile.pur2.rcv.fx_rate', {
                  cur: order.currency_code ?? '',
                  rate: writeNumber(numberOf(preview.latest.fx.rate), { decimals: 4, mark: ',' }),
                  date: preview.latest.fx.rate_date ? fmtDate(preview.latest.fx.rate_date) : '',
                }),
                !preview.latest.fx.exact && !rate && t('landed.fx_earlier'),
              ]
                .filter(Boolean)
                .join('\n')}
            </Text>
          )}
          <DecimalField
            label={t('landed.fx_override')}
            value={rate}
            onChange={setRate}
            comma="keep"
            placeholder="0.0000"
          />
        </FormSection>
      )}
      <FormSection title={`2 · ${t('landed.extras')}`}>
        <Text style={kit.muted}>{t('mobile.pur2.rcv.extras_sub')}</Text>
        <CostRowsEditor
          rows={costs}
          onChange={setCosts}
          supplierId={order.supplier_id}
          payeeOptions={payees}
          newKind={costs.length === 0 ? 'delivery' : 'other'}
        />
        {costs.some(isFilled) && (
          <>
            <Text style={kit.strong}>{t('mobile.fin2.ec.split_how')}</Text>
            <SplitMethodPicker
              method={method}
              onChange={setMethod}
              weightAvailable={preview.latest?.weight_available}
              quantityAvailable={byQuantity}
            />
          </>
        )}
      </FormSection>
      {coming.length > 0 && (
        <FormSection title={`3 · ${t('mobile.fin2.ec.result')}`}>
          {preview.busy && <PreviewLoading />}
          <PreviewError error={preview.error} onRetry={retry} />
          {current && <Result preview={current} />}
        </FormSection>
      )}
    </FormScreen>
  );
}

type LineProps = {
  line: PurchaseOrderLine;
  first: boolean;
  value: string;
  onChange: (text: string) => void;
  shown?: PreviewLine;
  preview: ReceiptPreview | null;
};

function ReceiveLine({ line, first, value, onChange, shown, preview }: LineProps) {
  const { t } = useTranslation();
  const most = numberOf(line.remaining_qty);
  const warning = shown && marginWarning(shown, numberOf(preview?.min_margin_pct));
  return (
    <View>
      <QtyLine
        first={first}
        name={line.product_name ?? '—'}
        sub={t('mobile.pur2.rcv.line_sub', {
          ordered: qty(numberOf(line.qty)),
          prev: qty(numberOf(line.received_qty)),
          left: qty(most),
          unit: uom(line.unit),
        })}
        label={t('landed.col_now')}
        value={value}
        onChange={onChange}
        placeholder="0"
      />
      {shown && (
        <>
          <Pair
            label={t(preview?.vat_payer ? 'landed.col_price_ex_vat' : 'landed.col_price')}
            value={money(shown.base_unit_cost)}
          />
          {numberOf(shown.extra_per_unit) > 0 && (
            <Pair
              color={TINT.purple.fg}
              label={t('landed.col_extra_unit')}
              value={`+ ${money(shown.extra_per_unit)}`}
            />
          )}
          <Pair bold="both" label={t('landed.col_landed_unit')} value={money(shown.landed_unit_cost)} />
          {shown.receive_as === 'asset' && <Text style={kit.muted}>{t('mobile.pur2.rcv.as_asset')}</Text>}
          {warning && (
            <Text style={{ color: colors.warning }}>
              {warning === 'loss' ? t('landed.warn_loss') : t('landed.warn_low_margin', warning)}
            </Text>
          )}
        </>
      )}
    </View>
  );
}

function Result({ preview }: { preview: ReceiptPreview }) {
  const { t } = useTranslation();
  const vat = numberOf(preview.goods_vat) + numberOf(preview.extras_vat);
  return (
    <>
      <Pair label={t('landed.goods_value')} value={money(preview.goods_value)} />
      {numberOf(preview.extras_total) > 0 && (
        <Pair color={TINT.purple.fg} label={t('landed.extras_total')} value={`+ ${money(preview.extras_total)}`} />
      )}
      <Pair bold="both" label={t('landed.landed_total')} value={money(preview.landed_total)} />
      {vat > 0 && preview.vat_payer && <Text style={kit.muted}>{t('landed.vat_note', { amount: money(vat) })}</Text>}
      <WhoIsOwed title={t('landed.who_we_owe')} debts={preview.debts} />
    </>
  );
}
