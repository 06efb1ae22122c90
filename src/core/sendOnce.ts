import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { ApiError, detailCode, fromServer, isRefusal, NoAnswerError } from './api';
import type { Statements } from './db';
import { currentScope } from './scope';
import { useAuthStore } from './session';
import { dropStored, readStored, writeStored } from './stored';
import { timeLimit } from './timeLimit';

/*
 * How a write of `booked.ts` is sent, and what is done when its answer is lost. From just before it is sent until it is known
 * whether it is booked, the phone keeps a note of it. This is what the next press for the same party or record does; in quotes
 * is the `reason` of the `UnsureError` that it ends with. With `forOne` the same form also counts as "something else" when
 * another party has been chosen in it since.
 *
 * | the note, and what the server has now     | the same is pressed again       | something else is, or in another form |
 * | ----------------------------------------- | ------------------------------- | ------------------------------------- |
 * | no note                                   | it is sent                      | it is sent                            |
 * | none: this form's last press has found it | "earlier": the next press sends | it is sent                            |
 * | it is booked                              | done, with the record found     | "earlier": the next press sends       |
 * | it isn't booked                           | it is sent                      | it is sent                            |
 * | it isn't, but may be soon (`until`)       | "wait": nothing is sent         | "wait": nothing is sent               |
 * | something like it is booked               | the user is asked whose it is   | the user is asked whose it is         |
 * | the server doesn't answer                 | "unknown": nothing is sent      | "unknown": nothing is sent            |
 * | this user may not see it                  | "maybe": the next press sends   | "maybe": the next press sends         |
 *
 * After an hour the same counts as something else. It looks in the same way as soon as an answer is lost, so that most users
 * never hear of it. A record's own state needs no note of what was there before (`needsNone`): where it was to go, there it
 * is, whoever has moved it and in whichever form.
 */

const SEND = 30_000;
const LOOK = 10_000;
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const PREPARED = 5 * MINUTE;

type Reason =
  | 'unknown' // it may be booked, and the server does not say; the next press looks first
  | 'wait' // it is not booked, but the server may still be at work on it
  | 'maybe' // it may be booked, and this user may not see it; the next press sends
  | 'earlier'; // the one sent before is booked; the next press sends this one

/** Its message is for the user as it is. */
export class ToldError extends Error {
  name = '';
  /** The user has read it and gone on to what it is about: no alert says it there once more. */
  isRead = false;

  constructor(
    message?: string,
    /** It tells that something is booked, not that something has failed. */
    readonly isBooked = false,
  ) {
    super(message);
  }
}

export class UnsureError extends ToldError {
  /**
   * Looks once more, and tells whether it is there now and the user needn't press again. `pressed`: he just has, so that the
   * same write is about to find it and to give it as its answer.
   */
  settle?: (how?: { pressed: boolean }) => Promise<boolean>;
  /** What that has found: the input that was sent. */
  settled: unknown = null;
  /** Another press was promised to look first, as with money and goods: nothing else may settle it. */
  byPress = false;

  constructor(
    readonly reason: Reason,
    /** For "earlier": what is booked, what was sent, and whether the form that tries now has sent it. */
    readonly found: unknown = null,
    readonly sent: unknown = null,
    readonly own = false,
    /** Its name and sum, as far as they are known. */
    what = '',
  ) {
    const text = what ? i18n.t('mobile.common.booked.earlier_as', { what }) : i18n.t(`mobile.common.booked.${reason}`);
    super(text, reason === 'earlier');
  }
}

/** The party or record that a write is about. What else is needed to look (a first day, say) stands beside its id. */
export type Place = string | { id: string };
export type Write<I, P extends Place, A, S> = {
  /** The name of the write in the phone's notes, such as "customer_advance". */
  kind: string;
  of: (input: I) => P;
  /** The input is kept on the phone until the write is settled. A passcode, PIN or approval therefore comes as `secret`. */
  send: (input: I, signal: AbortSignal, secret: S | undefined) => Promise<A>;
  /** How long the server may take, when 30 seconds don't do. */
  limit?: number | ((input: NoInfer<I>) => number);
  /** For work that may take minutes: the server goes on when the connection is lost, so it isn't begun again at once. */
  goesOn?: (input: NoInfer<I>) => boolean;
  /**
   * Its form chooses whom it is for and closes once it is booked: another party chosen after a lost answer is a correction, and
   * the user learns first who has it. Not where one page sends it for several, such as rows, or goes on with the next one.
   */
  forOne?: boolean;
};

