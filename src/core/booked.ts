import { i18n } from '@/i18n/i18n';
import type { Amount } from './amount';
import { ApiError, del, isRefusal } from './api';
import { pathId } from './paths';
import { once, type Place, pressedForm, UnsureError, type Write } from './sendOnce';
import { useAuthStore } from './session';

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
 *   const save = () => form.act('save', () => takeAdvance(input), onSaved);
 *
 * It gives the server's answer, or the record that it found after a lost one (`changesTotals` and `changesState`: what
 * they read). Everything else it throws: a refusal, no answer when surely nothing was booked, and an `UnsureError`, whose
 * message `errorText` shows as it is. A screen that lists what is booked loads again after an `UnsureError`, then calls
 * `settle`, and reads once more if that has found something: what was open and shows there now no longer stands in the way
 * of the next one.
 */

type Named = { id: string | number; doc_no?: string | null; name?: string | null };

const written = (sum: number) => sum.toFixed(2).replace('.', i18n.language === 'en' ? '.' : ',');
/** The sum that a record or an input names, in manats unless it says otherwise; empty for none. */
const sumOf = (one: unknown, isMoney = true): string => {
  const { amount, currency = 'AZN', body } = Object(one);
  if (amount === undefined || amount === null) return body ? sumOf(body, isMoney) : '';
  if (!Number.isFinite(Number(amount))) return '';
  return written(Number(amount)) + (isMoney ? ` ${currency === 'AZN' ? '₼' : currency}` : '');
};
const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ');

/** A write that makes a record. Booked is a new one with the same content; one with other content is asked about. */
export const createsRecord = <I, P extends Place, A, R extends Named, S = undefined>(
  write: Write<I, P, A, S> & {
    /** The party's records, the newest at least. */
    list: (of: NoInfer<P>, signal: AbortSignal) => Promise<readonly R[]>;
    /** Whether it has the content sent. It may open the record, when the list does not show enough. */
    same: (row: NoInfer<R>, input: NoInfer<I>, signal: AbortSignal) => boolean | Promise<boolean>;
    /** The id of the user who made it, where the record tells: others' records don't count. */
    by?: (row: NoInfer<R>) => string | null | undefined;
    /** What the record is called, beside its `amount`; its number or name without this. With `forOne` also whose it is. */
    name?: (row: NoInfer<R>, input: NoInfer<I>) => string;
    /** That `amount` is no money, but days, say. */
    noMoney?: boolean;
    /**
     * For records that don't tell who made them, where several work on one thing, as on a guest's bill. A refusal then stands
     * though there is a new record with the same content, and one that comes after a failure is asked about: they may be a
     * colleague's.
     */
    decides?: boolean;
  },
) =>
  once(write, {
    decides: write.decides,
    read: write.list,
    mark: (rows: readonly R[]) => rows.map((row) => row.id),
    since: async (rows, before, input, signal) => {
      const me = useAuthStore.getState().claims?.sub;
      const known = new Set(before);
      const fresh = rows.filter((row) => !known.has(row.id) && (write.by?.(row) ?? me) === me);
      const found = (record: R, sure: boolean) => {
        const called = write.name?.(record, input) ?? record.doc_no ?? record.name;
        const sum = sumOf(record, !write.noMoney);
        return { record, sure, name: joined(called, sum), what: joined(called, sum || sumOf(input)) };
      };
      const same = await Promise.all(fresh.map((record) => write.same(record, input, signal)));
      const sure = same.includes(true);
      return fresh.filter((_, i) => same[i] === sure).map((record) => found(record, sure));
    },
  });

/**
 * The save of a form: changes the record with this id, or makes one. Pressed again after a lost answer, with something
 * changed meanwhile, it changes the record that the first press has made.
 */
export const savesRecord = <I, A, B>(
  create: (input: I) => Promise<A>,
  change: (id: string, input: I) => Promise<B>,
  /** Whether it can still be changed. Of one that can't the user learns that it is booked, and the next press makes another. */
  isOpen: (found: unknown) => boolean = () => true,
) => {
  const made = new WeakMap<object, string>(); // by form, until it is saved as it stands
  return async (id: string | null | undefined, input: I): Promise<A | B> => {
    const form = pressedForm() ?? {};
    const save = async () => {
      const there = id ?? made.get(form);
      if (there) return change(there, input);
      try {
        return await create(input);
      } catch (e) {
        if (!(e instanceof UnsureError && e.own && isOpen(e.found))) throw e;
        const found = String((e.found as Named).id);
        made.set(form, found);
        return change(found, input).catch((failure) => {
          throw isRefusal(failure) ? failure : e; // who gives up now should know what is there
        });
      }
    };
    const answer = await save();
    made.delete(form);
    return answer;
  };
};

