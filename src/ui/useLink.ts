import { type Href, useRouter } from 'expo-router';
import { useMenuAllowed } from '@/core/access';

/** What opens another screen. Undefined where that is closed to the user: the row or the link is then none. */
export function useLink() {
  const router = useRouter();
  const allowed = useMenuAllowed();
  return (to: Href) => {
    const path = typeof to === 'string' ? to : (to as { pathname: string }).pathname;
    return allowed(path) ? () => router.navigate(to) : undefined;
  };
}
