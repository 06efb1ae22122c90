import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { useRecord } from '@/ui/useRecord';
import { fetchInternalCredit, type Instalment, payInternalCredit } from './calls';
import { creditErr } from './errors';

const EMPTY = { amount: '', note: '' };

/** A contract, and the money that is taken for it. */
export function usePayment(id: string) {
  const { t } = useTranslation();
  const [form, setForm] = useState(EMPTY);
  const [done, setDone] = useState<string | null>(null);

  /** What is booked leaves the form, unless that holds another amount by now. */
  const booked = ({ amount, close }: Pick<Instalment, 'amount' | 'close'>) => {
    setForm((now) => (close || Number(now.amount) === Number(amount) ? EMPTY : now));
  };
  const record = useRecord(
    async () => {
      const credit = await fetchInternalCredit(id);
      const earlier = await payInternalCredit.settle(id);
      if (!earlier) return credit;
      const { close, amount } = earlier.input;
      booked(earlier.input);
      setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.earlier_ok', { v: money(amount) }));
      return fetchInternalCredit(id);
    },
    {
      errorText: (e, action) => creditErr(e, action, action && 'mobile.common.no_connection'),
      terms: ({ close_amount }) => close_amount, // what the customer has been told
    },
  );
  const { data, act } = record;

  const pay = (location_id: string | null, close = false) => {
    setDone(null);
    const sent = { credit: id, amount: close ? '0' : form.amount, location_id, note: form.note.trim() || null, close };
    return act(
      close ? 'close' : 'pay',
      () => payInternalCredit(sent),
      () => {
        booked(sent);
        setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.paid_ok'));
      },
    );
  };
  return {
    ...record,
    /** What was refused or unknown is out of date once something is told as booked. */
    refusal: done ? null : record.refusal,
    credit: data,
    form,
    set: (change: Partial<typeof EMPTY>) => setForm({ ...form, ...change }),
    pay,
    done,
  };
}
