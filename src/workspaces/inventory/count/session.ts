import { createStore } from 'zustand/vanilla';
import { type ApiError, isRefusal } from '@/core/api';
import { queue } from '@/core/queue';
import { onOtherCompany, sameCompany } from '@/core/stored';
import { within } from '@/core/timeLimit';
import { roundQty } from '@/ui/numbers';
import { cancelCount, getCount, postCount, type StockCount, saveCountLines } from '../counts';
import { dropKept, dropOtherCopies, type KeptHead, type KeptRow, keepRows, readKept } from './kept';
import { merge } from './merge';
import { type CountRow, countedOf, figure, isBlank, missingReasons, parseNum, rowDiff, toLines, unitsOf } from './rows';

/*
 * A count while it is being filled. Whatever changes is on the phone after a moment and with the server a little later;
 * a screen that is left, a dead spot and the end of the app change nothing about that. The screen reads the store field
 * by field and each row reads its own record: a keystroke among 5,000 rows draws one.
 */

export type CountItem = Pick<CountRow, 'product_id' | 'name' | 'unit' | 'barcode'>;

export type CountState = {
  /** As the server answered last, without its lines. */
  count: StockCount | null;
  loading: boolean;
  loadError: unknown;
  /** The products in the count, the one added last first. */
  order: readonly string[];
  /** Changed in place; a changed record is a new object. */
  records: Map<string, KeptRow>;
  /** What has been counted, all products together. */
  units: number;
  save: 'idle' | 'saving' | 'saved' | 'error';
  /** Why the server did not take the last save, if it said so. */
  refusal: ApiError | null;
  /** The day chosen in the date field, else empty. */
  date: string;
  /** The products whose rows stand out: the one counted last, or those whose stock has changed. */
  marked: readonly string[];
  /** The reason typed for all rows that have none; it is sent with the post. */
  reason: string;
  /** Scanned, and not in the count. */
  codes: readonly string[];
  /** It is being posted or cancelled: nothing more gets into it. */
  closing: boolean;
  /** Counted on this phone, while the server holds what somebody else has counted, or takes nothing any more. */
  left: readonly CountRow[];
};

/** What has to be saved before a post is not with the server. */
export class NotSavedError extends Error {}
/** Goods have come or gone since they were counted: a difference would be booked that nobody has seen. */
export class StockChangedError extends Error {}

const isAboutState = ({ status, code = '' }: ApiError) =>
  [404, 409, 410].includes(status) || /state|draft|already/.test(code);

const withOne = (known: (number | null)[], one: number | null) => (known.includes(one) ? known : [...known, one]);

const KEEP = 300;
const SAVE = 600;
/** Each save sends the whole count, 0.4 MB for 5,000 rows: a long one waits for a longer pause. */
const pauseOf = (rows: number) => Math.max(SAVE, 2 * rows);
const LONGEST = 30_000;
const OPEN = 5000; // then the phone's copy opens
const JUST = 60_000; // counted just now

export type CountSession = ReturnType<typeof makeSession>;

