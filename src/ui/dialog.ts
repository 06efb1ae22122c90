import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { returnScanFocus } from './scanFocus';

type Question = { title: string; message?: string; yes: string; no?: string; danger?: boolean };

/** Asks before something is done; true when the user agrees. */
export const ask = ({ title, message, yes, no, danger }: Question): Promise<boolean> =>
  new Promise((resolve) => {
    const answer = (agrees: boolean) => () => {
      returnScanFocus();
      resolve(agrees);
    };
    alert(title, message, [
      { text: no ?? i18n.t('common.cancel'), style: 'cancel', onPress: answer(false) },
      { text: yes, style: danger ? 'destructive' : 'default', onPress: answer(true) },
    ]);
  });

export const tell = (title: string, message?: string): void =>
  alert(title, message, [{ text: 'OK', onPress: returnScanFocus }]);
