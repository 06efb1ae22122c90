import type { ReactNode } from 'react';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { fetchReorderCustomer, type ReorderCustomer } from '../orderControl';

type Customer = typeof useRecord<ReorderCustomer>;
export type Change = {
  record: ReturnType<Customer>;
  may: boolean;
  /** Done once, then the screen is left. */
  save: (work: () => Promise<unknown>) => Promise<void>;
  close: () => void;
};

type Props = Pick<NonNullable<Parameters<Customer>[1]>, 'focus' | 'terms' | 'errorText'> & {
  /** What a change takes. */
  perm: string;
  children: (customer: ReorderCustomer, change: Change) => ReactNode;
};

/** The customer of the address and a change of his watch, or in their place the spinner or the error. */
export function OfCustomer({ perm, children, focus = false, ...options }: Props) {
  const { id } = useParams<{ id: string }>();
  const record = useRecord(() => fetchReorderCustomer(id), { question: id, focus, stays: true, ...options });
  const close = useClose({ pathname: '/order-control/[id]', params: { id } });
  const may = useAuthStore((s) => hasPerm(s.claims, perm));
  if (record.data === null) return <PageState error={record.error} onRetry={() => record.reload()} />;
  return children(record.data, { record, may, close, save: (work) => record.act('save', work, close) });
}
