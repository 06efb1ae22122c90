import type { TFunction } from 'i18next';
import { alert } from '@/platform/alert';
import { shareText } from '@/platform/files';

/** Shows a one-time password the only time anybody sees it. It is kept nowhere and leaves the phone only when shared. */
export function showTempPassword(t: TFunction, phone: string, password: string, onDone?: () => void) {
  alert(
    t('mobile.portal.temp_title'),
    [phone, password, t('portal.shown_once')].join('\n\n'),
    [
      { text: t('mobile.ui.ok'), onPress: onDone },
      {
        text: t('mobile.portal.share'),
        onPress: () => {
          shareText(t('mobile.portal.temp_share', { phone, password }))
            .catch(() => {})
            .finally(onDone);
        },
      },
    ],
    { cancelable: false },
  );
}

/** Shows the password of a new user, if he has got one, and waits until it has been seen. */
export const showNewPassword = (
  t: TFunction,
  { phone, temp_password }: { phone: string; temp_password?: string | null },
) => temp_password && new Promise<void>((seen) => showTempPassword(t, phone, temp_password, seen));
