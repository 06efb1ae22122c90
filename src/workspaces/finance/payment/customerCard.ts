import { useRouter } from 'expo-router';
import { useMenuAllowed } from '@/core/access';

const [FIELD, OFFICE] = ['/field/[id]', '/manage/customers/[id]'] as const;

/** Opens a customer's card where this user has one; null when he has none. */
export function useCustomerCard(first: 'field' | 'office') {
  const router = useRouter();
  const allowed = useMenuAllowed();
  const card = (first === 'field' ? [FIELD, OFFICE] : [OFFICE, FIELD]).find(allowed);
  return card ? (id: string) => router.navigate({ pathname: card, params: { id } }) : null;
}
