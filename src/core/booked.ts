import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { ApiError, copiesGiven, detailCode, isRefusal, NoAnswerError } from './api';
import type { Statements } from './db';
import { currentScope } from './scope';
import { useAuthStore } from './session';
import { dropStored, readStored, writeStored } from './stored';
import { timeLimit } from './timeLimit';

/*
 * Writes that carry no id of their own. When the answer is lost, nobody knows whether the server has booked them, and
 * sending them again could pay twice. Each such write is described once, with the way to see whether it is there:
 *
 *   export const takeAdvance = createsRecord({
 *     kind: 'customer_advance',
 *     of: (input: AdvanceInput) => input.customer_id,
 *     list: (customer, signal) => fetchPayments(customer, signal),
 *     same: (payment, input) => Number(payment.amount) === input.amount,
 *     send: (input, signal) => post<Payment>('/customer-payments', input, { signal }),
 *   });
 *
 * and the screen calls it like any other:
 *
 *   const save = () => run('save', async () => onSaved(await takeAdvance(input)));
 *
 * It gives the server's answer, or the record that it found after a lost one (`changesTotals` and `changesState`: what
 * they read). Everything else it throws: a refusal, no answer when surely nothing was booked, and an `UnsureError`, whose
 * message `errorText` shows as it is. A screen that lists what is booked loads again after an `UnsureError`, and calls
 * `settle` when it loads: what was open and shows there now no longer stands in the way of the next one.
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

export class UnsureError extends Error {
  constructor(
    readonly reason: Reason,
    /** For "earlier": what is booked, and what was sent. */
    readonly found: unknown = null,
    readonly sent: unknown = null,
  ) {
    super(i18n.t(`mobile.common.booked.${reason}`));
    this.name = '';
  }
}

/** The party or record that a write is about. What else is needed to look (a first day, say) stands beside its id. */
type Place = string | { id: string };
type Write<I, P extends Place, A, S> = {
  /** The name of the write in the phone's notes, such as "customer_advance". */
  kind: string;
  of: (input: I) => P;
  /** The input is kept on the phone until the write is settled. A passcode, PIN or approval therefore comes as `secret`. */
  send: (input: I, signal: AbortSignal, secret: S | undefined) => Promise<A>;
  /** How long the server may take, when 30 seconds don't do. */
  limit?: number;
};

/** Something that is there now and was not before. `sure`: it is what was sent; otherwise the user is asked. */
type Found<R> = { record: R; sure: boolean; name?: string | null };
/** How to look: what is there, what of it is kept for the comparison, and what has come since. */
type Way<I, P, T, M, R> = {
  read: (of: P, signal: AbortSignal) => Promise<T>;
  mark: (there: T) => M;
  /** Only the answer counts: nothing has to be known from before. */
  needsNone?: boolean;
  /** As of `changesState`. */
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
  /** It is not sent again before this time. */
  until: number;
  /** The user knows that it may be booked and that the app can't tell. */
  told?: boolean;
};

const owner = () => `${currentScope()}|${useAuthStore.getState().claims?.sub}`;
const STATE_CODE = /^(invalid_state|not_draft|already_)/;
/** A conflict, or a record that is gone: what an earlier try has done can be the reason. */
const aboutState = (e: ApiError) => [404, 409, 410].includes(e.status) || STATE_CODE.test(detailCode(e.detail) ?? '');
const isLate = (e: unknown) => e instanceof ApiError && [408, 504].includes(e.status);

/** Ends in time also when the work does not listen to its signal. */
const inTime = <T>(ms: number, work: (signal: AbortSignal) => Promise<T>) =>
  new Promise<T>((resolve, reject) => {
    timeLimit(ms, (signal) => {
      signal.addEventListener('abort', () => reject(new NoAnswerError('the time is up')));
      return work(signal);
    }).then(resolve, reject);
  });

/** The server's own word: a copy that the phone has kept proves nothing. */
const fromServer = <T>(work: (signal: AbortSignal) => Promise<T>) =>
  inTime(LOOK, async (signal) => {
    const copies = copiesGiven();
    const there = await work(signal);
    if (copiesGiven() !== copies) throw new NoAnswerError('only a copy came');
    return there;
  });

/** Whether this is what was sent. Who does not want to decide yet sends nothing. */
const askedFor = (name?: string | null) =>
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
/** Tells which form the writes come from that `work` starts: the same content from another form is another write. */
export function pressedIn<T>(form: object, work: () => T): T {
  pressing = form;
  try {
    return work();
  } finally {
    pressing = null;
  }
}

