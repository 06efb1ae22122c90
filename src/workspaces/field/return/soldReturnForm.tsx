import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { UnsureError } from '@/core/sendOnce';
import { OneChip } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { errorText, ownText } from '@/ui/errors';
import { Field } from '@/ui/form';
import { fmtDate, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { QtyField } from '@/ui/numberField';
import { isBadQty, numberOf, roundQty, sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useRecord } from '@/ui/useRecord';
import { fetchReturnableSale, returnSoldGoods } from '../returns';
import { stillToReturn } from './basket';

type Entry = { qty: string; damaged: boolean };
const NONE: Entry = { qty: '', damaged: false };
const loadError = (e: unknown) => errorText(e, { none: 'mobile.field.ret_load_error' });
const refusal = (e: unknown) =>
  errorText(e, { keys: (code) => [`returns.err.${code}`, `mobile.sales2.cr.err.${code}`], none: ownText });

/** Goods of one sale come back; their value lowers what the customer owes. */
export function SoldReturnForm({ customer, sale: id }: { customer: string; sale: string }) {
  const { t } = useTranslation();
  const close = useClose('/field');
  const [entries, setEntries] = useState<Record<string, Entry>>({});
  const record = useRecord(() => fetchReturnableSale(customer, id), {
    focus: false,
    stays: true,
    errorText: (e, action) => (action ? refusal(e) : loadError(e)),
    terms: ({ lines }) => lines.map((line) => entries[line.sale_line_id]?.qty && [line.sale_line_id, line.unit_net]),
  });
  const { data: sale, refuse } = record;
  useAskBack(() => Object.values(entries).some(({ qty }) => qty !== ''));
  const [reason, setReason] = useState('');
  const unsure = useRef<typeof entries | null>(null); // sent, and nobody knows yet whether it is booked
  if (!sale) return <PageState error={record.error} onRetry={() => record.reload()} />;

  const enter = (line: string, change: Partial<Entry>) =>
    setEntries((now) => ({ ...now, [line]: { ...(now[line] ?? NONE), ...change } }));
  const entered = sale.lines
    .map((line) => ({ line, ...(entries[line.sale_line_id] ?? NONE) }))
    .filter(({ qty }) => roundQty(numberOf(qty)) > 0);
  const total = sumMoney(entered.map(({ line, qty }) => numberOf(qty) * numberOf(line.unit_net)));
  const unreadable = Object.values(entries).some(({ qty }) => isBadQty(qty));
  const left = (line: (typeof sale.lines)[number]) => numberOf(line.returnable_qty);

  const confirm = async () => {
    if (unreadable) return refuse(t('mobile.crm2.bad_number'));
    const over = entered.find(({ line, qty }) => numberOf(qty) > left(line));
    if (over) {
      return tell(t('mobile.field.too_much', { name: over.line.product_name ?? '', n: left(over.line) }), '');
    }
    if (entered.length === 0) return tell(t('mobile.field.nothing_entered'), '');
    const giveBack = async () => {
      const before = unsure.current;
      unsure.current = null;
      const lines = entered.map(({ line, qty, damaged }) => ({
        sale_line_id: line.sale_line_id,
        qty: String(roundQty(numberOf(qty))),
        condition: damaged ? ('damaged' as const) : ('sellable' as const),
      }));
      try {
        return await returnSoldGoods({ customer, sale: id, lines, reason: reason.trim() || null });
      } catch (e) {
        // While nobody knows what became of it, the next press has to be the same one.
        const earlier = e instanceof UnsureError && e.reason === 'earlier';
        if (e instanceof UnsureError && !earlier) unsure.current = before ?? entries;
        if (earlier) {
          setEntries((now) =>
            before ? Object.fromEntries(stillToReturn(Object.entries(now), new Map(Object.entries(before)))) : {},
          );
        }
        throw e;
      }
    };
    await record.act('return', giveBack, (answer) => {
      // Found after a lost answer, it doesn't say how much: of a sale by instalments that is not the value of the goods.
      const isKnown = 'refund_amount' in answer;
      tell(
        isKnown ? t('mobile.field.ret_done', { total: money(answer.refund_amount) }) : t('mobile.field.ret_found'),
        '',
      );
      close();
    });
  };

  const head = (
    <View>
      <Text style={kit.heading}>{`${sale.doc_no || '—'} · ${fmtDate(sale.date)}`}</Text>
      <Text style={kit.muted}>{t('mobile.field.ret_hint')}</Text>
    </View>
  );
  if (!sale.lines.some((line) => left(line) > 0)) {
    return (
      <PageScroll>
        {head}
        <Text style={kit.text}>{t('mobile.field.ret_none')}</Text>
      </PageScroll>
    );
  }
  return (
    <FormScreen
      saveLabel={`${t('mobile.field.ret_confirm')} · ${money(total)}`}
      onSave={confirm}
      record={record}
      disabled={total <= 0 && !unreadable}
    >
      {head}
      {sale.lines.map((line) => {
        const { qty, damaged } = entries[line.sale_line_id] ?? NONE;
        const open = left(line) > 0 || qty !== ''; // what was typed can be taken out again
        return (
          <Panel key={line.sale_line_id} dim={!open}>
            <Text style={kit.title}>{line.product_name || line.product_id}</Text>
            <Text style={kit.muted}>
              {[
                t('mobile.field.ret_sold', { n: numberOf(line.sold_qty) }),
                t('mobile.field.ret_returnable', { n: left(line) }),
                money(line.unit_net),
              ].join(' · ')}
            </Text>
            {open && (
              <View style={kit.row}>
                <View style={kit.fill}>
                  <QtyField
                    accessibilityLabel={`${line.product_name}: ${t('mobile.field.qty')}`}
                    placeholder={t('mobile.field.qty')}
                    value={qty}
                    onChange={(text) => enter(line.sale_line_id, { qty: text })}
                  />
                </View>
                <OneChip
                  look="pill"
                  label={t('mobile.field.ret_damaged')}
                  on={damaged}
                  onPress={() => enter(line.sale_line_id, { damaged: !damaged })}
                />
              </View>
            )}
          </Panel>
        );
      })}
      <Field placeholder={t('mobile.field.ret_reason')} value={reason} onChangeText={setReason} multiline />
    </FormScreen>
  );
}
