import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type LayoutChangeEvent, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { ApiError } from '@/core/api';
import { UnsureError } from '@/core/sendOnce';
import { useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { inAzOrder } from '@/ui/azOrder';
import { Button } from '@/ui/button';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { detailOf, errorText } from '@/ui/errors';
import { ChoiceChips, Field, FormSection, GoodsSearchBox } from '@/ui/form';
import { decimal, fmtDate, joined, money, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { matches } from '@/ui/search';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useRecord } from '@/ui/useRecord';
import { CustomerSearchSheet } from '@/workspaces/customers/customerSearchSheet';
import { ManagerApprovalSheet, PasscodeSheet } from '@/workspaces/pos/approvalSheets';
import { returnRight } from '@/workspaces/pos/returnRight';
import { usePosSettings } from '@/workspaces/pos/settings';
import { REFUND_METHODS } from '@/workspaces/pos/till';
import { lookupReturnable, postReturnBatch, type ReturnBatchRow } from '../returns';
import { type Basket, type BasketEntry, basketRows, productsOf, stillToReturn } from './basket';
import { BasketBlock } from './basketBlock';
import { buildGroups, docOf, type GiftLine, isFinanced, type ReturnMethod, splitBySale } from './rules';

const MOST = 40;
const METHODS: ReturnMethod[] = ['auto', ...REFUND_METHODS];
const PART = 0.0049;

/** Found after a lost answer, some don't tell how much was paid back. */
type DoneRow = Omit<ReturnBatchRow, 'refund_amount'> & { refund_amount: Amount | null };
type GiftQuestion = { saleId: string; doc: string; gifts: GiftLine[] };
type Form = {
  basket: Basket;
  reason: string;
  gifts: Record<string, GiftLine[]>;
  question: GiftQuestion | null;
  keepGifts: boolean;
  giftNote: string;
};
const EMPTY: Form = { basket: new Map(), reason: '', gifts: {}, question: null, keepGifts: false, giftNote: '' };

const loadError = (e: unknown) =>
  errorText(e, { status: { 404: 'retl.not_on_server' }, none: 'mobile.mgmt.load_failed' });
const methodText = (method: string) => codeText('returns.method_', method);
const nameOf = (method: ReturnMethod) => (method === 'auto' ? textOf('retl.auto') : methodText(method));

/** Why a return was refused, with the sale that it is about. */
function refusal(e: unknown): string {
  const { sale_doc_no: doc, source_date } = detailOf(e);
  const text = errorText(e, {
    keys: (code) => [
      `returns.err.${code}`,
      { whole_units_only: 'retl.whole_only', gift_note_required: 'mobile.pos2.returns.gift_note_required' }[code] ?? '',
      code === 'doc_date_before_source' ? 'retl.err_date_before_sale' : '',
      `mobile.sales2.cr.err.${code}`,
    ],
    values: () => ({ date: fmtDate(String(source_date ?? '')) }),
    none: 'mobile.pos2.offline_error',
  });
  return e instanceof ApiError && doc ? `${doc}: ${text}` : text;
}

type Props = { customerId?: string; customerName?: string };

/** Takes goods back by product, whichever sales they came from. */
export function ReturnByItem({ customerId, customerName }: Props) {
  const { t } = useTranslation();
  const right = returnRight(
    useAuthStore((s) => s.claims),
    usePosSettings(),
  );
  const [customer, setCustomer] = useState(customerId ? { id: customerId, name: customerName ?? '' } : null);
  const [picking, setPicking] = useState(false);
  const [filter, setFilter] = useState('');
  const [form, setForm] = useState(EMPTY);
  const set = (change: Partial<Form>) => setForm((now) => ({ ...now, ...change }));
  const [method, setMethod] = useState<ReturnMethod>('auto');
  const [day, setDay] = useState('');
  const [passcode, setPasscode] = useState<string | null>(null);
  const [sheet, setSheet] = useState<'passcode' | 'approval' | null>(null);
  const [done, setDone] = useState<DoneRow[] | null>(null);
  const [showAt, setShowAt] = useState<number | null>(null);
  const unsure = useRef<Basket | null>(null); // sent, and nobody knows yet whether it is booked
  const lookup = useRecord(customer && (() => lookupReturnable(customer.id)), {
    question: customer?.id,
    focus: false,
    stays: true,
    errorText: (e, action) => (action ? refusal(e) : loadError(e)),
    terms: (lines) =>
      basketRows(productsOf(lines), form.basket)
        .flatMap((row) => row.allocs)
        .map(({ line, qty }) => [line.sale_line_id, qty, line.unit_refund, line.open_debt]),
  });
  const { busy } = lookup;
  useAskBack(() => form.basket.size > 0);

  const products = inAzOrder(productsOf(lookup.data ?? []), ({ name }) => name);
  const goods = products.filter(({ name, barcode }) => matches(filter, name, barcode)).slice(0, MOST);
  const rows = basketRows(products, form.basket);
  const allocs = rows.flatMap((row) => row.allocs);
  const split = [...splitBySale(allocs, method).values()];
  const total = split.some(({ line }) => isFinanced(line)) ? null : sumMoney(split.map((sale) => sale.total));
  const needsPasscode = right === 'passcode' && passcode === null;
  const unfit = allocs.length === 0 || rows.some((row) => row.short > 0 || row.broken || row.unreadable);
  const stopped = !customer || unfit || right === 'none' || form.question !== null;

  const enter = (key: string, change: Partial<BasketEntry>) =>
    setForm((now) => {
      const basket = new Map(now.basket);
      basket.set(key, { qty: '', start: null, ...basket.get(key), ...change });
      return { ...now, basket };
    });
  const remove = (key: string) =>
    setForm((now) => ({ ...now, basket: new Map([...now.basket].filter(([one]) => one !== key)) }));

  const send = (more: Partial<Form> = {}, code = passcode, approval?: string) => {
    if (!customer) return;
    const { gifts, keepGifts, giftNote, reason } = { ...form, ...more };
    const input = {
      customer_id: customer.id,
      refund_method: method === 'auto' ? 'cash' : method,
      reason: reason.trim() || null,
      doc_date: day || businessToday(),
      gift_decision: keepGifts ? ('keep' as const) : ('ask' as const),
      gift_note: (keepGifts && giftNote.trim()) || null,
      groups: buildGroups(allocs, method, gifts),
    };
    /** Null where the server asks something first. */
    const giveBack = async () => {
      setShowAt(null);
      const before = unsure.current;
      unsure.current = null;
      try {
        return await postReturnBatch(input, { passcode: right === 'free' ? null : code, approval });
      } catch (e) {
        const { code: reason, sale_id, sale_doc_no, gifts: named } = detailOf(e);
        if (reason === 'needs_manager_approval') {
          setSheet('approval');
          return null;
        }
        if (reason === 'gift_condition_broken' && sale_id) {
          const [saleId, doc] = [String(sale_id), String(sale_doc_no ?? '')];
          set({ question: { saleId, doc, gifts: (named as GiftLine[]) ?? [] } });
          return null;
        }
        if (e instanceof ApiError && e.status === 403) setPasscode(null); // it may have been changed: it is asked for again
        // While nobody knows what became of it, the next press has to be the same one.
        const earlier = e instanceof UnsureError && e.reason === 'earlier';
        if (e instanceof UnsureError && !earlier) unsure.current = before ?? form.basket;
        if (earlier) {
          setForm(({ basket, reason }) => ({
            ...EMPTY,
            reason,
            basket: before ? stillToReturn(basket, before) : EMPTY.basket,
          }));
        }
        throw e;
      }
    };
    return lookup.act('return', giveBack, (made) => {
      if (!made) return;
      // Found after a lost answer it has no documents to show: the figures worked out here are what was sent.
      const isMade = (row: object): row is ReturnBatchRow => 'refund_amount' in row;
      const shown = made.filter(isMade);
      setDone(
        shown.length > 0
          ? shown
          : split.map((sale) => ({
              id: sale.line.sale_id,
              doc_no: null,
              refund_amount: isFinanced(sale.line) ? null : roundMoney(sale.total),
              debt_part: roundMoney(sale.debt),
              refund_method: sale.how,
            })),
      );
      setForm(EMPTY);
    });
  };
  const answerGift = (keep: boolean) => {
    const { question, gifts, giftNote } = form;
    if (!question) return;
    if (keep && !giftNote.trim()) {
      set({ keepGifts: true });
      return lookup.refuse(t('mobile.pos2.returns.gift_note_required'));
    }
    const more = keep
      ? { keepGifts: true, question: null }
      : { keepGifts: false, question: null, gifts: { ...gifts, [question.saleId]: question.gifts } };
    set(more);
    return send(more);
  };

  /** What the server has answered with may lie off the screen: it is scrolled to once. */
  const show = (e: LayoutChangeEvent) => {
    const { y } = e.nativeEvent.layout;
    setShowAt((shown) => shown ?? Math.max(0, y - 12));
  };

  return (
    <>
      <FormScreen
        saveLabel={
          needsPasscode ? t('mobile.pos2.passcode.verify') : joined(t('retl.submit'), total !== null && money(total))
        }
        onSave={() => (needsPasscode ? setSheet('passcode') : send())}
        record={{ ...lookup, missing: false }}
        disabled={stopped}
        showAt={showAt}
      >
        {done && done.length > 0 && (
          <View onLayout={show}>
            <DoneCard rows={done} onClose={() => setDone(null)} />
          </View>
        )}
        <FormSection icon="account-outline" title={t('retl.customer')}>
          {customer ? (
            <Text style={kit.title}>{customer.name || '—'}</Text>
          ) : (
            <Text style={kit.muted}>{t('retl.explain')}</Text>
          )}
          {!customerId && (
            <Button
              look="soft"
              icon="magnify"
              label={t(customer ? 'retl.change_customer' : 'retl.customer_ph')}
              onPress={() => setPicking(true)}
            />
          )}
        </FormSection>
        {right === 'none' && <Notice tone="orange" text={t('mobile.pos2.returns.not_allowed')} />}

        {customer && (
          <FormSection icon="package-variant" title={t('retl.items')}>
            {!lookup.data ? (
              <PageState inline error={lookup.error} onRetry={async () => lookup.reload()} />
            ) : products.length === 0 ? (
              <Text style={kit.muted}>{t('retl.nothing')}</Text>
            ) : (
              <View>
                {products.length > 6 && (
                  <GoodsSearchBox placeholder={t('retl.item_ph')} value={filter} onChangeText={setFilter} />
                )}
                {goods.map((product, i) => {
                  const added = form.basket.has(product.key);
                  const unit = product.unit ? uom(product.unit) : '';
                  return (
                    <InnerRow
                      key={product.key}
                      first={i === 0}
                      title={product.name}
                      sub={[
                        t('retl.left', { qty: decimal(product.left), unit }).trim(),
                        t('retl.in_sales', { count: product.sales }),
                        product.barcode,
                      ]
                        .filter(Boolean)
                        .join(' · ')}
                      right={<Text style={added ? kit.muted : kit.link}>{t(added ? 'retl.added' : 'retl.add')}</Text>}
                      onPress={
                        added
                          ? undefined
                          : () => {
                              setDone(null);
                              enter(product.key, {});
                            }
                      }
                    />
                  );
                })}
              </View>
            )}
          </FormSection>
        )}

        {customer && products.length > 0 && (
          <FormSection icon="basket-outline" title={t('retl.basket')}>
            {rows.length === 0 && <Text style={kit.muted}>{t('retl.basket_empty_m')}</Text>}
            {rows.map((row) => (
              <BasketBlock
                key={row.product.key}
                row={row}
                onChange={(change) => enter(row.product.key, change)}
                onRemove={() => remove(row.product.key)}
              />
            ))}
          </FormSection>
        )}

        {form.question && (
          <View onLayout={show}>
            <Notice tone="orange" icon="gift-outline">
              <Text style={kit.strong}>
                {[form.question.doc, t('mobile.pos2.returns.gift_title')].filter(Boolean).join(': ')}
              </Text>
              <Text style={kit.text}>{t('mobile.pos2.returns.gift_text')}</Text>
              <Button
                look="soft"
                label={t('mobile.pos2.returns.gift_take_back')}
                disabled={busy !== null || unfit}
                onPress={() => answerGift(false)}
              />
              <Field
                multiline
                placeholder={t('mobile.pos2.returns.gift_note_placeholder')}
                value={form.giftNote}
                onChangeText={(giftNote) => set({ giftNote })}
              />
              <Button
                look="line"
                label={t('mobile.pos2.returns.gift_keep')}
                disabled={busy !== null || unfit}
                onPress={() => answerGift(true)}
              />
            </Notice>
          </View>
        )}

        {allocs.length > 0 && (
          <FormSection icon="cash-refund" title={t('mobile.pos2.returns.refund_method')}>
            <DocDateField doc="sale_return" value={day} onChange={setDay} />
            <ChoiceChips options={METHODS} selected={method} onSelect={setMethod} labelOf={nameOf} />
            {method === 'auto' && <Text style={kit.muted}>{t('retl.method_auto')}</Text>}
            {split.map((sale) => (
              <Pair
                key={sale.line.sale_id}
                label={docOf(sale.line)}
                value={isFinanced(sale.line) ? nameOf(method) : sharesText(sale.debt, sale.money, sale.how)}
              />
            ))}
            <Field
              label={t('mobile.pos2.returns.reason')}
              placeholder={t('mobile.pos2.returns.reason_placeholder')}
              multiline
              value={form.reason}
              onChangeText={(reason) => set({ reason })}
            />
            <Text style={kit.muted}>{t('retl.one_doc', { count: split.length })}</Text>
            {total !== null && <Pair label={t('mobile.pos2.returns.refund_total')} value={money(total)} bold="both" />}
          </FormSection>
        )}
      </FormScreen>
      <CustomerSearchSheet
        visible={picking}
        onClose={() => setPicking(false)}
        onPick={({ id, name, phone }) => {
          setPicking(false);
          setCustomer({ id, name: name || phone || '' });
          setFilter('');
          setDone(null);
          setForm(EMPTY);
          unsure.current = null; // that was for the customer before
        }}
      />
      <PasscodeSheet
        visible={sheet === 'passcode'}
        onClose={() => setSheet(null)}
        onVerified={(code) => {
          setPasscode(code);
          setSheet(null);
          send({}, code);
        }}
      />
      <ManagerApprovalSheet
        visible={sheet === 'approval' && busy === null}
        perm="pos.refund"
        reason={t('mobile.pos2.approval.reason_return')}
        onClose={() => setSheet(null)}
        onApproved={(token) => {
          setSheet(null);
          send({}, passcode, token);
        }}
      />
    </>
  );
}

/** How a sum goes back: off the debt, in money, or both. A sum in one piece stands beside it, unless `bare`. */
function sharesText(debt: number, cash: number, how: string, bare = false): string {
  if (debt > PART && cash > PART) return textOf('retl.split', { debt: money(debt), cash: money(cash) });
  const [method, sum] = debt > PART ? ['credit', debt] : [how, cash];
  return bare ? methodText(method) : `${methodText(method)} ${money(sum)}`;
}

function DoneCard({ rows, onClose }: { rows: readonly DoneRow[]; onClose: () => void }) {
  const { t } = useTranslation();
  const known = rows.filter(({ refund_amount }) => refund_amount !== null);
  const docs = [...new Set(rows.map(({ doc_no }) => doc_no).filter(Boolean))].join(', ');
  return (
    <Notice tone="green" icon="check-circle-outline" onClose={onClose}>
      <Text style={kit.strong}>{t('retl.done_doc', { doc: docs, count: rows.length })}</Text>
      {known.map((row) => {
        const debt = numberOf(row.debt_part);
        return (
          <Text key={row.id} style={kit.text}>
            {joined(
              money(row.refund_amount),
              sharesText(debt, numberOf(row.refund_amount) - debt, row.refund_method, true),
            )}
          </Text>
        );
      })}
      {known.length > 1 && known.length === rows.length && (
        <Text style={kit.amount}>{money(sumMoney(rows.map((row) => row.refund_amount)))}</Text>
      )}
    </Notice>
  );
}