type Totals = Record<string, number>;
const ABOUT = 0.0005;

type Goods = readonly { product_id?: string | null; qty: Amount }[];
const quantities = (lines: Goods) => {
  const all = new Map<string | null | undefined, number>();
  for (const { product_id, qty } of lines) all.set(product_id, (all.get(product_id) ?? 0) + Number(qty));
  return all;
};
/** Whether a document has the products that were sent, each in the same quantity, in whatever lines. */
export const sameGoods = (there: Goods | null | undefined, sent: Goods) => {
  const [a, b] = [quantities(there ?? []), quantities(sent)];
  return a.size === b.size && [...a].every(([id, qty]) => Math.abs(qty - (b.get(id) ?? Number.NaN)) < ABOUT);
};

/** A write that leaves no record of its own. Booked is what has changed the totals by just what was sent. */
export const changesTotals = <I, P extends Place, A, T, S = undefined>(
  write: Write<I, P, A, S> & {
    read: (of: NoInfer<P>, signal: AbortSignal) => Promise<T>;
    /** The figures by name or id. One that is missing counts as 0. */
    totals: (there: NoInfer<T>) => Totals;
    /** By how much the write changes them; less than 0 when they fall. */
    change: (input: NoInfer<I>) => Totals;
    /** What it is called, beside its `amount`. With `forOne` also whose it is. */
    name?: (input: NoInfer<I>) => string;
    /** Sums of money into which many write, so that an equal change may well be a colleague's: the user is asked. */
    shared?: boolean;
    /** As of `createsRecord`: a refusal stands, and an equal change that comes after a failure is asked about. */
    decides?: boolean;
  },
) =>
  once(write, {
    decides: write.decides,
    read: write.read,
    mark: write.totals,
    since: (there, before, input) => {
      const now = write.totals(there);
      const by = Object.entries(write.change(input)).filter(([, change]) => change !== 0);
      const changes = by.map(([name]) => (now[name] ?? 0) - (before[name] ?? 0));
      const what = joined(write.name?.(input), sumOf(input));
      if (by.length > 0 && by.every(([, change], i) => Math.abs(changes[i] - change) < ABOUT)) {
        const sums = by.map(([, change]) => sumOf({ amount: Math.abs(change) }, write.shared === true));
        const name = what || joined(...sums);
        return [{ record: there, sure: !write.shared, name, what }];
      }
      return changes.some((change) => Math.abs(change) >= ABOUT) ? [{ record: there, sure: false, what }] : [];
    },
  });

/** A write that moves a record on. Booked is the new state. */
export const changesState = <I, P extends Place, A, T, S = undefined>(
  write: Write<I, P, A, S> & {
    read: (of: NoInfer<P>, signal: AbortSignal) => Promise<T>;
    /** Whether the record is where the write takes it, with what was sent; null is one that is gone. */
    reached: (record: NoInfer<T> | null, input: NoInfer<I>) => boolean;
    /**
     * True where it matters who acted or on what terms, as with money, goods, pay, rights and approvals: a refusal then
     * stands though the record is there, since a colleague was quicker. False: whoever did it, it is done.
     */
    decides: boolean;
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

/** A deletion. Booked is that the record has left its list, whoever has deleted it. */
export const deletesRecord = <P extends { id: string }>(
  kind: string,
  /** The list that shows it. */
  list: (of: P, signal: AbortSignal) => Promise<readonly { id: string }[]>,
  /** The path to which the id belongs. */
  path: string,
) =>
  changesState({
    kind,
    decides: false,
    of: (record: P) => record,
    read: async (record, signal) => (await list(record, signal)).some(({ id }) => id === record.id),
    reached: (isThere) => !isThere,
    send: ({ id }, signal) => del<void>(`${path}/${pathId(id)}`, undefined, { signal }),
  });