/**
 * Something that is there now and was not before. `sure`: it is what was sent; otherwise the user is asked, who knows it by
 * its `name`. `what` also has what was sent: once it is his, it is told by that.
 */
type Found<R> = { record: R; sure: boolean; name?: string; what?: string };
/** How to look: what is there, what of it is kept for the comparison, and what has come since. */
type Way<I, P, T, M, R> = {
  read: (of: P, signal: AbortSignal) => Promise<T>;
  mark: (there: T) => M;
  /** Only the answer counts: nothing has to be known from before. */
  needsNone?: boolean;
  /** As of `changesState` and `createsRecord`. */
  decides?: boolean;
  since: (there: T, before: M, input: I, signal: AbortSignal) => Promise<Found<R>[]> | Found<R>[];
};

/** What the phone keeps of a write from just before it is sent until it is settled. */
type Note<I, P, M> = {
  of: P;
  input: I;
  /** What was there before; null when the user may not see that. */
  before: M | null;
  at: number;
  /** It is not sent again before this time: the server may still be at work on it. */
  until: number;
  /** It was looked for and was not there. Where `decides` says that others write the same, what comes later is asked about. */
  missed?: boolean;
};

const owner = () => `${currentScope()}|${useAuthStore.getState().claims?.sub}`;
const STATE_CODE = /^(invalid_state|not_draft|already_)/;
/** A conflict, or a record that is gone: what an earlier try has done can be the reason. */
const aboutState = (e: ApiError) => [404, 409, 410].includes(e.status) || STATE_CODE.test(detailCode(e.detail) ?? '');
/** The server may still be at work on it. */
export function isLate(e: unknown): boolean {
  const answer = e instanceof NoAnswerError ? e.cause : e; // of a gateway that has stopped waiting
  return answer instanceof ApiError && [408, 504].includes(answer.status);
}

/** Ends in time also when the work does not listen to its signal. */
const inTime = <T>(ms: number, work: (signal: AbortSignal) => Promise<T>) =>
  new Promise<T>((resolve, reject) => {
    timeLimit(ms, (signal) => {
      signal.addEventListener('abort', () => reject(new NoAnswerError('the time is up')));
      return work(signal);
    }).then(resolve, reject);
  });

/** How things stand now, or a failure within ten seconds. */
export const lookNow = <T>(read: (signal: AbortSignal) => Promise<T>, ms = LOOK) =>
  inTime(ms, (signal) => fromServer(() => read(signal), signal));

/** Whether this is what was sent. Who does not want to decide yet sends nothing. */
export const askedFor = (name?: string) =>
  new Promise<boolean>((resolve, reject) => {
    const text = name ? i18n.t('mobile.common.booked.ask', { name }) : i18n.t('mobile.common.booked.ask_changed');
    alert(i18n.t('mobile.common.booked.title'), text, [
      { text: i18n.t('common.cancel'), style: 'cancel', onPress: () => reject(new UnsureError('unknown')) },
      { text: i18n.t('common.no'), onPress: () => resolve(false) },
      { text: i18n.t('common.yes'), onPress: () => resolve(true) },
    ]);
  });

// What the database could not store or remove is right at least until the app ends.
const held = new Map<string, unknown>();

let pressing: object | null = null;
const finding = new WeakSet<object>(); // forms whose press only finds, also after it has waited for something
/**
 * Tells which form the writes come from that `work` starts before it waits for anything: the same content from another
 * form is another write. A press that only `finds` gives what an earlier one has sent, and sends nothing itself. Each press
 * begins by saying so or not; what it does after a wait leaves that out.
 */
export function pressedIn<T>(form: object, work: () => T, finds?: boolean): T {
  if (finds) finding.add(form);
  else if (finds === false) finding.delete(form);
  pressing = form;
  try {
    return work();
  } finally {
    pressing = null;
  }
}
export const pressedForm = () => pressing;

