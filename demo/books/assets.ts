import { lockOf } from '../accounting/closing';
import { day, dec, groups, now, type Row, refuse, round2, sum, timeOf, uuid } from '../kit';

// What the company owns for long: buildings, machines, cars. Schedule, run, reports, tax book and ledger are worked out from
// the cards and what has moved their value:
//
//   assets.move(card, { date, kind: 'add', cost: 300 });        // "add", "dep" of a month, or "disp" when it leaves
//   assets.tell(card, 'modernisation', date, { by, after });     // what the card's history shows
//   assets.post({ date, memo, by, lines: [['1110', 300], ['113', -300]] }); // into the journal; below 0 is credit
//   assets.cost(card); assets.worn(card); assets.worth(card);    // cost, accumulated depreciation, net value
//   assets.plan(card);                                           // its months, posted and planned
//
// Months are texts YYYY-MM. The first reader has the story told (`begin`).

export type Assets = ReturnType<typeof makeAssets>;

/** The ledger's accounts. */
export const ACCOUNTS = {
  cost: '1110',
  worn: '1120',
  waiting: '113',
  expense: '721.5',
  gain: '611.5',
  loss: '731.3',
  reserve: '304',
};

export const monthOf = (date: string) => date.slice(0, 7);
export function shift(month: string, n: number): string {
  const count = Number(month.slice(0, 4)) * 12 + Number(month.slice(5, 7)) - 1 + n;
  return `${Math.floor(count / 12)}-${String((count % 12) + 1).padStart(2, '0')}`;
}
export const lastDay = (month: string) =>
  new Date(Date.UTC(Number(month.slice(0, 4)), Number(month.slice(5, 7)), 0)).toISOString().slice(0, 10);

type Move = { date: string; kind: 'add' | 'dep' | 'disp'; cost?: number; worn?: number; month?: string; run?: string };
type Told = { by?: string | null; note?: string | null; entry?: Row | null; before?: object; after?: object };
type Entry = {
  date: string;
  memo: string;
  by?: string | null;
  doc_no?: string;
  lines: [code: string, amount: number][];
};
export type Month = { period: string; amount: number; worn: number; nbv: number; posted: boolean };

