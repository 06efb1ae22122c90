import { useFocusEffect } from 'expo-router';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { errorText as anyErrorText } from './errors';

export type FreshOptions<T> = {
  /** Another question: the old answer goes at once and a load starts. */
  question?: string;
  /** It loads again and keeps the old answer until the new one comes. */
  watch?: string;
  /** False: no reload when the screen is returned to. */
  focus?: boolean;
  /** What the phone has kept of it: it shows first when the server takes its time. */
  copy?: () => Promise<T | null>;
  /** What another screen has just shown of it: it stands there until the answer comes. */
  start?: T | null;
  errorText?: (e: unknown) => string;
};
const PATIENCE = 5_000; // before the phone's copy shows
type Last<T> = { question: string; data: T | null; error: string | null; busy: boolean; refreshing: boolean };

/** What a screen shows of the server: loaded when the screen gains the focus; answers to older questions are dropped. */
export function useFresh<T>(
  load: (() => Promise<T>) | null,
  { question = '', watch = '', focus = true, copy, start = null, errorText = anyErrorText }: FreshOptions<T> = {},
) {
  const { language } = useTranslation().i18n;
  const on = load !== null;
  const none: Last<T> = { question, data: start, error: null, busy: on, refreshing: false };
  const [last, setLast] = useState(none);
  const now = useRef({ load, question, copy, start, errorText });
  useLayoutEffect(() => {
    now.current = { load, question, copy, start, errorText };
  });
  const count = useRef(0);

  // These functions keep their identity on purpose: the effect below runs again when one of them changes.
  const reload = useCallback(async (pull = false) => {
    const { load, question, copy, start } = now.current;
    if (!load) return;
    const mine = ++count.current;
    const put = (change: Partial<Last<T>>) => {
      if (mine !== count.current) return; // a newer load has started
      setLast((l) => ({
        ...(l.question === question ? l : { data: start, error: null, refreshing: false }),
        busy: true,
        ...change,
        question,
      }));
    };
    put(pull ? { refreshing: true } : {});
    let waits = true;
    const showCopy = async () => {
      const data = await copy?.();
      if (data && waits) setLast((l) => (l.question === question && l.data === null ? { ...l, data } : l));
    };
    const early = copy && setTimeout(showCopy, PATIENCE);
    try {
      put({ data: await load(), error: null, busy: false, refreshing: false });
    } catch (e) {
      put({ error: now.current.errorText(e), busy: false, refreshing: false });
    }
    waits = false;
    clearTimeout(early);
  }, []);

  const asked = JSON.stringify([on, question, watch, language]);
  const loaded = useRef('');
  useFocusEffect(
    useCallback(() => {
      if (!focus && loaded.current === asked) return;
      loaded.current = asked;
      reload();
    }, [asked, focus, reload]),
  );

  /** `of`: the question that it answers, when another one may be asked by now. */
  const setData = useCallback((data: T | null, of?: string) => {
    if (of !== undefined && of !== now.current.question) return;
    count.current++; // what a running load brings is older than this
    setLast({ question: now.current.question, data, error: null, busy: false, refreshing: false });
  }, []);
  const started = useCallback(() => count.current, []);
  const { question: _, ...shown } = last.question === question ? last : none; // an old answer never shows under a new question
  return { ...shown, reload, setData, started };
}
