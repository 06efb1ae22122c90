import { usePathname, useRouter } from 'expo-router';
import { isOpenNow } from '@/core/access';
import { canManage, useAuthStore } from '@/core/session';

/** The workspaces of those who are seldom in the office. */
const AWAY = /^\/(pos|field|courier)(\/|$)/;

/** Goes back. Where nothing lies below the screen, as when a link has opened it, that is to the office or to the home. */
export function useGoBack() {
  const router = useRouter();
  const path = usePathname();
  return () => {
    if (router.canGoBack()) return router.back();
    const isOffice = !AWAY.test(path) && canManage(useAuthStore.getState().claims) && isOpenNow('/manage');
    router.replace(isOffice ? '/manage' : '/');
  };
}
