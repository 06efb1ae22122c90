import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { type ApiError, isRefusal } from '@/core/api';
import { ToldError, UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field, FormSection, SearchBox, ToggleRow } from '@/ui/form';
import { joined, money, qty as qtyText, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { isBadNumber } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { ScanField } from '@/ui/scan';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { purErr } from '@/workspaces/purchasing/errors';
import { type Credit, CreditChips } from '@/workspaces/purchasing/return/creditChips';
import { OrderCard } from '@/workspaces/purchasing/return/orderCard';
import { type Picked, pickedOf, worthOf } from '@/workspaces/purchasing/return/pick';
import {
  cancelPurchaseReturn,
  confirmPurchaseReturn,
  createPurchaseReturn,
  searchReturnableLines,
} from '@/workspaces/purchasing/returns';
import { fetchSuppliers } from '@/workspaces/purchasing/suppliers';

const MODES = ['po_no', 'supplier', 'barcode'] as const;
type By = Parameters<typeof searchReturnableLines>[0];

export default function NewPurchaseReturnScreen() {
  const { po_no } = useParams<{ po_no?: string }>();
  return <NewReturn key={po_no} number={po_no ?? ''} />;
}

function NewReturn({ number }: { number: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/purchasing/returns');
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'po.write'));
  const suppliers = useFresh(fetchSuppliers, { focus: false }).data ?? [];
  const [mode, setMode] = useState<(typeof MODES)[number]>('po_no');
  const [orderNo, setOrderNo] = useState(number);
  const [supplier, setSupplier] = useState<string | null>(null);
  const [barcode, setBarcode] = useState('');
  const [by, setBy] = useState<By | null>(number ? { doc_no: number } : null);
  const [typed, setTyped] = useState<Record<string, string>>({});
  const found = useRecord(by && (() => searchReturnableLines(by)), {
    question: JSON.stringify(by),
    focus: false,
    stays: true,
    errorText: purErr,
    terms: (orders) => pickedOf(orders, typed).map(({ order, line }) => [order.is_paid, line.returnable_qty]),
  });
  const [date, setDate] = useState('');
  const [note, setNote] = useState('');
  const [agreed, setAgreed] = useState(false);
  const [chosen, setCredit] = useState<Credit>('advance');
  const search = (next: By) => {
    setTyped({});
    found.refuse(null);
    if (JSON.stringify(next) === JSON.stringify(by)) found.reload();
    else setBy(next);
  };
  const byBarcode = (code: string) => {
    setBarcode(code);
    if (code.trim()) search({ barcode: code.trim() });
  };
  const orders = found.data ?? [];
  const picked = pickedOf(orders, typed);
  useAskBack(() => picked.length > 0);
  const paid = picked.some(({ order }) => order.is_paid);
  const credit = paid ? chosen : 'advance'; // what is hidden is not meant
  const bad = isBadNumber(...Object.values(typed));

  // By line, what was made but perhaps not confirmed: tried again it goes on, corrected it gives way to another.
  const unsure = useRef(new Map<string, { id: string; doc_no: string | null; qty: number; content: string }>());
  const giveBack = async ({ order, line, qty }: Picked) => {
    const body = {
      po_id: order.po_id,
      po_line_id: line.line_id,
      return_date: date || businessToday(),
      qty,
      note: note.trim() || null,
      acknowledge_paid: order.is_paid && agreed,
    };
    const content = JSON.stringify([qty, date, note.trim()]);
    const open = unsure.current.get(line.line_id);
    const wentBack = (much: number, as?: Credit) => {
      const qty = `${qtyText(much)} ${uom(line.unit)}`.trim();
      return new ToldError(joined(t('mobile.pur2.ret.first_booked', { qty }), as && t(`mobile.pur2.ret.credit_${as}`)));
    };
    try {
      if (open && open.content !== content) await cancelPurchaseReturn(open.id);
      const { id, doc_no } = open?.content === content ? open : await createPurchaseReturn(body, line.product_name);
      unsure.current.set(line.line_id, { id, doc_no, qty, content });
      await confirmPurchaseReturn(id, credit).catch((e) => {
        const refused = isRefusal(e);
        if (!refused && !(e instanceof UnsureError && e.isBooked)) throw e;
        unsure.current.delete(line.line_id);
        if (!refused) throw wentBack(qty, (e.sent as { credit_action: Credit }).credit_action); // sent with another one first
        const isDraft = e.code !== 'already_confirmed'; // or a colleague was quicker
        const left = isDraft && t('mobile.pur2.ret.draft_left', { no: doc_no ?? '' });
        throw new ToldError(joined(purErr(e, 'return'), left));
      });
    } catch (e) {
      if (isRefusal(e)) unsure.current.delete(line.line_id);
      throw open && (e as ApiError).code === 'cannot_cancel_confirmed' ? wentBack(open.qty) : e;
    }
    unsure.current.delete(line.line_id);
  };
  const save = () => {
    if (paid && !agreed) return found.refuse(t('mobile.pur2.ret.ack_required'));
    const giveAllBack = async () => {
      const failed: string[] = [];
      const open: typeof typed = {}; // what may have gone back or not, or was never asked for, is tried again
      for (const one of picked) {
        const { line_id, product_name } = one.line;
        await giveBack(one).catch((e) => {
          failed.push(`${product_name || '—'}: ${purErr(e, 'return')}`);
          const isSettled = isRefusal(e) || (e instanceof ToldError && !(e instanceof UnsureError));
          if (!isSettled) open[line_id] = typed[line_id];
        });
      }
      if (failed.length === 0) return;
      setTyped(open);
      const why = Object.keys(open).length > 0 ? new UnsureError('unknown') : new ToldError();
      throw Object.assign(why, { message: failed.join('\n') });
    };
    return found.act('save', giveAllBack, close);
  };
  const label =
    picked.length > 0
      ? t('mobile.pur2.ret.submit_n', { count: picked.length, amount: money(worthOf(picked)) })
      : t(orders.length > 0 ? 'mobile.pur2.ret.pick_hint' : 'mobile.pur2.ret.find_first');
  return (
    <FormScreen
      saveLabel={label}
      onSave={save}
      record={{ ...found, missing: false }}
      disabled={!writes || picked.length === 0 || bad}
      error={found.refusal ?? found.error}
    >
      <ChoiceChips
        options={MODES}
        selected={mode}
        onSelect={(next) => {
          setMode(next);
          setBy(null);
          setTyped({});
        }}
        labelOf={(one) => t(`mobile.pur2.ret.mode_${one}`)}
      />
      {mode === 'po_no' && (
        <SearchBox
          placeholder={t('mobile.pur2.ret.po_no_ph')}
          value={orderNo}
          onChangeText={setOrderNo}
          returnKeyType="search"
          onSubmitEditing={() => orderNo.trim() && search({ doc_no: orderNo.trim() })}
        />
      )}
      {mode === 'supplier' && (
        <SelectField
          title={t('mobile.purchasing.select_supplier')}
          placeholder={t('mobile.purchasing.choose_supplier')}
          options={suppliers.map(({ id, name }) => ({ id, label: name }))}
          selectedId={supplier ?? undefined}
          onSelect={(id) => {
            setSupplier(id);
            if (id) search({ supplier_id: id });
          }}
        />
      )}
      {mode === 'barcode' && (
        <>
          <SearchBox
            placeholder={t('mobile.pur2.ret.barcode_ph')}
            value={barcode}
            onChangeText={setBarcode}
            returnKeyType="search"
            onSubmitEditing={() => byBarcode(barcode)}
          />
          <ScanField label={t('mobile.pur2.ret.scan')} onScan={byBarcode} paused={found.busy !== null} />
        </>
      )}
      {found.missing && !found.error && by && <Text style={kit.muted}>…</Text>}
      {by && found.data?.length === 0 && <Text style={kit.muted}>{t('mobile.pur2.ret.no_results')}</Text>}
      {orders.length > 0 && picked.length === 0 && (
        <Notice tone="blue" icon="gesture-tap" text={t('mobile.pur2.ret.pick_tip')} />
      )}
      {orders.map((order) => (
        <OrderCard
          key={order.po_id}
          order={order}
          typed={typed}
          onType={(line, text) => setTyped((now) => ({ ...now, [line]: text }))}
        />
      ))}
      {orders.length > 0 && (
        <FormSection title={t('mobile.pur2.ret.details')}>
          <DocDateField doc="purchase_return" label={t('mobile.pur2.ret.date')} value={date} onChange={setDate} />
          <Field label={t('mobile.pur2.notes')} value={note} onChangeText={setNote} />
          {paid && (
            <>
              <ToggleRow
                title={t('mobile.pur2.ret.ack')}
                subtitle={t('mobile.pur2.ret.ack_sub')}
                value={agreed}
                onChange={setAgreed}
              />
              <CreditChips value={chosen} onChange={setCredit} />
            </>
          )}
        </FormSection>
      )}
    </FormScreen>
  );
}
