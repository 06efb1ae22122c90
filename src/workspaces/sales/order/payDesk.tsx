import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { timeLimit } from '@/core/timeLimit';
import { Note } from '@/ui/cards';
import { joined } from '@/ui/format';
import { SelectField } from '@/ui/picker';
import { fetchPayDesks, type OrderPayDesks } from '../orders';
import { tenderOf } from './actions';
import { isEnded } from './rules';
import { type OrderCard, useBeside } from './useOrderCard';

type Payment = ReturnType<typeof tenderOf>;

/** The desks that take a payment of this kind, and the one that it goes to unless another is chosen. */
export function desksFor({ desks, default_id }: OrderPayDesks, payment: Payment) {
  const fitting = desks.filter(({ kind }) => (kind === 'bank') === (payment === 'card'));
  const own = payment === 'cash' && fitting.some(({ id }) => id === default_id) ? default_id : null;
  return { fitting, own };
}

const PATIENCE = 5_000; // then it is paid for without one; a server that wants a desk says so, and they are read anew

/** Where the money for an order goes. A choice stands as long as it fits the payment, and while the desks can't be read. */
export function usePayDesk({ order, rights }: OrderCard) {
  const asks = rights.complete && !isEnded(order);
  const read = () => timeLimit(PATIENCE, (signal) => fetchPayDesks(order.id, signal));
  const { data, answered } = useBeside(order, asks ? read : null);
  const payment = tenderOf(order);
  const { fitting, own } = data ? desksFor(data, payment) : { fitting: [], own: null };
  const [chosen, setChosen] = useState<string | null>(null);
  const id = !data || fitting.some((desk) => desk.id === chosen) ? chosen : own;
  if (id !== chosen) setChosen(id);
  return { id, choose: setChosen, payment, fitting, own, answered };
}
export type PayDesk = ReturnType<typeof usePayDesk>;

export function PayDeskField({ desk }: { desk: PayDesk }) {
  const { t } = useTranslation();
  const { id, choose, payment, fitting, own } = desk;
  if (fitting.length === 0) return null;
  const card = payment === 'card';
  const none = { id: null, label: t(card ? 'mobile.sales2.pay_desk_auto' : 'mobile.sales2.pay_desk_none') };
  const options = fitting.map(({ id, name, shop_name }) => ({ id, label: joined(name, shop_name) }));
  return (
    <>
      <SelectField
        title={t(card ? 'mobile.sales2.pay_bank' : 'mobile.sales2.pay_desk')}
        captioned
        icon={card ? 'bank-outline' : 'cash-register'}
        options={own === null ? [none, ...options] : options}
        selectedId={id}
        onSelect={choose}
      />
      <Note>{t('mobile.sales2.pay_desk_hint')}</Note>
    </>
  );
}
