import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { within } from '@/core/timeLimit';
import { randomUUID } from '@/platform/device';
import { businessToday, today } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { leadsToEarlier } from '@/ui/earlier';
import { errorText } from '@/ui/errors';
import { joined, money, uom } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { useBackStep } from '@/ui/useStay';
import { CustomerGate } from '@/workspaces/field/gates';
import { inOtherUnit } from '@/workspaces/field/order/rules';
import type { OrderEdit } from '@/workspaces/field/orderEdit';
import { createPreOrder, type FieldOrderBody } from '@/workspaces/field/orders';
import { GoodsStep } from '@/workspaces/field/preorder/goodsStep';
import { ReviewStep } from '@/workspaces/field/preorder/reviewStep';
import {
  deliveryDay,
  hasBadText,
  linesOf,
  overDiscounted,
  sentLines,
  totalOf,
} from '@/workspaces/field/preorder/rules';
import { saveOrderEdit } from '@/workspaces/field/preorder/sendOrder';
import { type PreOrderParams, usePreOrder } from '@/workspaces/field/preorder/usePreOrder';
import { missingPrices } from '@/workspaces/field/pricesToSend';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';

const POSITION = 1500; // ms that an order waits for it
const REFUSED: Record<string, string> = {
  already_approved: 'mobile.field.order_already_approved',
  changed_meanwhile: 'mobile.field.order_changed_meanwhile',
};
const sendError = (e: unknown) =>
  errorText(e, { keys: (code) => [REFUSED[code] ?? ''], none: (failure) => (failure as Error).message });

export default function FieldOrderRoute() {
  return (
    <CustomerGate>
      <FieldOrder />
    </CustomerGate>
  );
}

/** An order that the warehouse prepares and the agent brings later; a new one, or the change of one. */
function FieldOrder() {
  const { t } = useTranslation();
  const params = useParams<PreOrderParams>();
  const { from, edit } = params;
  const router = useRouter();
  const close = useClose('/field/orders');
  const order = usePreOrder(params);
  const [step, setStep] = useState<1 | 2>(1);
  const [tab, setTab] = useState<'all' | 'order' | null>(null);
  const { busy, refusal: error, refuse, act } = useRecord(null, { errorText: sendError });
  const reference = useRef({ content: '', id: '' });
  const { draft, lines, customer, start, mayOverride } = order;
  const chosen = lines.map(({ product }) => product.id);
  useHeader({
    title: edit ? t('mobile.field.order_edit_title', { doc: start?.order.doc_no ?? '' }) : t('mobile.field.order_new'),
  });

  useAskBack(() => step === 1 && order.typed);
  // "Back" leads from the second step to the first.
  useBackStep(() => {
    if (step === 1) return false;
    if (!busy) setStep(1); // what is on its way is not changed any more
    return true;
  });

  const faultOf = () => {
    if (hasBadText(draft, mayOverride)) return t('mobile.crm2.bad_number');
    if (order.short) return t('mobile.field.order_over_stock', { name: order.short.product.name_az });
    const over = overDiscounted(lines);
    return over ? t('mobile.field.order_over_discounted', { name: over.product.name_az }) : null;
  };
  const goOn = () => {
    const fault = faultOf();
    refuse(fault);
    if (!fault) setStep(2);
  };

  /** Whether the goods cost what is shown: where prices come only now and change the total, that is seen first. */
  const arePriced = async (ids: string[]) => {
    const missing = await missingPrices(customer, ids, order.prices);
    if (Object.keys(missing).length === 0) return true;
    order.addPrices(missing);
    const total = totalOf(linesOf(draft, { prices: { ...order.prices, ...missing }, mayOverride }));
    if (total === order.total) return true;
    refuse(t('mobile.field.order_prices_new', { total: amountsOf({ currency_code: draft.currency })(total) }));
    return false;
  };

  const create = async (form: object, location_id: string, save_as_draft: boolean) => {
    if (!(await arePriced(chosen))) return;
    const position = order.position.current && (await within(POSITION, order.position.current));
    const body: FieldOrderBody = {
      customer_id: customer,
      location_id,
      payment_terms: draft.terms === 'cash' ? 'cash' : 'credit',
      expeditor_type: 'pre_order',
      notes: draft.notes.trim() || null,
      delivery_date: deliveryDay(draft, today()),
      entry_date: draft.entryDate || businessToday(),
      save_as_draft,
      ...(from && { resubmit_of: from }),
      lines: sentLines(lines),
    };
    const open = (id: string) => router.navigate({ pathname: '/field/orders/[id]', params: { id } });
    const made = await pressedIn(form, () => createPreOrder(body, position)).catch(leadsToEarlier(open));
    const states = {
      draft: t('mobile.field.st_draft'),
      submitted: t('mobile.field.pre_sent'),
      confirmed: t('mobile.field.pre_confirmed'),
    };
    const state = states[made.status as keyof typeof states];
    tell(t('mobile.field.order_done', { doc: made.doc_no ?? '' }), joined(state, money(made.total)));
    close();
  };

  const save = async (location_id: string, { fetched, order: shown }: { fetched: SalesOrder; order: SalesOrder }) => {
    const added = chosen.filter((id) => !(id in draft.stored));
    if (!(await arePriced(added).catch(() => true))) return; // in a dead spot the change waits with the prices there are
    const change: OrderEdit = {
      location_id,
      payment_terms: draft.terms,
      notes: draft.notes.trim() || null,
      delivery_date: deliveryDay(draft, today(), shown.delivery_date),
      entry_date: draft.entryDate === shown.entry_date?.slice(0, 10) ? null : draft.entryDate || null,
      lines: [...sentLines(lines), ...draft.carried],
    };
    // The same change tried again is taken once; a corrected one is another.
    const content = JSON.stringify(change);
    if (reference.current.content !== content) reference.current = { content, id: randomUUID() };
    const saved = await saveOrderEdit(shown, change, reference.current.id);
    if (saved) {
      const state = saved.status === 'submitted' && t('mobile.field.pre_sent');
      tell(t('mobile.field.order_updated', { doc: saved.doc_no ?? '' }), joined(state, amountsOf(saved)(saved.total)));
    } else {
      const doc = fetched.doc_no ?? '';
      tell(t('mobile.field.order_saved_offline'), t('mobile.field.order_saved_offline_body', { doc }));
    }
    close();
  };

  const send = (asDraft: boolean) =>
    act(asDraft ? 'draft' : 'send', async () => {
      const form = pressedForm() ?? {}; // it stays the same one while prices and position are waited for
      const fault = faultOf();
      if (fault) return refuse(fault);
      const warehouse = draft.warehouse ?? (await order.askWarehouses().catch(() => null));
      if (!warehouse) return refuse(t('mobile.field.rr_pick_warehouse'));
      if (edit) return start && save(warehouse, start);
      return create(form, warehouse, asDraft);
    });

  const boxed = start && inOtherUnit(start.fetched); // a change that waits on this phone doesn't tell
  if (boxed) {
    const text = t('mobile.field.order_other_unit', { name: boxed.product_name ?? '', unit: uom(boxed.unit) });
    return (
      <PageScroll>
        <Notice tone="orange" icon="package-variant-closed" text={text} />
      </PageScroll>
    );
  }
  if (step === 1) return <GoodsStep order={order} tab={tab} onTab={setTab} error={error} onContinue={goOn} />;
  return (
    <ReviewStep order={order} edits={Boolean(edit)} busy={busy} error={error} onBack={() => setStep(1)} onSend={send} />
  );
}
