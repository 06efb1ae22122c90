import { usePortalStore } from '@/core/portal';
import { i18n } from '@/i18n/i18n';
import { ask, tell } from '@/ui/dialog';

/** Asks, then ends the session on this phone. The guard of the portal leads to the login screen. */
export async function signOut() {
  const { t } = i18n;
  const question = { title: t('portal.sign_out'), message: t('mobile.portal.sign_out_q'), yes: t('portal.sign_out') };
  if (!(await ask({ ...question, danger: true }))) return;
  await usePortalStore
    .getState()
    .clear()
    .catch(() => tell(t('portal.error')));
}
