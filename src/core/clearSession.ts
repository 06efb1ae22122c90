import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { leftBy } from './outbox';
import { useAuthStore } from './session';
import { workspaceCalls } from './workspaceCalls';

const NAMED = 5;

/** Ends the session as `clear` does, and tells its user what stays on the phone: nobody else can send it. */
export async function clearSession(notice?: string | null, ended?: string | null) {
  const { claims, clear } = useAuthStore.getState();
  if (!(await clear(notice, ended)) || !claims) return;
  const left = await leftBy(claims.sub).catch(() => []);
  if (left.length === 0) return;
  const names = workspaceCalls.namesOf(left.slice(0, NAMED));
  if (left.length > NAMED) names.push(i18n.t('mobile.ui.unsent_more', { n: left.length - NAMED }));
  alert(i18n.t('mobile.ui.unsent'), i18n.t('mobile.ui.stays_here', { what: names.join('\n') }));
}
