import { useEffect, useEffectEvent, useRef } from 'react';
import type { TextInputProps } from 'react-native';
import { isBarcode, isNoNumber } from './numbers';
import { forgetTap } from './tap';
import { useScreen } from './working';

/*
 * A scanner types into whatever has the focus. In a number its code would be taken for further digits: 1.5 and the next
 * product's code read 1.54761000014423.
 */

const NEXT_KEY = 100; // ms: a scanner types faster
const NEXT_SCAN = 300; // nobody lets go of the keys and scans faster
const BY_MACHINE = 50; // ms a key: no hand is so fast

/** Whether the last digit agrees with the others: a scan that was cut in two, or has a typed digit before it, is no code. */
export const isWhole = (code: string) =>
  isBarcode(code) &&
  [...code].reduceRight((sum, digit, i) => sum + +digit * ((code.length - i) % 2 ? 1 : 3), 0) % 10 === 0;

/** The codes on goods. One that a 0 stands before agrees with its last digit, too, and is longer. */
export const isUsual = ({ length }: string) => length === 8 || length === 12 || length === 13;

/**
 * What else is scanned, such as the batch P-260, which would count as 260. What may be a number stays: a phone that
 * was busy takes up what was typed into it all at once.
 */
const isOther = (code: string) => code.length >= 4 && isNoNumber(code);

/** What else is scanned where goods are searched for: labels of one's own, which have no such last digit. */
const isLabel = (code: string) => /^(?=.*\d)\S{4,}$/.test(code);

type Taker = { screen: string | undefined; take: (code: string) => void };

const takers: Taker[] = [];

/** For the part of a screen that takes codes: it also gets those that were typed into a number or a note there. */
export function useStrayCodes(on: boolean, take: (code: string) => void) {
  const screen = useScreen();
  const taken = useEffectEvent(take);
  useEffect(() => {
    if (!on) return;
    const mine = {
      screen,
      take: (code: string) => {
        forgetTap(); // what it brings may be tapped at once
        taken(code);
      },
    };
    takers.push(mine);
    return () => void takers.splice(takers.indexOf(mine), 1);
  }, [screen, on]);
}

/** What has been put into a text; null when it was changed in another way. */
export function addedTo(old: string, text: string): string | null {
  let at = 0;
  while (at < old.length && old[at] === text[at]) at++;
  const added = text.length - old.length;
  return added > 0 && text.endsWith(old.slice(at)) ? text.slice(at, at + added) : null;
}

/** Follows what is typed into a text, to tell a scan from it. */
function useTyped(value: string) {
  const entered = useRef(false);
  const time = useRef<number>(undefined); // of the key itself: a slow phone may come to it much later
  const run = useRef({ before: '', text: '', code: '', start: 0, end: 0 });
  return {
    /** The text is selected: what is typed takes its place. */
    enter: () => {
      entered.current = true;
    },
    key: (event: { timeStamp: number }) => {
      time.current = event.timeStamp;
    },
    type(text: string) {
      const now = time.current ?? Date.now();
      if (now - run.current.end > NEXT_SCAN) {
        run.current = { before: value, text: entered.current ? '' : value, code: '', start: now, end: now };
      }
      entered.current = false;
      const last = run.current;
      const added = addedTo(last.text, text) ?? addedTo(value, text); // the form may have put another text there
      run.current = { ...last, text, code: added === null ? text : last.code + added, end: now };
    },
    /** At a line end: the code that a scanner has typed, and what stood there before it. Not only barcodes where `isAlso`. */
    scan(now = time.current ?? Date.now(), isAlso?: (code: string) => boolean) {
      const { before, text, code: typed, start, end } = run.current;
      // A second tap has put the cursor behind the selected text, or into it.
      const rest = typed.startsWith(before) ? typed.slice(before.length) : typed;
      const whole = [typed, rest, addedTo(before, text) ?? ''].filter(isWhole);
      const barcode = whole.find(isUsual) ?? whole[0];
      const code = barcode ?? (isAlso?.(rest) ? rest : '');
      const isMeant = typed.length < 12 || isAlso !== isOther; // nobody's number is longer, but a phone in a note is
      const slowest = !barcode ? BY_MACHINE : isMeant ? NEXT_KEY : NEXT_SCAN;
      if (!code || now - end > slowest || end - start > slowest * code.length) return null;
      run.current.code = '';
      return { before, code };
    },
  };
}

const takerOn = (screen: string | undefined) => takers.filter((taker) => taker.screen === screen).at(-1);

type NumberInput = Pick<TextInputProps, 'maxLength' | 'onFocus' | 'onSubmitEditing'> & {
  value: string;
  onChange: (text: string) => void;
  /** What the field takes over of a typed text. */
  keep: (text: string) => string;
  /** For a day, which is no number either: only barcodes are taken out of it. */
  isDay?: boolean;
};

/** The events of a text input for a number. After a scan it has the number from before, and the code goes where it belongs. */
export function useNumberInput({ value, onChange, keep, isDay, maxLength, onFocus, onSubmitEditing }: NumberInput) {
  const screen = useScreen();
  const typed = useTyped(value);
  return {
    maxLength: undefined, // the input itself would cut a code, which is then taken for a number
    onFocus: (event) => {
      typed.enter();
      onFocus?.(event);
    },
    onChange: typed.key,
    onChangeText: (text) => {
      typed.type(text);
      onChange(keep(text).slice(0, maxLength));
    },
    onSubmitEditing: (event) => {
      const scan = typed.scan(event?.timeStamp ?? Date.now(), isDay ? undefined : isOther);
      if (!scan) return onSubmitEditing?.(event);
      onChange(scan.before);
      takerOn(screen)?.take(scan.code);
    },
  } satisfies TextInputProps;
}

/**
 * The same for a text that is no code, such as a note. Where no part of the screen takes codes, a scanned one stays in it.
 * `findsGoods` for a search, into which any code may be scanned.
 */
export function useTextInput(
  { value = '', onChange, onChangeText, onSubmitEditing }: TextInputProps,
  findsGoods = false,
) {
  const screen = useScreen();
  const typed = useTyped(value);
  const givesAway = (now?: number) => {
    const taker = takerOn(screen);
    const scan = taker && typed.scan(now, findsGoods ? isLabel : undefined);
    if (!scan) return false;
    onChangeText?.(scan.before);
    taker.take(scan.code);
    return true;
  };
  return {
    onChange: (event) => {
      typed.key(event);
      onChange?.(event);
    },
    onChangeText: (text) => {
      if (addedTo(value, text) === '\n' && givesAway()) return;
      typed.type(text);
      onChangeText?.(text);
    },
    onSubmitEditing: (event) => {
      if (!givesAway(event?.timeStamp)) onSubmitEditing?.(event);
    },
  } satisfies TextInputProps;
}
