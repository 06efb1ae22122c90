import type { ReactNode } from 'react';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { fetchReorderCustomer, type ReorderCustomer } from '../orderControl';

type Props = {
  /** Reads the customer anew whenever the screen is returned to. */
  again?: boolean;
  children: (customer: ReorderCustomer) => ReactNode;
};

/** The customer of the address, or in its place the spinner or the error. */
export function OfCustomer({ again = false, children }: Props) {
  const { id } = useParams<{ id: string }>();
  const { data, error, reload } = useFresh(() => fetchReorderCustomer(id), { question: id, focus: again });
  return data === null ? <PageState error={error} onRetry={async () => reload()} /> : children(data);
}

/** One change of a customer's watch: saved once, then its screen is left. `perm` is what it takes. */
export function useChange(id: string, perm: string, errorText?: (e: unknown) => string) {
  const { busy, error, setError, run } = useAction(errorText);
  const close = useClose({ pathname: '/order-control/[id]', params: { id } });
  const may = useAuthStore((s) => hasPerm(s.claims, perm));
  useStay(busy !== null);
  const save = async (work: () => Promise<unknown>) => {
    if (await run('save', work)) close();
  };
  return { may, saving: busy !== null, error, setError, save, close };
}