/** Sends a write, and after a lost answer finds out by the `way` given whether it is booked. */
export function once<I, P extends Place, A, S, T, M, R>(write: Write<I, P, A, S>, way: Way<I, P, T, M, R>) {
  type MyNote = Note<I, P, M>;
  const { kind, limit = SEND } = write;
  const limitOf = (input: I) => (typeof limit === 'function' ? limit(input) : limit);
  const running = new Map<string, { input: string; result: Promise<A | R> }>();
  let prepared: { for: string; at: number; before: Promise<M | null> } | null = null;
  const forms = new Map<string, object | null>(); // where the last try came from
  const parties = new WeakMap<object, P>(); // by form: whom its last try was for
  const givenBack = new WeakMap<object, Found<R> & { text: string }>(); // by form: what its last press has found to be booked

  const keyOf = (of: P) => `${owner()}|${kind}|${typeof of === 'string' ? of : of.id}`;
  const storedAs = (key: string) => `sent|${key}`;
  const recall = async (key: string) =>
    (held.has(key) ? held.get(key) : await readStored(storedAs(key)).catch(() => null)) as MyNote | null;
  const keep = async (key: string, note: MyNote) => {
    held.set(key, note);
    await writeStored(storedAs(key), note).catch(() => {});
  };
  const forget = async (key: string) => {
    held.set(key, null);
    await dropStored(storedAs(key)).catch(() => {});
  };

  /** What is there before a write; null when the user may not see it. Without an answer nothing will be sent. */
  const readBefore = async (of: P): Promise<M | null> => {
    try {
      return way.mark(await lookNow((signal) => way.read(of, signal)));
    } catch (e) {
      if (e instanceof ApiError && e.status === 403) return null;
      throw e;
    }
  };
  const preparedFor = (key: string, of: P) => key + JSON.stringify(of);

  /** Looks for what was sent. Null: it is not there. */
  async function look(key: string, note: MyNote, asks = true): Promise<Found<R> | null> {
    const { of, input, before } = note;
    const hidden = async () => {
      if (asks) await forget(key); // the user learns now that it may be booked, and decides
      return new UnsureError('maybe');
    };
    if (before === null) throw await hidden();
    let there: T;
    let found: Found<R>[];
    try {
      there = await lookNow((signal) => way.read(of, signal));
      found = await lookNow(async (signal) => way.since(there, before, input, signal));
    } catch (e) {
      throw isRefusal(e) ? await hidden() : new UnsureError('unknown');
    }
    for (const one of found) {
      if ((one.sure && !note.missed) || (asks && (await askedFor(one.name)))) return one;
    }
    if (!asks) return null;
    note.before = way.mark(there); // what the user does not know is not asked about again
    await keep(key, note);
    return null;
  }

  /** Looks before something is sent. Nothing is, as long as the server may still be at work on the earlier one. */
  async function lookFirst(key: string, note: MyNote): Promise<Found<R> | null> {
    const there = await look(key, note);
    const left = note.until - Date.now();
    if (there) await forget(key);
    else if (left > 0 && left <= limitOf(note.input) + MINUTE) throw new UnsureError('wait'); // more is left when the clock was set back
    return there;
  }

  /** The form's last try, when another party has been chosen since. */
  async function lookForOther(key: string, form: object) {
    const of = parties.get(form);
    const other = of === undefined ? key : keyOf(of);
    if (other === key || forms.get(other) !== form) return;
    const note = await recall(other);
    const there = note && (await lookFirst(other, note));
    if (there) throw new UnsureError('earlier', there.record, note.input, false, there.what);
  }

  type Press = { form: object | null; me: string; finds: boolean };
  async function send(key: string, input: I, secret: S | undefined, { form, me, finds }: Press): Promise<A | R> {
    if (owner() !== me) throw new Error('another user has signed in'); // while it waited for its turn
    const text = JSON.stringify(input);
    const last = form && givenBack.get(form);
    if (form) givenBack.delete(form);
    if (last?.text === text) throw new UnsureError('earlier', last.record, input, true, last.what);
    const of = write.of(input);
    const ready = prepared;
    prepared = null; // after this write it is out of date
    let before: M | null | undefined;

    if (form && write.forOne) await lookForOther(key, form);
    const earlier = await recall(key);
    if (earlier) {
      const there = await lookFirst(key, earlier);
      if (there) {
        const same = JSON.stringify(earlier.input) === text && Date.now() - earlier.at < HOUR;
        const tried = forms.get(key);
        const anew = form && tried && form !== tried && !way.needsNone; // a state is reached, whoever asks for it
        if (same && !anew) {
          if (form && !way.needsNone) givenBack.set(form, { ...there, text });
          return there.record;
        }
        throw new UnsureError('earlier', there.record, earlier.input, form !== null && form === tried, there.what);
      }
      if (JSON.stringify(earlier.of) === JSON.stringify(of)) before = earlier.before;
    } else if (ready?.for === preparedFor(key, of) && Date.now() - ready.at < PREPARED) {
      before = await ready.before.catch(() => undefined);
    }
    if (finds) throw new ToldError(i18n.t('mobile.common.changed'));
    if (before === undefined) before = way.needsNone ? way.mark(null as T) : await readBefore(of);

    const start = Date.now();
    const most = limitOf(input);
    const note: MyNote = { of, input, before, at: start, until: start + most + MINUTE };
    forms.set(key, form);
    if (form) parties.set(form, of);
    await keep(key, note);
    if (owner() !== me) throw new Error('another user has signed in');
    try {
      const answer = await inTime(most, (signal) => write.send(input, signal, secret));
      await forget(key);
      return answer;
    } catch (e) {
      const refused = isRefusal(e);
      if (refused && (way.decides || !aboutState(e))) {
        await forget(key);
        throw e;
      }
      if (owner() !== me) throw e; // the note waits for who has sent it
      const late = isLate(e) || Date.now() - start >= most || (!refused && write.goesOn?.(input) === true);
      note.until = late ? Date.now() + MINUTE : 0;
      await keep(key, note);
      const there = await look(key, note, !refused).catch((unsure) => {
        if (!refused) throw unsure;
      });
      if (there || refused) await forget(key);
      if (there) return there.record;
      if (way.decides && !way.needsNone) await keep(key, { ...note, missed: true });
      throw late ? new UnsureError('wait') : e;
    }
  }

  /** One write for a party at a time. The same one pressed again is the same one. */
  function book(input: I, secret?: S): Promise<A | R> {
    const key = keyOf(write.of(input));
    const text = JSON.stringify(input);
    const last = running.get(key);
    if (last?.input === text) return last.result;
    const press = { form: pressing, me: owner(), finds: pressing !== null && finding.has(pressing) };
    const turn = last ? last.result.then(null, () => {}) : Promise.resolve();
    const result = turn
      .then(() => send(key, input, secret, press))
      .catch((e) => {
        if (e instanceof UnsureError) {
          e.settle = async (how) => {
            const there = await settle(write.of(input), how);
            e.settled = there?.input;
            return there !== null;
          };
          // A state can be looked up by anybody; money only by the press that was promised it, or the note is gone and that
          // press sends again.
          e.byPress = !way.needsNone;
        }
        throw e;
      })
      .finally(() => {
        if (running.get(key)?.result === result) running.delete(key);
      });
    running.set(key, { input: text, result });
    return result;
  }

  async function settle(of: P, { pressed } = { pressed: false }): Promise<{ input: I; record: R } | null> {
    const key = keyOf(of);
    if (pressing && forms.get(key) === pressing && !way.needsNone) return null;
    const note = await recall(key);
    if (!note || running.has(key)) return null;
    const there = await look(key, note, false).catch(() => null);
    if (!there || running.has(key)) return null; // the press that came meanwhile finds it, too
    if (!pressed) await forget(key);
    return { input: note.input, record: there.record };
  }

  return Object.assign(book, {
    /** Reads what is there while the form is being filled, so that the press takes no longer. */
    prepare: (of: P) => {
      const before = readBefore(of);
      before.catch(() => {}); // it is read again then
      prepared = { for: preparedFor(keyOf(of), of), at: Date.now(), before };
    },
    /**
     * For a screen that shows what is booked: what a lost answer had left open, once it is there. But no money or goods that
     * the form has sent which `pressedIn` names: who presses there again was promised that it is checked first.
     */
    settle: (of: P) => settle(of),
    /** What is known of a write with this input whose fate is open, for an outbox that takes it over. */
    unsettled: async (input: I) => {
      const note = await recall(keyOf(write.of(input)));
      return note && JSON.stringify(note.input) === JSON.stringify(input) ? note : null;
    },
    /** Together with storing it there: from then on its fate is no longer looked for here. */
    handOver: async (input: I, tx: Statements) => {
      const key = keyOf(write.of(input));
      held.delete(key);
      await tx.run('DELETE FROM meta WHERE key = ?', storedAs(key));
    },
  });
}
