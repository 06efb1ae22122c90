import { useNavigation } from 'expo-router';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { fromServer, isRefusal } from '@/core/api';
import { sameTerms } from '@/core/sameFields';
import { lookNow, pressedIn, ToldError, UnsureError } from '@/core/sendOnce';
import { useAuthStore } from '@/core/session';
import { within } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { tell } from './dialog';
import { anyError } from './errors';
import { useAskBack } from './useAskBack';
import { isLeaving } from './useClose';
import { type LastOptions, type RowFields, useFill } from './useFill';
import { type FreshOptions, useFresh } from './useFresh';
import { useStay } from './useStay';
import { useWork } from './working';

type Telling = {
  /** What a failure is called: of a load, or of the action named. */
  errorText?: (e: unknown, action?: string) => string;
  /** The title of an alert that tells why an action has failed. Without it the page does. */
  title?: string;
};

const LONGEST = 10_000; // for a load that the buttons wait for
const isSignedIn = () => useAuthStore.getState().accessToken !== null;

/** One action at a time: what it needs, its work, and then a new load, whatever has come of it. */
function useActs<T>(
  formRef: { current: boolean }, // whether it is being sent
  ready: (name: string) => Promise<T>,
  reload: () => unknown,
  {
    errorText = anyError,
    title,
    question = '',
    onRefused,
  }: Telling & Pick<RowOptions, 'onRefused'> & { question?: string },
) {
  const navigation = useNavigation();
  const [busy, setBusy] = useState<string | null>(null);
  const [sending, setSending] = useState(false);
  const [refusal, refuse] = useState<string | null>(null);
  const shown = useRef<string | null>(null); // the question; null once this part of the screen is gone
  useEffect(() => {
    shown.current = question;
    refuse(null);
    return () => {
      shown.current = null;
    };
  }, [question]);
  useStay(sending);

  const tellWhy = (e: unknown, text: string) => {
    const isRead = e instanceof ToldError && e.isRead;
    if (!title && shown.current === question && (isRead || navigation.isFocused())) (onRefused ?? refuse)(text);
    else if (isRead) return;
    else if (e instanceof ToldError && e.isBooked) tell(text);
    else tell(title || i18n.t('common.error'), text);
  };
  /**
   * `after` gets the answer. What goes wrong there is no failure of the work. An action that `follows` another one by itself
   * leaves standing why that has failed.
   */
  const act = async <A>(name: string, work: (now: T) => Promise<A>, after?: (answer: A) => void, follows = false) => {
    if (formRef.current) return;
    formRef.current = true;
    setBusy(name);
    setSending(true);
    if (!follows) refuse(null);
    const wasIn = isSignedIn();
    await ready(name)
      .then((now) => pressedIn(formRef, () => work(now), false))
      .then(after, (e) => {
        if (!wasIn || isSignedIn()) tellWhy(e, errorText(e, name)); // otherwise the login screen tells
      })
      .finally(async () => {
        setSending(false);
        if (isLeaving(navigation)) return; // neither read nor sent again
        if (navigation.isFocused()) await within(LONGEST, Promise.resolve(reload())).catch(() => {});
        formRef.current = false;
        setBusy(null);
      });
  };
  return { busy, sending, refusal, refuse, act };
}

/** Notes the action as long as nobody knows whether it has taken place. */
function noted<A>(unsure: { current: UnsureError | null }, work: () => Promise<A>): Promise<A> {
  unsure.current = null;
  return work().catch((e) => {
    if (e instanceof UnsureError && !e.isBooked) unsure.current = e;
    throw e;
  });
}

type Options<T> = Telling &
  Pick<FreshOptions<T>, 'question' | 'watch' | 'focus' | 'copy' | 'start'> & {
    /**
     * What the user agrees to with an action, such as goods and sum. Once it has changed, it shows and nothing is sent.
     * Undefined for an action that decides nothing, such as a note: it doesn't wait for the record.
     */
    terms?: (record: T, action: string) => unknown;
    /** For a record with figures that grow by themselves, such as the minutes of what runs: all that doesn't. */
    steady?: (record: T) => unknown;
    /**
     * For a form: until it is known whether what it sent is booked, the record stays as it was, so that the same can be
     * sent again. It is then looked for first.
     */
    stays?: boolean;
    /** Whether it is by now just as the form has it, such as after a save whose answer was lost. */
    isWanted?: (record: T) => boolean;
    /**
     * How it has been settled for good, such as a sale by its payment: told beside "already booked", as the action pressed now
     * may settle it in another way. Empty while it is still open.
     */
    settledAs?: (record: T) => Promise<string>;
  };

/** Whether an answer is the record that is shown, with all that is shown of it. */
const isWhole = <T>(shown: T, answer: unknown): answer is T => {
  const [a, b] = [Object(shown), Object(answer)];
  return a.id !== undefined && a.id === b.id && Object.keys(a).every((key) => key in b);
};

/**
 * A record and what is done with it. The screen stays until an action is answered; then the record is read again. Should
 * that fail, it is out of date, and the next action starts with reading it.
 */
