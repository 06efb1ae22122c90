import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isRefusal } from '@/core/api';
import { timeLimit } from '@/core/timeLimit';
import { money } from '@/ui/format';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { fetchInternalCredit, type InternalCredit, payInternalCredit } from './calls';
import { creditErr, creditLoadErr } from './kit';

const EMPTY = { amount: '', note: '' };
const LOOK = 10_000;

/** A payment of which the server has not said whether it is booked, and the payments that were there before it. */
type Lost = { amount: number; close: boolean; known: ReadonlySet<string> };

const isBooked = ({ payments }: InternalCredit, { amount, close, known }: Lost) =>
  payments.some((one) => !known.has(one.id) && (close ? one.kind === 'close' : Number(one.amount) === amount));

/**
 * A contract, and the money that is taken for it. A payment carries no id: after a lost answer the contract tells
 * whether it is booked, and before the contract has come no other one is taken.
 */
export function usePayment(id: string) {
  const { t } = useTranslation();
  const { data, error, refreshing, reload, setData } = useFresh(() => fetchInternalCredit(id), {
    errorText: creditLoadErr,
  });
  const [form, setForm] = useState(EMPTY);
  const [done, setDone] = useState<string | null>(null);
  const [lost, setLost] = useState<Lost | null>(null);
  const [unsure, setUnsure] = useState(false);
  const action = useAction((e) => (isRefusal(e) ? creditErr(e) : t('mobile.kredit4.int.unsure')));

  // Whatever brought the contract: it shows the payment now. What has been typed since is another one.
  if (lost && data && isBooked(data, lost)) {
    const same = lost.close || Number(form.amount) === lost.amount;
    const told = lost.close ? 'closed_ok' : same ? 'paid_ok' : 'earlier_ok';
    setLost(null);
    setUnsure(false);
    if (same) setForm(EMPTY);
    setDone(t(`mobile.kredit4.int.${told}`, { v: money(lost.amount) }));
    action.setError(null);
  }

  const finish = (credit: InternalCredit, close: boolean) => {
    setData(credit);
    setLost(null);
    setForm(EMPTY);
    setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.paid_ok'));
  };
  const find = async (sent: Lost) => {
    setLost(sent);
    setUnsure(true);
    const now = await timeLimit(LOOK, (signal) => fetchInternalCredit(id, signal));
    setUnsure(false);
    setData(now);
    return isBooked(now, sent);
  };

  const pay = (location_id: string | null, close = false) =>
    action.run(close ? 'close' : 'pay', async () => {
      setDone(null);
      if (lost && close) setForm({ ...form, amount: '' }); // it was the lost payment's
      if (lost && (await find(lost))) return;
      const { amount } = form;
      const note = form.note.trim() || null;
      try {
        finish(await payInternalCredit(id, { amount, location_id, note }, close), close);
      } catch (e) {
        const known = new Set(data?.payments.map((one) => one.id));
        if (isRefusal(e) || !(await find({ amount: Number(amount), close, known }))) throw e;
      }
    });
  const look = () =>
    action.run('look', async () => {
      if (lost && !(await find(lost))) throw new Error('not booked so far');
    });
  return {
    credit: data,
    error,
    refreshing,
    reload: (pull = false) => (unsure ? look() : reload(pull)),
    form,
    set: (change: Partial<typeof EMPTY>) => setForm({ ...form, ...change }),
    pay,
    busy: action.busy,
    refused: action.error,
    done,
    unsure,
  };
}
