import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UnsureError } from '@/core/sendOnce';
import { money } from '@/ui/format';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { fetchInternalCredit, type Instalment, payInternalCredit } from './calls';
import { creditErr } from './kit';

const EMPTY = { amount: '', note: '' };

/** A contract, and the money that is taken for it. */
export function usePayment(id: string) {
  const { t } = useTranslation();
  const [form, setForm] = useState(EMPTY);
  const [done, setDone] = useState<string | null>(null);
  const action = useAction((e, name) => creditErr(e, name, 'mobile.common.no_connection'));

  /** What is booked leaves the form, unless that holds another amount by now. */
  const booked = ({ amount, close }: Instalment) => {
    setForm((now) => (close || Number(now.amount) === Number(amount) ? EMPTY : now));
  };
  const { data, error, refreshing, reload, setData } = useFresh(
    async () => {
      const credit = await fetchInternalCredit(id);
      const earlier = await payInternalCredit.settle(id);
      if (!earlier) return credit;
      const { close, amount } = earlier.input;
      booked(earlier.input);
      action.setError(null);
      setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.earlier_ok', { v: money(amount) }));
      return earlier.record.credit;
    },
    { errorText: creditErr },
  );

  const pay = (location_id: string | null, close = false) =>
    action.run(close ? 'close' : 'pay', async () => {
      setDone(null);
      const sent = {
        credit: id,
        amount: close ? '0' : form.amount,
        location_id,
        note: form.note.trim() || null,
        close,
      };
      try {
        const made = await payInternalCredit(sent);
        setData('credit' in made ? made.credit : made);
        booked(sent);
        setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.paid_ok'));
      } catch (e) {
        if (e instanceof UnsureError && e.reason === 'earlier') {
          const { credit, amount } = e.found as { credit: NonNullable<typeof data>; amount: string };
          setData(credit);
          if (close) booked({ ...sent, amount, close: false }); // the amount in the form was the earlier one's
        }
        throw e;
      }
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
  };
}
