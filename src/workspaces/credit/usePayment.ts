import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { fetchInternalCredit, type InternalCredit, payInternalCredit } from './calls';
import { maybeBooked } from './contract';
import { creditErr, creditLoadErr } from './kit';

const EMPTY = { amount: '', note: '' };

/** A contract, and the money that is taken for it. */
export function usePayment(id: string) {
  const { t } = useTranslation();
  const { data, error, refreshing, reload, setData } = useFresh(() => fetchInternalCredit(id), {
    question: id,
    errorText: creditLoadErr,
  });
  const [form, setForm] = useState(EMPTY);
  const [done, setDone] = useState<string | null>(null);
  // The contract as it was when an answer got lost: until a newer one shows whether the money is booked, none is taken.
  const [unsure, setUnsure] = useState<InternalCredit | null>(null);
  const action = useAction((e) => (maybeBooked(e) ? t('mobile.kredit4.int.unsure') : creditErr(e)));

  const pay = (location_id: string | null, close = false) =>
    action.run(close ? 'close' : 'pay', async () => {
      setDone(null);
      const note = form.note.trim() || null;
      try {
        setData(await payInternalCredit(id, { amount: form.amount, location_id, note }, close));
      } catch (e) {
        if (maybeBooked(e)) {
          setUnsure(data);
          reload();
        }
        throw e;
      }
      setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.paid_ok'));
      setForm(EMPTY);
    });
  return {
    credit: data,
    error,
    refreshing,
    reload,
    form,
    set: (change: Partial<typeof EMPTY>) => setForm({ ...form, ...change }),
    pay,
    busy: action.busy,
    refused: action.error,
    done,
    unsure: unsure !== null && unsure === data,
  };
}
