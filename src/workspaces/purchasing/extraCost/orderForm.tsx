import type { ComponentType } from 'react';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { fetchPurchaseOrder, type PurchaseOrder } from '../orders';
import { usePayeeOptions } from './editor';

export type OrderFormProps = { order: PurchaseOrder; record: ReturnType<typeof useRecord<PurchaseOrder>> };
type Props = { form: ComponentType<OrderFormProps>; errorText: (e: unknown) => string };

/** Draws a form about the order of the route once the order is there. */
export function OfOrder(props: Props) {
  const { id } = useParams<{ id: string }>();
  return <OneOrder key={id} id={id} {...props} />;
}

function OneOrder({ id, form: Form, errorText }: Props & { id: string }) {
  const record = useRecord(() => fetchPurchaseOrder(id), {
    focus: false,
    stays: true,
    errorText,
    terms: ({ supplier_id, location_id, lines }) => [
      supplier_id,
      location_id,
      lines.map((line) => [line.id, line.qty, line.unit_cost, line.received_qty]),
    ],
  });
  const { data, error, reload } = record;
  return data ? <Form order={data} record={record} /> : <PageState error={error} onRetry={reload} />;
}

/** What such a form needs to book costs. */
export function useOrderForm(order: PurchaseOrder) {
  const close = useClose({ pathname: '/manage/purchasing/orders/[id]', params: { id: order.id } });
  const approves = useAuthStore(({ claims }) => hasPerm(claims, 'po.approve'));
  return { close, approves, payees: usePayeeOptions(order) };
}
