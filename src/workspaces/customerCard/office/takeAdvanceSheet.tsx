import { useTranslation } from 'react-i18next';
import { UnsureError } from '@/core/sendOnce';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, Field } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { amountOf, isBadAmount } from '@/ui/numbers';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { ADVANCE_ACCOUNTS, ADVANCE_METHODS, type AdvanceInput, takeAdvance } from '@/workspaces/customers/accounts';
import { custErr } from '@/workspaces/customers/errors';
import { useOpenings } from './useOpenings';

type Props = {
  visible: boolean;
  customerId: string;
  customerName: string;
  onClose: () => void;
  onSaved: () => void;
  /** No answer came: the card beneath shows whether the money is booked. */
  onUnsure: () => void;
};
type Form = Pick<AdvanceInput, 'method' | 'account'> & Record<'amount' | 'note' | 'day', string>;
const START: Form = { amount: '', method: 'cash', account: 'cash', note: '', day: '' };

/** Takes money for which there is no invoice. */
export const TakeAdvanceSheet = (p: Props) => <Sheet key={useOpenings(p.visible)} {...p} />;

function Sheet({ visible, customerId, customerName, onClose, onSaved, onUnsure }: Props) {
  const { t } = useTranslation();
  const { form, set, busy, ...record } = useForm<never, Form>(null, () => START, START, {
    errorText: (e) => custErr(e, 'customers.err'),
  });
  const amount = amountOf(form.amount, isBadAmount);
  const save = () => {
    const { method, account, note, day } = form;
    const advance = {
      customer_id: customerId,
      amount,
      method,
      account,
      note: note.trim() || null,
      doc_date: day || businessToday(),
    };
    const send = () =>
      takeAdvance(advance).catch((e) => {
        if (e instanceof UnsureError) onUnsure();
        throw e;
      });
    return record.act('save', send, onSaved);
  };
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.cust3.adv.take_title')}
      sub={t('mobile.cust3.adv.take_hint', { name: customerName })}
      onClose={() => busy === null && onClose()} // a second sheet could book the same money again
      most="88%"
      foot={
        <>
          {record.refusal && <ErrorLine text={record.refusal} />}
          <Button
            label={t('mobile.cust3.adv.take_save')}
            size="l"
            disabled={!(amount > 0)}
            busy={busy !== null}
            onPress={save}
          />
        </>
      }
    >
      <Sending value={record.sending}>
        <DocDateField doc="customer_payment" value={form.day} onChange={(day) => set({ day })} />
        <MoneyField
          label={t('mobile.cust3.adv.amount')}
          required
          comma="first"
          placeholder="0.00"
          autoFocus
          value={form.amount}
          onChange={(text) => set({ amount: text })}
        />
        <ChoiceChips
          label={t('mobile.cust3.adv.method')}
          options={ADVANCE_METHODS}
          selected={form.method}
          onSelect={(method) => set({ method })}
          labelOf={(method) => t(`mobile.cust3.adv.m_${method}`)}
        />
        <ChoiceChips
          label={t('mobile.cust3.adv.account')}
          options={ADVANCE_ACCOUNTS}
          selected={form.account}
          onSelect={(account) => set({ account })}
          labelOf={(account) => t(`mobile.cust3.adv.a_${account}`)}
        />
        <Field label={t('mobile.cust3.adv.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </Sending>
    </BottomSheet>
  );
}