function once<I, P extends Place, A, S, T, M, R>(write: Write<I, P, A, S>, way: Way<I, P, T, M, R>) {
  type MyNote = Note<I, P, M>;
  const { kind, limit = SEND } = write;
  const running = new Map<string, { input: string; result: Promise<A | R> }>();
  let prepared: { for: string; at: number; before: Promise<M | null> } | null = null;
  const forms = new Map<string, object | null>(); // where the last try came from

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
      return way.mark(await fromServer((signal) => way.read(of, signal)));
    } catch (e) {
      if (e instanceof ApiError && e.status === 403) return null;
      throw e;
    }
  };
  const preparedFor = (key: string, of: P) => key + JSON.stringify(of);

  /** Looks for what was sent. Null: it is not there. */
  async function look(key: string, note: MyNote, asks = true): Promise<{ record: R } | null> {
    const { of, input, before } = note;
    const hidden = async () => {
      await keep(key, { ...note, told: true });
      return new UnsureError('maybe');
    };
    if (before === null) throw await hidden();
    let there: T;
    let found: Found<R>[];
    try {
      there = await fromServer((signal) => way.read(of, signal));
      found = await fromServer(async (signal) => way.since(there, before, input, signal));
    } catch (e) {
      throw isRefusal(e) ? await hidden() : new UnsureError('unknown');
    }
    for (const { record, sure, name } of found) {
      if (sure || (asks && (await askedFor(name)))) return { record };
    }
    if (!asks) return null;
    note.before = way.mark(there); // what the user does not know is not asked about again
    await keep(key, note);
    return null;
  }

  async function send(key: string, input: I, secret: S | undefined, form: object | null): Promise<A | R> {
    const me = owner();
    const of = write.of(input);
    const ready = prepared;
    prepared = null; // after this write it is out of date
    let before: M | null | undefined;

    const earlier = await recall(key);
    if (earlier && !earlier.told) {
      const there = await look(key, earlier);
      if (there) {
        await forget(key);
        const same = JSON.stringify(earlier.input) === JSON.stringify(input) && Date.now() - earlier.at < HOUR;
        const tried = forms.get(key);
        const anew = form && tried && form !== tried && !way.needsNone; // a state is reached, whoever asks for it
        if (same && !anew) return there.record;
        throw new UnsureError('earlier', there.record, earlier.input);
      }
      const left = earlier.until - Date.now();
      if (left > 0 && left <= limit + MINUTE) throw new UnsureError('wait'); // more is left when the clock was set back
      if (JSON.stringify(earlier.of) === JSON.stringify(of)) before = earlier.before;
    } else if (ready?.for === preparedFor(key, of) && Date.now() - ready.at < PREPARED) {
      before = await ready.before.catch(() => undefined);
    }
    if (before === undefined) before = way.needsNone ? way.mark(null as T) : await readBefore(of);

    const start = Date.now();
    const note: MyNote = { of, input, before, at: start, until: start + limit + MINUTE };
    forms.set(key, form);
    await keep(key, note);
    if (owner() !== me) throw new Error('another user has signed in');
    try {
      const answer = await inTime(limit, (signal) => write.send(input, signal, secret));
      await forget(key);
      return answer;
    } catch (e) {
      const refused = isRefusal(e);
      if (refused && (way.decides || !aboutState(e))) {
        await forget(key);
        throw e;
      }
      if (owner() !== me) throw e; // the note waits for who has sent it
      const late = isLate(e) || Date.now() - start >= limit;
      note.until = late ? Date.now() + MINUTE : 0;
      await keep(key, note);
      const there = await look(key, note, !refused).catch((unsure) => {
        if (!refused) throw unsure;
      });
      if (there || refused) await forget(key);
      if (there) return there.record;
      throw late ? new UnsureError('wait') : e;
    }
  }

  /** One write for a party at a time. The same one pressed again is the same one. */
  function book(input: I, secret?: S): Promise<A | R> {
    const key = keyOf(write.of(input));
    const text = JSON.stringify(input);
    const last = running.get(key);
    if (last?.input === text) return last.result;
    const form = pressing;
    const turn = last ? last.result.then(null, () => {}) : Promise.resolve();
    const result = turn
      .then(() => send(key, input, secret, form))
      .finally(() => {
        if (running.get(key)?.result === result) running.delete(key);
      });
    running.set(key, { input: text, result });
    return result;
  }

  return Object.assign(book, {
    /** Reads what is there while the form is being filled, so that the press takes no longer. */
    prepare: (of: P) => {
      const before = readBefore(of);
      before.catch(() => {}); // it is read again then
      prepared = { for: preparedFor(keyOf(of), of), at: Date.now(), before };
    },
    /** For a screen that shows what is booked: what a lost answer had left open, once it is there. */
    settle: async (of: P): Promise<{ input: I; record: R } | null> => {
      const key = keyOf(of);
      const note = await recall(key);
      if (!note || note.told || running.has(key)) return null;
      const there = await look(key, note, false).catch(() => null);
      if (!there || running.has(key)) return null; // the press that came meanwhile finds it, too
      await forget(key);
      return { input: note.input, record: there.record };
    },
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

type Named = { id: string | number; doc_no?: string | null; name?: string | null };

/** A write that makes a record. Booked is a new one with the same content; one with other content is asked about. */
export const createsRecord = <I, P extends Place, A, R extends Named, S = undefined>(
  write: Write<I, P, A, S> & {
    /** The party's records, the newest at least. */
    list: (of: NoInfer<P>, signal: AbortSignal) => Promise<readonly R[]>;
    /** Whether it has the content sent. It may open the record, when the list does not show enough. */
    same: (row: NoInfer<R>, input: NoInfer<I>, signal: AbortSignal) => boolean | Promise<boolean>;
    /** The id of the user who made it, where the record tells: others' records don't count. */
    by?: (row: NoInfer<R>) => string | null | undefined;
    /** What the record is called in the question; its number or name without this. */
    name?: (row: NoInfer<R>) => string;
  },
) =>
  once(write, {
    read: write.list,
    mark: (rows: readonly R[]) => rows.map((row) => row.id),
    since: async (rows, before, input, signal) => {
      const me = useAuthStore.getState().claims?.sub;
      const known = new Set(before);
      const fresh = rows.filter((row) => !known.has(row.id) && (write.by?.(row) ?? me) === me);
      for (const record of fresh) if (await write.same(record, input, signal)) return [{ record, sure: true }];
      return fresh.map((record) => ({
        record,
        sure: false,
        name: write.name?.(record) ?? record.doc_no ?? record.name,
      }));
    },
  });

/**
 * The save of a form: changes the record with this id, or makes one. Pressed again after a lost answer, with something
 * changed meanwhile, it changes the record that the first press has made.
 */
export const savesRecord = <I, A, B>(
  create: (input: I) => Promise<A>,
  change: (id: string, input: I) => Promise<B>,
) => {
  const tried = new WeakMap<object, string | null>(); // forms, with what is known to be made by them
  return async (id: string | null | undefined, input: I): Promise<A | B> => {
    const form = pressing ?? {};
    const save = async () => {
      const there = id ?? tried.get(form);
      if (there) return change(there, input);
      try {
        return await create(input);
      } catch (e) {
        const own = tried.has(form) && e instanceof UnsureError && e.reason === 'earlier';
        const made = own ? String((e.found as Named).id) : null;
        tried.set(form, made);
        if (!made) throw e;
        return change(made, input);
      }
    };
    const answer = await save();
    tried.delete(form);
    return answer;
  };
};

type Totals = Record<string, number>;
const ABOUT = 0.0005;

/** A write that leaves no record of its own. Booked is what has changed the totals by just what was sent. */
export const changesTotals = <I, P extends Place, A, T, S = undefined>(
  write: Write<I, P, A, S> & {
    read: (of: NoInfer<P>, signal: AbortSignal) => Promise<T>;
    /** The figures by name or id. One that is missing counts as 0. */
    totals: (there: NoInfer<T>) => Totals;
    /** By how much the write changes them; less than 0 when they fall. */
    change: (input: NoInfer<I>) => Totals;
  },
) =>
  once(write, {
    read: write.read,
    mark: write.totals,
    since: (there, before, input) => {
      const now = write.totals(there);
      const by = Object.entries(write.change(input)).filter(([, change]) => change !== 0);
      const changes = by.map(([name]) => (now[name] ?? 0) - (before[name] ?? 0));
      const sure = by.length > 0 && by.every(([, change], i) => Math.abs(changes[i] - change) < ABOUT);
      return sure || changes.some((change) => Math.abs(change) >= ABOUT) ? [{ record: there, sure }] : [];
    },
  });

/** A write that moves a record on. Booked is the new state, whoever has brought it about. */
export const changesState = <I, P extends Place, A, T, S = undefined>(
  write: Write<I, P, A, S> & {
    read: (of: NoInfer<P>, signal: AbortSignal) => Promise<T>;
    /** Whether the record is where the write takes it; null is one that is gone. */
    reached: (record: NoInfer<T> | null, input: NoInfer<I>) => boolean;
    /** A refusal stands though the record is there: a colleague was quicker, and may have decided on other terms. */
    decides?: boolean;
  },
) =>
  once(write, {
    needsNone: true,
    decides: write.decides,
    read: (of, signal) =>
      write.read(of, signal).catch((e): null => {
        if (e instanceof ApiError && [404, 410].includes(e.status)) return null;
        throw e;
      }),
    mark: () => true,
    since: (record: T | null, _, input) => (write.reached(record, input) ? [{ record, sure: true }] : []),
  });
