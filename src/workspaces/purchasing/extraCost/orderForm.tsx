import type { ComponentType } from 'react';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { fetchPurchaseOrder, type PurchaseOrder } from '../orders';
import { usePayeeOptions } from './editor';

type ErrorText = (e: unknown) => string;

/** Draws a form about the order of the route once the order is there. */
export function OfOrder({
  form: Form,
  errorText,
}: {
  form: ComponentType<{ order: PurchaseOrder }>;
  errorText: ErrorText;
}) {
  const { id } = useParams<{ id: string }>();
  const { data, error, reload } = useFresh(() => fetchPurchaseOrder(id), { question: id, focus: false, errorText });
  return data ? <Form key={id} order={data} /> : <PageState error={error} onRetry={reload} />;
}

/** What such a form needs to book costs. */
export function useOrderForm(order: PurchaseOrder, errorText: ErrorText) {
  const close = useClose({ pathname: '/manage/purchasing/orders/[id]', params: { id: order.id } });
  const approves = useAuthStore(({ claims }) => hasPerm(claims, 'po.approve'));
  const payees = usePayeeOptions(order);
  const { busy, error, run } = useAction(errorText);
  const off = busy !== null;
  useStay(off);
  return { close, approves, payees, off, error, run };
}