export function useRecord<T>(load: (() => Promise<T>) | null, options: Options<T> = {}) {
  const { question = '', watch, focus, copy, start, title, errorText = anyError } = options;
  const { terms, steady = (all: T) => all, stays, isWanted, settledAs } = options;
  const form = useRef(false);
  const done = useRef(0); // how often something was sent
  const seen = useRef(0); // after how many of them the record was read
  const isOld = () => seen.current !== done.current;
  const unsure = useRef<UnsureError>(null); // the last action, as long as nobody knows whether it has taken place
  const tried = useRef<{ action: string; on: T; of: string }>(null); // the same action, and the record as it was then
  const finds = useRef(false); // pressed again, it is booked by now
  const isOpen = () => stays && ['unknown', 'wait'].includes(unsure.current?.reason ?? '');
  /** The press looks for what was sent. A save that isn't there is a new one: a colleague may have changed the record since. */
  const looksFirst = async () => {
    const { byPress, settle } = unsure.current ?? {};
    return isOpen() && (byPress || !settle || (await settle({ pressed: true })));
  };
  /**
   * "Press again" goes once the record shows that it has: by now that may be the button of the next step. True when it turns
   * out to be booked. `money`: it is of the kind that only a press may look up. `pressed`: the same action just was.
   */
  const settleLast = async ({ money = false, pressed = false } = {}) => {
    const open = unsure.current;
    if (open?.byPress !== money || !(await open.settle?.({ pressed })) || unsure.current !== open) return false;
    unsure.current = null;
    acts.refuse((why) => (why === errorText(open) ? null : why));
    return true;
  };
  const took = useRef(0); // to read it the last time
  const read = async (by: (read: () => Promise<T>) => Promise<T>) => {
    const now = done.current;
    const start = Date.now();
    const record = await by(() => pressedIn(form, load as () => Promise<T>));
    took.current = Date.now() - start;
    seen.current = Math.max(seen.current, now); // an older read can end last
    return record;
  };
  const reread = async () => {
    const now = await read(isOld() ? fromServer : (load) => load());
    void settleLast();
    return now;
  };
  const record = useFresh(load && reread, {
    question,
    watch,
    focus,
    copy,
    start,
    errorText: (e) => (isOld() ? i18n.t('mobile.common.not_reloaded') : errorText(e)),
  });

  /**
   * The record as the user has agreed to it. Has it changed since, it shows and nothing is sent. The change may be what an
   * earlier press has sent, whose answer was lost. In quotes is the text that the user reads, such as `mobile.common.changed`:
   *
   * | the record by now | what earlier press has no answer   | this press                                                |
   * | ----------------- | ---------------------------------- | --------------------------------------------------------- |
   * | unchanged         | any, or none                       | is sent                                                   |
   * | changed           | none, or one that isn't booked     | "changed"                                                 |
   * | changed           | another action, and it is booked   | "earlier"                                                 |
   * | changed           | the same action, and it is booked  | "first"                                                   |
   * | changed           | the same action, of money or goods | only looks for it, and asks where the user alone can tell |
   */
  const agreed = async (action: string) => {
    finds.current = false;
    const shown = record.data;
    const what = isOld() ? steady : (one: T) => terms?.(one, action);
    if (!load || shown === null || what(shown) === undefined || (await looksFirst())) return shown as T;
    const last = tried.current;
    const again = last?.action === action && last.of === question;
    const patience = Math.min(Math.max(LONGEST, 2 * took.current), 30_000); // some the server works out anew each time
    const now = await read((load) => lookNow(load, patience)).catch((e) => {
      throw again && !isRefusal(e) ? (unsure.current ?? e) : e; // it still isn't known whether it is booked
    });
    if (sameTerms(what(now), what(shown)) || isWanted?.(now)) return now;
    record.setData(now, question);
    // What has changed may be what this press was to find out about.
    const isThere = await settleLast();
    const isKnown = isThere || (await settleLast({ money: true, pressed: again }));
    // What only the user can tell is asked by the same press.
    if (!isKnown && !(again && unsure.current?.byPress)) throw new ToldError(i18n.t('mobile.common.changed'));
    const how = isThere && (await settledAs?.(now).catch(() => ''));
    if (how && !again) throw new ToldError(`${i18n.t('mobile.common.booked.there')}: ${how}`, true);
    if (!again) throw new UnsureError('earlier');
    // It is as it was first sent: what has been chosen beside the button since is not.
    if (how) throw new ToldError(i18n.t('mobile.common.booked.first_as', { what: how }), true);
    if (isThere) throw new ToldError(i18n.t('mobile.common.booked.first'), true);
    finds.current = true;
    return last.on;
  };
  const acts = useActs(form, agreed, () => isOld() && !isOpen() && record.reload(), { errorText, title, question });
  const begin = useWork();
  const run = async <A>(name: string, work: (now: T) => Promise<A>, after?: (answer: A) => void, follows = false) => {
    const end = begin(); // the screen's other buttons are off
    const send = (now: T) => {
      tried.current = { action: name, on: now, of: question };
      return noted(unsure, () => pressedIn(form, () => work(now), finds.current)).finally(() => done.current++);
    };
    const show = (answer: A) => {
      if (isWhole(record.data, answer)) record.setData(answer, question);
      after?.(answer);
    };
    await acts.act(name, send, show, follows).finally(end);
  };
  const last = useRef<Promise<unknown>>(Promise.resolve()); // what runs, with all that waits
  const newest = useRef(run);
  useLayoutEffect(() => {
    newest.current = run;
  });
  /** `work` gets the record as it is now, `after` the answer. */
  const act = <A>(name: string, work: (now: T) => Promise<A>, after?: (answer: A) => void) => {
    if (form.current) return Promise.resolve();
    const mine = run(name, work, after);
    last.current = mine.catch(() => {});
    return mine;
  };
  /** The same for a field that stays usable while something is done: it waits its turn. */
  const actInTurn: typeof act = (name, work, after) => {
    const waits = form.current;
    const mine = last.current.then(() => newest.current(name, work, after, waits));
    last.current = mine.catch(() => {});
    return mine;
  };
  return { ...record, loading: record.busy, ...acts, act, actInTurn, missing: load !== null && record.data === null };
}

