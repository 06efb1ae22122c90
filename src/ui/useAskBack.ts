import { type Href, useNavigation } from 'expo-router';
import { useRef } from 'react';
import { i18n } from '@/i18n/i18n';
import { ask } from './dialog';
import { isLeaving, useClose } from './useClose';
import { useBackStep } from './useStay';
import { useWorking } from './working';

/**
 * Asks before "back" loses what took a while to type, such as the lines of a document. `isTyped` tells whether there is any;
 * `home` is where a screen leads that was opened by a link.
 */
export function useAskBack(
  isTyped: () => boolean,
  { title, message, home = '/' }: { title?: string; message?: string; home?: Href } = {},
) {
  const navigation = useNavigation();
  const close = useClose(home);
  const working = useWorking();
  const asking = useRef(false); // "back" pressed twice asks once
  useBackStep(() => {
    if (asking.current) return true;
    if (working || isLeaving(navigation) || !isTyped()) return false;
    asking.current = true;
    const question = {
      title: title || i18n.t('mobile.common.unsaved'),
      message,
      yes: i18n.t('mobile.common.leave'),
      danger: true,
    };
    ask(question).then((leaves) => {
      asking.current = false;
      if (leaves) close();
    });
    return true;
  });
}