function makeSession(id: string) {
  const records = new Map<string, KeptRow>();
  const store = createStore<CountState>(() => ({
    count: null,
    loading: true,
    loadError: null,
    order: [],
    records,
    units: 0,
    save: 'idle',
    refusal: null,
    date: '',
    marked: [],
    reason: '',
    codes: [],
    closing: false,
    left: [],
  }));
  const { getState: now, setState: set } = store;
  const rowOf = (product: string) => records.get(product)?.row ?? null;
  const rows = () => now().order.map((product) => rowOf(product) as CountRow);

  // ---------------------------------------------------------------- on the phone

  const check = sameCompany();
  const inTurn = queue();
  const changed = new Set<string>();
  let whole = false; // every row of the count is on the phone
  let dateSent = '';
  let keeping: ReturnType<typeof setTimeout> | undefined;
  let pause = KEEP;

  function head(): KeptHead {
    const { count, date, codes } = now();
    return { count: whole ? count : null, date: date === dateSent ? '' : date, codes };
  }
  /** The next save sends the row as it is now: should the answer get lost, the phone knows that quantity for its own. */
  function kept(product: string): KeptRow | null {
    const record = records.get(product);
    if (!record?.known) return record ?? null;
    const { row, known } = record;
    return { ...record, known: withOne(known, row && countedOf(row)) };
  }
  function keepNow(): Promise<void> {
    clearTimeout(keeping);
    keeping = undefined;
    const products = [...changed];
    changed.clear();
    return inTurn(async () => {
      if (now().count?.status !== 'draft') return;
      check();
      const start = Date.now();
      const all = products.map((product): [string, KeptRow | null] => [product, kept(product)]);
      await keepRows(id, all, head());
      pause = Math.max(KEEP, 4 * (Date.now() - start)); // a slow phone has barcodes to look up, too
    }).catch(() => {
      for (const product of products) changed.add(product); // together with the next ones
    });
  }
  function keepSoon(product?: string) {
    if (product) changed.add(product);
    keeping ??= setTimeout(keepNow, pause);
  }

  /** Changes a row, or takes it out of the count; the server does not know of it yet. */
  function put(product: string, row: CountRow | null, more: Partial<CountState> = {}, at?: number) {
    const old = records.get(product);
    const before = old?.row ?? null;
    const known = old?.known ?? [before && countedOf(before)];
    records.set(product, { row, at: at ?? old?.at ?? 0, known });
    set({ units: now().units + parseNum(row?.qty ?? '') - parseNum(before?.qty ?? ''), ...more });
    keepSoon(product);
    scheduleSave();
  }

  // ---------------------------------------------------------------- to the server

  let timer: ReturnType<typeof setTimeout> | undefined;
  let waitsSince = 0;
  let saveChain = Promise.resolve(true);
  let next: Promise<boolean> | null = null; // a save whose turn has not come: it sends all that is there by then
  let saveLocked = false;
  let loaded = false;
  let heard = ''; // the lines as the server has told them last

  function scheduleSave() {
    if (timer) clearTimeout(timer);
    else waitsSince = Date.now();
    const left = Math.max(0, waitsSince + LONGEST - Date.now());
    timer = setTimeout(saveNow, Math.min(pauseOf(records.size), left));
  }

  /** Saves as soon as the save under way is over; true when the server has taken it. */
  function saveNow(): Promise<boolean> {
    clearTimeout(timer);
    timer = undefined;
    next ??= saveChain = saveChain.then(() => {
      next = null;
      return save();
    });
    return next;
  }

  const isOpen = () => !saveLocked && now().count?.status === 'draft';

  async function save(): Promise<boolean> {
    if (!isOpen()) return false;
    set({ save: 'saving', refusal: null });
    try {
      await load(); // a save replaces all lines: also those that somebody else has counted meanwhile
      if (!isOpen()) return false;
      await send();
      set({ save: 'saved' });
      return true;
    } catch (e) {
      const refusal = isRefusal(e) ? e : null;
      set({ save: 'error', refusal });
      if (refusal && isAboutState(refusal)) await load().catch(() => {}); // somebody may have closed the count
      return false;
    }
  }

  async function send() {
    const { count, date } = now();
    const lines = toLines(rows());
    const sent = [...records].filter(([, { known }]) => known !== null);
    if (changed.size > 0) await keepNow();
    for (const [product, { row }] of sent) {
      const record = records.get(product);
      if (record?.known) records.set(product, { ...record, known: withOne(record.known, row && countedOf(row)) });
    }
    check();
    const answer = await saveCountLines(id, lines, count ?? undefined, date || undefined);
    heard = linesOf(answer);
    dateSent = date;
    for (const [product, { row }] of sent) {
      const record = records.get(product);
      if (!record) continue;
      if (record.row !== row) records.set(product, { ...record, known: [row && countedOf(row)] });
      else if (row) records.set(product, { ...record, known: null });
      else records.delete(product);
      keepSoon(product);
    }
    for (const line of answer.lines ?? []) {
      const record = records.get(line.product_id);
      const system = figure(line.system_qty);
      if (record?.row && record.row.system !== system)
        records.set(line.product_id, { ...record, row: { ...record.row, system } });
    }
    set({ count: headOf(answer) });
  }

  /** The screen or the app is left: what waits is sent at once, and what has failed is tried again. */
  function flushPending() {
    if (keeping) keepNow();
    if (timer || now().save === 'error') saveNow();
  }

  // ---------------------------------------------------------------- opening

  const headOf = (count: StockCount): StockCount => ({ ...count, lines: undefined });
  const linesOf = ({ lines }: StockCount) =>
    JSON.stringify(lines?.map(({ product_id, counted_qty, reason }) => [product_id, counted_qty, reason]));

  function show(all: [string, KeptRow][], more: Partial<CountState>) {
    records.clear();
    for (const [product, record] of all) records.set(product, record);
    const order = [...records].filter(([, { row }]) => row).sort(([, a], [, b]) => b.at - a.at);
    set({
      order: order.map(([product]) => product),
      units: unitsOf(order.map(([, { row }]) => row as CountRow)),
      ...more,
    });
  }

  /** Reads the count from the server; what it does not know yet stays. */
  async function load(stored: Iterable<[string, KeptRow]> = []) {
    const count = await getCount(id);
    const lines = linesOf(count);
    if (loaded && count.status === 'draft' && lines === heard) return;
    heard = lines;
    const { all, left } = merge(count, new Map([...stored, ...records]));
    show([...all], { count: headOf(count), left: left.length > 0 ? left : now().left });
    loaded = true;
    if (count.status === 'draft') keepAll();
    else if (left.length === 0) await dropKept(id).catch(() => {});
  }

  /** The whole count goes onto the phone, so that a dead spot can't keep it closed. */
  function keepAll() {
    for (const product of records.keys()) changed.add(product);
    whole = true;
    keepNow();
    inTurn(() => dropOtherCopies(id)).catch(() => {});
  }

  /** Reads the count, from the phone when the server does not answer. */
  async function open() {
    undone.length = 0;
    set({ loading: true, loadError: null, marked: [] });
    const { head: kept, rows: stored } = await inTurn(() => readKept(id)).catch(() => ({
      head: null,
      rows: new Map(),
    }));
    const { date, codes } = now();
    set({ date: date || (kept?.date ?? ''), codes: codes.length > 0 ? codes : (kept?.codes ?? []) });
    const loading = load(stored).then(() => {
      const unsent = now().date !== dateSent || [...records.values()].some(({ known }) => known);
      if (unsent) saveNow();
      return true;
    });
    try {
      const answered = kept?.count ? await within(OPEN, loading) : await loading;
      if (!answered) throw new Error('no answer yet');
    } catch (e) {
      if (isRefusal(e) || !kept?.count) set({ loadError: e });
      else if (!loaded) {
        whole = true;
        show([...stored, ...records], { count: kept.count, save: 'error' });
      }
    }
    set({ loading: false });
  }

  // ---------------------------------------------------------------- what the clerk does

  const undone: { product_id: string; delta: number }[] = []; // newest last
  let top = Date.now();

  /** Nobody can tell what is counted of the product: nothing can be added to that. */
  const isUnreadable = (product: string) => {
    const qty = rowOf(product)?.qty ?? '';
    return qty.trim() !== '' && isBlank(qty);
  };

  /** Adds to what is counted of a product and gives the new total; null when the quantity typed there can't be read. */
  function addToCount(item: CountItem, delta: number): number | null {
    const { product_id } = item;
    const row = rowOf(product_id);
    if (isUnreadable(product_id)) return null;
    const total = roundQty(parseNum(row?.qty ?? '') + delta);
    const order = [product_id, ...now().order.filter((one) => one !== product_id)];
    top = Math.max(top + 1, Date.now());
    undone.push({ product_id, delta });
    const counted = { ...(row ?? { ...item, system: null, reason: '' }), qty: String(total) };
    put(product_id, counted, { order, marked: [product_id] }, top);
    return total;
  }

  /** Takes the last addition back; gives the row that it was in, or null when there is none. */
  function undoLast(): CountRow | null {
    const last = undone.pop();
    const row = last && rowOf(last.product_id);
    if (!row || isUnreadable(row.product_id)) return null;
    const { product_id } = row;
    const qty = roundQty(parseNum(row.qty) - last.delta);
    if (qty > 0) put(product_id, { ...row, qty: String(qty) }, { marked: [] });
    else put(product_id, null, { marked: [], order: now().order.filter((one) => one !== product_id) });
    return row;
  }

  const change = (product: string, part: Partial<CountRow>) => {
    const row = rowOf(product);
    if (row) put(product, { ...row, ...part });
  };

  /** The server has all, or the post stops. */
  async function mustSave() {
    if (!(await saveNow())) throw new NotSavedError();
  }

  /**
   * The same before a post. Each save tells anew what is in stock: the differences must still be those that showed. What has
   * just been counted has shown none yet; what was counted in a dead spot should.
   */
  async function mustSaveAs(shown: readonly CountRow[]) {
    const before = new Map(shown.map((row) => [row.product_id, row]));
    const { left } = now();
    await mustSave();
    const gaveWay = now().left === left ? [] : now().left;
    const isSeen = (row: CountRow) => {
      const old = before.get(row.product_id);
      if (!old || countedOf(old) !== countedOf(row)) return false; // somebody else has counted it
      return old.system === null
        ? Date.now() - (records.get(row.product_id)?.at ?? 0) < JUST
        : old.system === row.system;
    };
    const changed = new Set(
      [...rows().filter((row) => rowDiff(row) && !isSeen(row)), ...gaveWay].map((row) => row.product_id),
    );
    if (changed.size === 0) return;
    set({ marked: [...changed], order: [...changed, ...now().order.filter((product) => !changed.has(product))] });
    throw new StockChangedError();
  }

  /** Runs what ends the count; no save comes in between. */
  async function close(work: (id: string) => Promise<StockCount>): Promise<StockCount> {
    saveLocked = true;
    try {
      const count = await work(id);
      set({ count: headOf(count), left: [] });
      await inTurn(() => dropKept(id)).catch(() => {});
      return count;
    } catch (e) {
      saveLocked = false;
      throw e;
    }
  }

  /** Nobody changes the count meanwhile, also who has left its screen and come back. */
  const locked =
    <A extends unknown[]>(work: (...given: A) => Promise<StockCount>) =>
    async (...given: A): Promise<StockCount> => {
      set({ closing: true });
      return work(...given).finally(() => set({ closing: false }));
    };

  return {
    store,
    open,
    rows,
    rowOf,
    isUnreadable,
    addToCount,
    undoLast,
    flushPending,
    saveNow,
    setQty: (product: string, text: string) => change(product, { qty: text.replace(/[^0-9.,]/g, '') }),
    setRowReason: (product: string, reason: string) => change(product, { reason }),
    setDate(date: string) {
      set({ date });
      keepSoon();
      scheduleSave();
    },
    setReason: (reason: string) => set({ reason }),
    /** What has been scanned and is not in the count yet: it stays on the phone, too. */
    setCodes(codes: readonly string[]) {
      set({ codes });
      keepSoon();
    },
    forgetLeft() {
      set({ left: [] });
      if (now().count?.status !== 'draft') dropKept(id).catch(() => {});
    },
    /** Saves, gives the common reason to the differences that have none, and books them as they were `shown`. */
    post: locked(async (shown: readonly CountRow[] = rows()) => {
      await mustSaveAs(shown);
      const reason = now().reason.trim();
      const missing = reason ? missingReasons(rows()) : [];
      if (missing.length > 0) {
        for (const row of missing) change(row.product_id, { reason });
        await mustSaveAs(shown);
      }
      return close(postCount);
    }),
    cancel: locked(async () => {
      await saveNow();
      return close(cancelCount);
    }),
  };
}

const sessions = new Map<string, CountSession>();
onOtherCompany(() => sessions.clear());

/** The count with this id. One that has work left lives on after its screen, and is found again. */
export function countSession(id: string): CountSession {
  const known = sessions.get(id);
  if (known) return known;
  for (const [one, { store }] of sessions) {
    const { save, closing } = store.getState();
    if (save !== 'error' && !closing) sessions.delete(one);
  }
  const session = makeSession(id);
  sessions.set(id, session);
  return session;
}