type FormRules<T> = Omit<Options<T>, 'question' | 'isWanted'> & {
  /** `toForm` proposes what the record itself has not, such as the amount of a payment: what was typed never yields to it. */
  proposes?: boolean;
};

/** `useForm` for a part that many forms share: their fields with rows come as `rows`. */
export function useAnyForm<T, F extends object>(
  load: (() => Promise<T>) | null,
  toForm: (record: T) => F,
  start: F,
  { rows, proposes, ...options }: FormRules<T> & { rows?: Partial<RowFields<F>> } = {},
) {
  const shown = useRef<F>(null);
  const record = useRecord(load, {
    focus: false,
    stays: true,
    terms: (there) => toForm(there),
    isWanted: options.terms ? undefined : (there) => sameTerms(toForm(there), shown.current),
    ...options,
  });
  const fill = useFill(record.data, toForm, start, false, { rows, yields: !proposes });
  useLayoutEffect(() => {
    shown.current = fill.form;
  });
  useAskBack(fill.hasTypedRows);
  return { ...record, ...fill };
}

/**
 * The form of a record, or of a new one. It agrees to what its fields show, and keeps what was typed. The fields that have
 * rows must be named in `rows`. Another record's form gets another `key`: what was typed is not for it.
 */
export function useForm<T, F extends object>(
  load: null,
  toForm: (record: T) => F,
  start: F,
  options?: FormRules<T>,
): ReturnType<typeof useAnyForm<T, F>>;
export function useForm<T, F extends object>(
  load: (() => Promise<T>) | null,
  toForm: (record: T) => F,
  start: F,
  ...last: LastOptions<F, FormRules<T>>
): ReturnType<typeof useAnyForm<T, F>>;
export function useForm<T, F extends object>(...form: Parameters<typeof useAnyForm<T, F>>) {
  return useAnyForm(...form);
}

type RowOptions = Telling & {
  /** Empty for a row that shows its refusal itself. */
  title: string;
  /** Takes the refusal of a row without a title, where the page shows it: the row may go with the next load. */
  onRefused?: (text: string) => void;
  /** The list's own object. */
  row: object;
  /** Whether the server still has it as it shows, for a call that the server can't refuse because it doesn't name that. */
  still?: (signal: AbortSignal, action: string) => Promise<boolean>;
};

/**
 * What is done with one row of a list: only its own buttons wait, until the list has loaded again. While it still shows the
 * `row` with which something was done, the next press does nothing but load it.
 */
export function useRowAction(reload: () => unknown, { row, still, ...telling }: RowOptions) {
  const done = useRef<object>(null);
  const unsure = useRef<UnsureError>(null);
  const ready = async (action: string) => {
    if (done.current === row) throw new ToldError(i18n.t('mobile.common.not_reloaded'));
    if (!still || (await lookNow((signal) => still(signal, action)))) return;
    const isOwn = await unsure.current?.settle?.();
    throw new ToldError(i18n.t(isOwn ? 'mobile.common.booked.there' : 'mobile.common.changed'), isOwn);
  };
  const acts = useActs(useRef(false), ready, reload, telling);
  /** Without an answer the row itself tells: once it has changed, another one may stand where "press again" would be pressed. */
  const askRow = async (e: unknown, action: string): Promise<never> => {
    const isOpen = still && !isRefusal(e) && !(e instanceof ToldError);
    if (!isOpen || (await lookNow((signal) => still(signal, action)).catch(() => true))) throw e;
    throw new ToldError(i18n.t('mobile.common.booked.there'), true);
  };
  const act: typeof acts.act = (name, work, after) =>
    acts.act(
      name,
      (now) => noted(unsure, () => work(now)).catch((e) => askRow(e, name)),
      (answer) => {
        done.current = row;
        after?.(answer);
      },
    );
  return { ...acts, act };
}
