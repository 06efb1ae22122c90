import { useEffect, useEffectEvent, useRef } from 'react';
import type { TextInputProps } from 'react-native';
import { isBarcode } from './numbers';
import { useScreen } from './working';

/*
 * A scanner types into whatever has the focus. In a number its code would be taken for further digits: 1.5 and the next
 * product's code read 1.54761000014423.
 */

const NEXT_KEY = 100; // ms: a scanner types faster
const NEXT_SCAN = 300; // nobody lets go of the keys and scans faster

/** Whether the last digit agrees with the others: a scan that was cut in two, or has a typed digit before it, is no code. */
const isWhole = (code: string) =>
  isBarcode(code) &&
  [...code].reduceRight((sum, digit, i) => sum + +digit * ((code.length - i) % 2 ? 1 : 3), 0) % 10 === 0;

type Taker = { screen: string | undefined; take: (code: string) => void };

const takers: Taker[] = [];

/** For the part of a screen that takes codes: it also gets those that were typed into a number there. */
export function useStrayCodes(on: boolean, take: (code: string) => void) {
  const screen = useScreen();
  const taken = useEffectEvent(take);
  useEffect(() => {
    if (!on) return;
    const mine = { screen, take: (code: string) => taken(code) };
    takers.push(mine);
    return () => void takers.splice(takers.indexOf(mine), 1);
  }, [screen, on]);
}

/** What has been put into a text; null when it was changed in another way. */
function addedTo(old: string, text: string): string | null {
  let at = 0;
  while (at < old.length && old[at] === text[at]) at++;
  const added = text.length - old.length;
  return added > 0 && text.endsWith(old.slice(at)) ? text.slice(at, at + added) : null;
}

type NumberInput = Pick<TextInputProps, 'onFocus' | 'onSubmitEditing'> & {
  value: string;
  onChange: (text: string) => void;
  /** What the field takes over of a typed text. */
  keep: (text: string) => string;
};

/** The events of a text input for a number. After a scan it has the number from before, and the code goes where it belongs. */
export function useNumberInput({ value, onChange, keep, onFocus, onSubmitEditing }: NumberInput) {
  const screen = useScreen();
  const selected = useRef(false);
  const time = useRef<number>(undefined); // of the key itself: a slow phone may come to it much later
  const run = useRef({ before: '', text: '', code: '', start: 0, end: 0 });
  return {
    onFocus: (event) => {
      selected.current = true;
      onFocus?.(event);
    },
    onChange: (event) => {
      time.current = event.timeStamp;
    },
    onChangeText: (text) => {
      const now = time.current ?? Date.now();
      if (now - run.current.end > NEXT_SCAN) {
        run.current = { before: value, text: selected.current ? '' : value, code: '', start: now, end: now };
      }
      selected.current = false;
      const last = run.current;
      const added = addedTo(last.text, text) ?? addedTo(value, text); // the form may have put another number there
      run.current = { ...last, text, code: added === null ? '' : last.code + added, end: now };
      onChange(keep(text));
    },
    onSubmitEditing: (event) => {
      const { before, code, start, end } = run.current;
      const now = event?.timeStamp ?? Date.now();
      const slowest = code.length < 12 ? NEXT_KEY : NEXT_SCAN; // nobody means so long a number
      if (!isWhole(code) || now - end > slowest || end - start > slowest * code.length) return onSubmitEditing?.(event);
      run.current.code = '';
      onChange(before);
      takers
        .filter((taker) => taker.screen === screen)
        .at(-1)
        ?.take(code);
    },
  } satisfies TextInputProps;
}
