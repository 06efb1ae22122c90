import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { detailOf } from '@/ui/errors';
import { FormSection } from '@/ui/form';
import { fmtDate, joined, money, NONE, qty, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { isBadNumber, numberOf, oneMark } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { QtyLine } from '@/ui/qtyLine';
import { kit } from '@/ui/styles';
import { approveOrder, rejectOrder } from '@/workspaces/sales/orders';
import { fetchApprovalQueue, type QueuedLine, type QueuedOrder } from '../approvals';
import { type Acts, DecisionForm, Loaded, useDecision } from './decision';
import { isRaised, linesToSend, orderedQuantities, orderTotal, type Quantities } from './rules';

/** An order of a trade customer or an agent that waits for its approval. */
export function OrderDecision({ id }: { id: string }) {
  const { t } = useTranslation();
  const load = async () => ({ order: (await fetchApprovalQueue()).find((one) => one.id === id) });
  return (
    <Loaded
      load={load}
      terms={({ order }) => order?.lines.map(({ product_id, qty, unit_price }) => [product_id, qty, unit_price])}
      textKeys={(code) => (CODES.includes(code) ? [`so.aq.err_${code}`] : [])}
    >
      {({ order }, acts) => {
        if (order) return <Decision order={order} acts={acts} />;
        const { refusal } = acts;
        // "Look at it again" is for what is still there.
        const told = refusal === t('mobile.common.changed') ? null : refusal;
        return <PageState error={told ?? t('so.aq.err_invalid_state')} />;
      }}
    </Loaded>
  );
}

type Shortage = { product_id: string; available?: string | number | null };
const CODES = ['insufficient_stock', 'empty_order', 'qty_increase'];

function Decision({ order, acts }: { order: QueuedOrder; acts: Acts }) {
  const { t } = useTranslation();
  const decision = useDecision(acts, order.doc_no || t('mobile.mgr.ap_order'));
  const [changed, setChanged] = useState<Quantities>({});
  const [shortages, setShortages] = useState<readonly Shortage[]>([]);
  const { id, lines } = order;
  const typed = { ...orderedQuantities(lines), ...changed };

  const fault = () => {
    if (isBadNumber(...Object.values(typed))) return t('mobile.crm2.bad_number');
    return lines.some((line) => isRaised(line, typed)) ? t('so.aq.err_qty_increase') : null;
  };
  const approve = () =>
    approveOrder(id, linesToSend(lines, typed)).catch((e) => {
      const { code, shortages: named } = detailOf(e);
      if (code === 'insufficient_stock' && Array.isArray(named)) setShortages(named as Shortage[]);
      throw e;
    });
  const row = (line: QueuedLine, i: number) => {
    const named = shortages.find((one) => one.product_id === line.product_id);
    const missing = named ? numberOf(typed[line.line_id]) - numberOf(named.available) : numberOf(line.short);
    const short = named !== undefined || missing > 0;
    const dearer = numberOf(line.current_price) !== numberOf(line.unit_price);
    return (
      <QtyLine
        key={line.line_id}
        first={i === 0}
        name={line.product_name || NONE}
        sub={joined(
          money(line.unit_price),
          dearer && line.current_price !== null && t('mobile.mgr.ap_price_now', { price: money(line.current_price) }),
        )}
        value={typed[line.line_id]}
        onChange={(text) => setChanged((all) => ({ ...all, [line.line_id]: oneMark(text) }))}
        limit={t('mobile.field.max', { n: serverQty(line.qty) })}
        wrong={short || isRaised(line, typed) || isBadNumber(typed[line.line_id])}
      >
        <Text style={short ? kit.error : kit.muted}>
          {joined(
            t('mobile.mgr.ap_available', { n: serverQty(named ? named.available : line.available) }),
            missing > 0 && t('mobile.mgr.ap_short', { n: qty(missing) }),
          )}
        </Text>
      </QtyLine>
    );
  };
  return (
    <DecisionForm
      decision={decision}
      approveLabel={joined(t('custreq.approve'), money(orderTotal(lines, typed)))}
      fault={fault}
      approve={approve}
      reject={(reason) => rejectOrder(id, reason)}
    >
      <FormSection icon="account-outline" title={order.customer_name || NONE}>
        <View>
          <Pair none="hide" label={t('mgrdash.warehouse')} value={order.location_name} />
          <Pair none="hide" label={t('mgrdash.date')} value={fmtDate(order.entry_date || order.created_at)} />
          <Pair none="hide" label={t('custreq.f.address')} value={order.delivery_address} />
          <Pair none="hide" label={t('custreq.note')} value={order.notes} />
        </View>
      </FormSection>
      {order.stock_ok !== true && <Notice tone="orange" icon="alert-outline" text={t('mobile.mgr.ap_stock_short')} />}
      <FormSection icon="cart-outline" title={t('mobile.mgr.ap_lines')} subtitle={t('mobile.mgr.ap_lines_hint')}>
        {lines.map(row)}
      </FormSection>
    </DecisionForm>
  );
}
