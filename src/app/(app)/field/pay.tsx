import { useTranslation } from 'react-i18next';
import { isBadNumber, numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { PayScreen } from '@/workspaces/field/payment/payScreen';
import { payMethod } from '@/workspaces/field/payment/rules';
import { fetchPayment } from '@/workspaces/field/payments';

type Params = Partial<Record<'customer' | 'order' | 'doc' | 'total' | 'amt' | 'method' | 'edit' | 'kind', string>>;

/** Takes a payment: from a customer, with the delivery of an order, or changes one that was taken. */
export default function Pay() {
  const { t } = useTranslation();
  const { customer, order, doc, total = '', amt = '', method, edit, kind } = useParams<Params>();
  const row = useFresh(edit ? () => fetchPayment(kind === 'request' ? 'request' : 'payment', edit) : null, {
    question: edit,
    focus: false,
  });
  if (edit) {
    if (!row.data) return <PageState error={row.error} onRetry={row.reload} />;
    return <PayScreen key={edit} customer={row.data.customer_id} edit={row.data} />;
  }
  if (order) {
    // The amount comes from the address of the screen, which a link can write too.
    const [paid, all] = [numberOf(amt), numberOf(total)];
    if (!customer || isBadNumber(amt, total) || paid < 0.005 || paid > all + 0.005)
      return <PageState error={t('mobile.field.invalid_amount')} />;
    return (
      <PayScreen
        key={order}
        customer={customer}
        delivery={{ order, doc, total: all, amount: amt, method: method === 'card' ? 'card' : 'cash' }}
      />
    );
  }
  const start = amt ? { choice: 'other' as const, typed: amt, method: payMethod(method) } : undefined;
  return <PayScreen customer={customer} start={start} />;
}
