import { type Href, router } from 'expo-router';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { create } from 'zustand';
import { query } from '@/core/paths';
import { telUrl } from '@/core/phone';
import { useAuthStore } from '@/core/session';
import { openLink } from '@/platform/links';

/** A lead that is being called. */
type Call = {
  lead: string;
  /** The planned call that this one is. */
  activity: string | null;
  startedAt: number;
  /** The dialler, or whatever else, has come to the front. */
  left: boolean;
};
export const useCrmCallStore = create<{ pending: Call | null }>(() => ({ pending: null }));
const put = (pending: Call | null) => useCrmCallStore.setState({ pending });

// The call belongs to who has made it. It can outlast a session token.
const me = () => useAuthStore.getState().claims?.sub;
let user = me();
useAuthStore.subscribe(() => {
  const now = me();
  if (!now || now === user) return;
  if (user) put(null);
  user = now;
});

const DIALLER = 1_500; // until it is in front

/** Asks how the call went. */
function finish({ lead, activity }: Call, minutes?: number) {
  put(null);
  router.navigate(`/crm/call-result${query({ lead, minutes, activity })}` as Href);
}

/** Calls somebody. Whoever comes back from the call enters its result; its length is known then. */
export async function startCall(phone: string, lead: string, activity: string | null = null) {
  const startedAt = Date.now();
  put({ lead, activity, startedAt, left: false });
  const opened = await openLink(telUrl(phone));
  const check = () => {
    const { pending } = useCrmCallStore.getState();
    if (pending?.startedAt === startedAt && !pending.left) finish(pending);
  };
  if (opened) setTimeout(check, DIALLER);
  else check();
}

/** Notices that the user comes back from a call. */
export const useCallReturn = () =>
  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      const { pending } = useCrmCallStore.getState();
      if (!pending) return;
      if (state !== 'active') put({ ...pending, left: true });
      else if (pending.left) finish(pending, Math.max(1, Math.ceil((Date.now() - pending.startedAt) / 60_000)));
    });
    return () => subscription.remove();
  }, []);
