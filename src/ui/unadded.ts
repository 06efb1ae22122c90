import { useEffect } from 'react';
import { i18n } from '@/i18n/i18n';
import { useScreen } from './working';

type Typed = { screen: string | undefined; where: string; row?: string };

const typed = new Set<Typed>();

/** For fields with a button of their own that takes them over: tells the screen that it hasn't yet. `where` names them. */
export function useUnadded(where: string, isTyped: boolean, row?: string) {
  const screen = useScreen();
  useEffect(() => {
    if (!isTyped) return;
    const mine = { screen, where, row };
    typed.add(mine);
    return () => {
      typed.delete(mine);
    };
  }, [screen, where, isTyped, row]);
}

/**
 * For a step after which such fields are gone: it goes on only when this is true, and otherwise `refuse` tells why. A step
 * of one row of a list looks at that `row` alone.
 */
export function useAllAdded(refuse: (why: string) => void, row?: string) {
  const screen = useScreen();
  return (): boolean => {
    const left = [...typed].find((one) => one.screen === screen && (row === undefined || one.row === row));
    if (left) refuse(i18n.t('mobile.common.not_added', { where: left.where }));
    return !left;
  };
}