export function makeAssets(tables: Record<string, Row[]>) {
  let story: (() => void) | null = null;
  const state = { cards: [] as Row[], runs: [] as Row[], disposals: [] as Row[], repairs: [] as Row[] };
  /** Entries of the story: they join the journal when that is first read. */
  const early: Row[] = [];
  let telling = false;
  function known() {
    const tell = story;
    story = null;
    if (!tell) return state;
    telling = true;
    tell();
    telling = false;
    return state;
  }

  const moves = (card: Row): Move[] => card.moves;
  const total = (card: Row, of: 'cost' | 'worn', until = '9999') =>
    round2(
      sum(
        moves(card).filter((one) => one.kind !== 'disp' && one.date <= until),
        (one) => one[of] ?? 0,
      ),
    );
  const cost = (card: Row, until?: string) => total(card, 'cost', until);
  const worn = (card: Row, until?: string) => total(card, 'worn', until);
  const worth = (card: Row, until?: string) => round2(cost(card, until) - worn(card, until));
  const isGone = (card: Row) => ['sold', 'written_off'].includes(card.status);
  const salvage = (card: Row) =>
    card.salvage ?? round2((cost(card) * Number(categoryOf(card)?.salvage_pct ?? 0)) / 100);
  const categoryOf = (card: Row) => tables.assetCategories.find((one) => one.id === card.category_id);

  /** The months in which it loses value: paused ones are left out and come at the end. */
  function months(card: Row): string[] {
    const list: string[] = [];
    if (!card.depreciation_start) return list;
    const pauses = card.pauses as { from: string; to: string | null }[];
    const end = [card.end, ...pauses.filter((one) => !one.to).map((one) => shift(one.from, -1))]
      .filter(Boolean)
      .sort()[0];
    for (let month = monthOf(card.depreciation_start); list.length < card.useful_life_months; month = shift(month, 1)) {
      if (end && month > end) break;
      if (!pauses.some((one) => month >= one.from && one.to && month <= one.to)) list.push(month);
    }
    return list;
  }
  /** The posted months as they are; what is left is spread over the others, and the last one takes the rest. */
  function plan(card: Row): Month[] {
    const booked = new Map(
      groups(moves(card).filter((one) => one.kind === 'dep') as unknown as Row[], (one) => one.month).map(
        ([month, some]) => [month, sum(some, (one) => one.worn)],
      ),
    );
    const list = months(card);
    let open = card.useful_life_months - list.filter((month) => booked.has(month)).length;
    let rest = round2(worth(card) - salvage(card));
    // Each month is like the last one, as long as only the roundings make a difference.
    const last = booked.get([...booked.keys()].sort().at(-1) as string) ?? 0;
    const goesOn = Math.abs(rest - last * open) <= 0.01 * card.useful_life_months;
    const each = open === 0 ? 0 : goesOn ? last : round2(rest / open);
    const { method, declining_factor } = { ...categoryOf(card), ...(card.method && { method: card.method }) } as Row;
    let gone = worn(card) - sum([...booked.values()], Number);
    return list.map((period) => {
      const posted = booked.has(period);
      const now = cost(card, posted ? lastDay(period) : undefined); // what was added later has not changed what is posted
      const falling = ((now - gone) * Number(declining_factor ?? 2)) / card.useful_life_months;
      const usual = method === 'declining' ? Math.min(rest, round2(falling)) : each;
      const amount = posted ? (booked.get(period) as number) : Math.max(0, open === 1 ? rest : usual);
      if (!posted) {
        open -= 1;
        rest = round2(rest - amount);
      }
      gone = round2(gone + amount);
      return { period, amount, worn: gone, nbv: round2(now - gone), posted };
    });
  }
  /** What is still to be posted up to a month. */
  const due = (card: Row, until: string) =>
    plan(card).filter((one) => !one.posted && one.period <= until && one.amount > 0);

  const lineOf = (id: string, n: number, code: string, amount: number): Row => {
    const account = tables.accounts.find((one) => one.code === code || one.id === code) as Row;
    return {
      id: `${id}.${n}`,
      account_id: account.id,
      account_code: account.code,
      account_name: account.name,
      debit: dec(Math.max(0, amount)),
      credit: dec(Math.max(0, -amount)),
      description: null,
      dims: [],
    };
  };
  let entries = 0;

  return {
    /** How the company has come to what it owns; told when somebody first asks. */
    begin: (tell: () => void) => {
      story = tell;
    },
    cards: () => known().cards,
    runs: () => known().runs,
    disposals: () => known().disposals,
    repairs: () => known().repairs,
    earlyEntries: () => (known(), early),
    /** The month that is posted next; without a posting the first in which something loses value. */
    nextRun(): string {
      const { cards, runs } = known();
      const last = runs
        .map((one) => one.month)
        .sort()
        .at(-1);
      const starts = cards.flatMap((card) => card.depreciation_start ?? []).sort();
      return last ? shift(last, 1) : monthOf(starts[0] ?? day());
    },
    cost,
    worn,
    worth,
    salvage,
    isGone,
    categoryOf,
    plan,
    due,
    /** The amount of the month that comes next. */
    monthly: (card: Row) => plan(card).find((one) => !one.posted)?.amount ?? 0,
    move(card: Row, move: Move) {
      card.moves.push(move);
    },
    tell(card: Row, type: string, date: string, { by = null, note = null, entry, before, after }: Told = {}) {
      card.events.push({
        id: uuid(`${card.id} ${card.events.length} ${type}`),
        type,
        date,
        note,
        user: by,
        journal_entry_id: entry?.id ?? null,
        doc_no: entry?.doc_no ?? null,
        before: before ?? null,
        after: after ?? null,
      });
    },
    post({ date, memo, by = null, doc_no, lines }: Entry): Row {
      entries += 1;
      const id = uuid(`asset entry ${entries}`);
      const entry: Row = {
        id,
        doc_no: doc_no ?? `ƏV-${1000 + entries}`,
        entry_date: date,
        memo,
        status: 'posted',
        ref_type: 'fixed_asset',
        ref_doc_no: null,
        reason: null,
        rejection_reason: null,
        errors: [],
        lines: lines
          .filter(([, amount]) => round2(amount) !== 0)
          .map(([code, amount], n) => lineOf(id, n, code, round2(amount))),
        created_by_name: by,
        created_at: timeOf(date),
        posted_by_name: by,
        posted_at: timeOf(date),
        approved_by_name: null,
        reversal_of_id: null,
        reversed_by_id: null,
      };
      if (telling) early.push(entry);
      else tables.journal.unshift(entry);
      return entry;
    },
    /** How far a month is closed for fixed assets. */
    lockOf: (month: string) => lockOf(tables, 'fixed_assets', Number(month.slice(0, 4)), Number(month.slice(5, 7))),
    /** Refuses a date in a month that is closed for them. */
    mustBeOpen(date: string) {
      if (telling) return;
      const lock = lockOf(tables, 'fixed_assets', Number(date.slice(0, 4)), Number(date.slice(5, 7)));
      if (lock === 'hard') refuse(409, 'period_hard_closed', 'Dövr bağlıdır.');
      if (lock === 'soft') refuse(409, 'period_soft_closed', 'Dövr bağlanır.');
    },
    make(fields: Record<string, unknown>): Row {
      const { cards } = known();
      const card = {
        id: uuid(`fixed asset ${cards.length}`),
        asset_no: `ƏV-${String(1001 + cards.length)}`,
        status: 'not_in_use',
        quantity: 1,
        salvage: null,
        method: null,
        source: 'manual',
        pauses: [],
        moves: [],
        events: [],
        token: uuid(`label ${cards.length}`).replaceAll('-', '').slice(0, 16),
        created_at: now(),
        ...fields,
      };
      cards.push(card);
      return card;
    },
  };
}
