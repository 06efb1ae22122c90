import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useScreen } from './working';

type Unsaved = { screen: string | undefined; why: string; row?: string };

const unsaved = new Set<Unsaved>();

/** For what a button of its own saves, such as a signature: `why` is told to who would go on without it. */
export function useUnsaved(why: string, isThere: boolean, row?: string) {
  const screen = useScreen();
  useEffect(() => {
    if (!isThere) return;
    const mine = { screen, why, row };
    unsaved.add(mine);
    return () => {
      unsaved.delete(mine);
    };
  }, [screen, why, isThere, row]);
}

/** The same for fields; `where` names them. */
export function useUnadded(where: string, isTyped: boolean, row?: string) {
  const { t } = useTranslation();
  useUnsaved(t('mobile.common.not_added', { where }), isTyped, row);
}

/**
 * For a step after which that is gone: it goes on only when this is true, and otherwise `refuse` tells why. A step of one
 * row of a list looks at that `row` alone.
 */
export function useAllAdded(refuse: (why: string) => void, row?: string) {
  const screen = useScreen();
  return (): boolean => {
    const left = [...unsaved].find((one) => one.screen === screen && (row === undefined || one.row === row));
    if (left) refuse(left.why);
    return !left;
  };
}
