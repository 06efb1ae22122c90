import { dayOf, dec, now, type Row, refuse, round2, sum, uuid } from '../kit';

// Where the company's money lies: drawers, safes, bank accounts, and the kassa of each agent and courier (kind "other",
// with his `user_id`). A document moves it; without `from` or `to` it comes from outside or leaves:
//
//   money.move({ from: money.kassaOf(me)?.id, to: bank.id, amount: 120, kind: 'transfer', doc_no });
//   money.balance(bank.id); money.movesOf(bank.id); // newest first
//
// Money for which no place was named lies in the general account of its way of paying, `money.general('card')`. All
// amounts are manats, also those of a dollar account.

export type Money = ReturnType<typeof makeMoney>;

type Move = {
  from?: string | null;
  to?: string | null;
  amount: number;
  /** What it was: "sale", "refund", "payment", "transfer", "count"… */
  kind: string;
  doc_no?: string | null;
  title?: string | null;
  created_at?: string;
  by?: string | null;
};

/** The ways of paying, each with what its general account held at first. */
const GENERAL = { cash: 240, card: 145.9, m10: 312.4, birbank: 96, transfer: 0, other: 0 };
const BEGINNING = '2000-01-01T00:00:00.000Z';

export const newest = (a: Row, b: Row) => (a.created_at < b.created_at ? 1 : a.created_at > b.created_at ? -1 : 0);

export function makeMoney({ moneyNodes, moneyMoves }: Record<string, Row[]>) {
  const balances = new Map<string, number>();
  const add = (id: string | null | undefined, amount: number) =>
    id && balances.set(id, round2((balances.get(id) ?? 0) + amount));
  const general = (account: string) => `general ${account in GENERAL ? account : 'other'}`;

  let telling = false;
  function move({ from = null, to = null, amount, ...more }: Move) {
    if (amount === 0 || (!from && !to)) return;
    if (telling && more.kind !== 'opening') {
      if (from) open(from, amount);
      if (to) open(to, -amount);
    }
    const id = uuid(`money move ${moneyMoves.length}`);
    moneyMoves.push({ id, from, to, amount: dec(amount), doc_no: null, title: null, created_at: now(), ...more });
    add(from, -amount);
    add(to, amount);
  }
  const open = (to: string, amount: number) => move({ to, amount, kind: 'opening', created_at: BEGINNING });
  for (const { id, opening } of moneyNodes) open(id, opening);
  for (const [account, amount] of Object.entries(GENERAL)) open(general(account), amount);

  /** What lies in a place, or lay there at the end of a day. */
  function balance(id: string | null | undefined, on?: string) {
    const known = balances.get(id ?? '') ?? 0;
    if (!on || !id) return known;
    const later = moneyMoves.filter((row) => (row.from === id || row.to === id) && dayOf(row.created_at) > on);
    return round2(known - sum(later, (row) => (row.to === id ? row.amount : -row.amount)));
  }
  const idOf = (fits: (node: Row) => boolean): string | null => moneyNodes.find(fits)?.id ?? null;

  return {
    move,
    balance,
    general,
    /** What a place held when the company began to work with the system; `opened` puts that right later. */
    opening: (id: string) =>
      sum(
        moneyMoves.filter(({ kind, from, to }) => ['opening', 'opened'].includes(kind) && (from === id || to === id)),
        (row) => (row.to === id ? row.amount : -row.amount),
      ),
    /** What is written meanwhile happened before the balances were taken: only what there was at first changes. */
    tell(story: () => void) {
      telling = true;
      story();
      telling = false;
    },
    /** Refuses to take more than there is, but from a place that may owe. */
    mustHave(id: string, amount: number) {
      const there = balance(id);
      if (amount <= there || moneyNodes.find((node) => node.id === id)?.may_owe) return;
      refuse(422, 'insufficient_cash', 'Kassada kifayət qədər pul yoxdur.', { balance: dec(there) });
    },
    /** What went in and out, the newest first. */
    movesOf: (id: string) =>
      moneyMoves
        .filter((row) => row.kind !== 'opening' && (row.from === id || row.to === id))
        .reverse()
        .sort(newest),
    /** Somebody has counted what lies there: what the books didn't know comes or goes. */
    counted(id: string | null, amount: number) {
      const more = round2(amount - balance(id));
      move({ [more > 0 ? 'to' : 'from']: id, amount: Math.abs(more), kind: 'count' });
    },
    /** The way of paying that a place belongs to. */
    accountOf(id: string): string {
      const node = moneyNodes.find((one) => one.id === id);
      return node ? (node.pays ?? (node.kind === 'bank' ? 'transfer' : 'cash')) : id.replace('general ', '');
    },
    /** Every place, the general accounts too. */
    places: () => [...moneyNodes.map((node) => node.id), ...Object.keys(GENERAL).map(general)],
    drawerOf: (shopId: string) => idOf((node) => node.kind === 'drawer' && node.shop_location_id === shopId),
    safeOf: (shopId: string) => idOf((node) => node.kind === 'safe' && node.shop_location_id === shopId),
    bank: () => idOf((node) => node.kind === 'bank'),
    kassaOf: ({ id }: { id: string | null | undefined }) => moneyNodes.find((node) => id && node.user_id === id),
  };
}
