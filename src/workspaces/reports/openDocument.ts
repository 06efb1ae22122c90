import { useRouter } from 'expo-router';
import { useMenuAllowed } from '@/core/access';

const CARDS = {
  sale: '/manage/sales/[id]',
  sales_order: '/manage/sales/orders/[id]',
  purchase_order: '/manage/purchasing/orders/[id]',
  customer: '/manage/customers/[id]',
  employee: '/manage/hr/employees/[id]',
  store: '/manage/distribution/store/[id]',
  product_cost: '/manage/inventory/catalog/cost/[id]',
} as const;

/** Gives what opens a document or the card of somebody; undefined where there is none, or not for this user. */
export function useOpenDocument() {
  const router = useRouter();
  const allowed = useMenuAllowed();
  return (kind: string, id: string | null | undefined) => {
    const pathname = CARDS[kind as keyof typeof CARDS];
    return id && pathname && allowed(pathname) ? () => router.navigate({ pathname, params: { id } }) : undefined;
  };
}
