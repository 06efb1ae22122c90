import { useNavigation } from 'expo-router';
import { useRef } from 'react';
import { i18n } from '@/i18n/i18n';
import { ask } from './dialog';
import { isLeaving, useLeave } from './useClose';
import { useGoBack } from './useGoBack';
import { useBackStep } from './useStay';
import { useWorking } from './working';

/** Asks before "back" loses what took a while to type, such as the lines of a document. `isTyped` tells whether there is any. */
export function useAskBack(isTyped: () => boolean, { title, message }: { title?: string; message?: string } = {}) {
  const navigation = useNavigation();
  const leave = useLeave();
  const goBack = useGoBack();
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
      if (leaves) leave(goBack);
    });
    return true;
  });
}
