import { useEffect } from 'react';
import { i18n } from '@/i18n/i18n';
import { useScreen } from './working';

type Typed = { screen: string | undefined; where: string };

const typed = new Set<Typed>();

/** For fields with a button of their own that takes them over: tells the screen that it hasn't yet. `where` names them. */
export function useUnadded(where: string, isTyped: boolean) {
  const screen = useScreen();
  useEffect(() => {
    if (!isTyped) return;
    const mine = { screen, where };
    typed.add(mine);
    return () => {
      typed.delete(mine);
    };
  }, [screen, where, isTyped]);
}

/** For a step after which such fields are gone: it goes on only when this is true, and otherwise `refuse` tells why. */
export function useAllAdded(refuse: (why: string) => void) {
  const screen = useScreen();
  return (): boolean => {
    const left = [...typed].find((one) => one.screen === screen);
    if (left) refuse(i18n.t('mobile.common.not_added', { where: left.where }));
    return !left;
  };
}
