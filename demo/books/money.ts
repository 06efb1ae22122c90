import { dec, now, type Row, round2, uuid } from '../kit';

// Where the company's money lies: drawers, safes, bank accounts, and the kassa of each agent and courier (kind "other",
// with his `user_id`). A document moves it; without `from` or `to` it comes from outside or leaves:
//
//   money.move({ from: money.kassaOf(me)?.id, to: bank.id, amount: 120, kind: 'transfer', doc_no });
//   money.balance(bank.id); money.movesOf(bank.id); // newest first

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
};

export function makeMoney({ moneyNodes, moneyMoves }: Record<string, Row[]>) {
  const balances = new Map<string, number>();
  const add = (id: string | null | undefined, amount: number) =>
    id && balances.set(id, round2((balances.get(id) ?? 0) + amount));
  const balance = (id: string | null | undefined) => balances.get(id ?? '') ?? 0;

  function move({ from = null, to = null, amount, ...more }: Move) {
    if (amount === 0 || (!from && !to)) return;
    const id = uuid(`money move ${moneyMoves.length}`);
    moneyMoves.push({ id, from, to, amount: dec(amount), doc_no: null, title: null, created_at: now(), ...more });
    add(from, -amount);
    add(to, amount);
  }
  const idOf = (fits: (node: Row) => boolean): string | null => moneyNodes.find(fits)?.id ?? null;
  for (const { id, opening } of moneyNodes) move({ to: id, amount: opening, kind: 'opening' });

  return {
    move,
    balance,
    movesOf: (id: string) => moneyMoves.filter((row) => row.from === id || row.to === id).reverse(),
    /** Somebody has counted what lies there: what the books didn't know comes or goes. */
    counted(id: string | null, amount: number) {
      const more = round2(amount - balance(id));
      move({ [more > 0 ? 'to' : 'from']: id, amount: Math.abs(more), kind: 'count' });
    },
    drawerOf: (shopId: string) => idOf((node) => node.kind === 'drawer' && node.shop_location_id === shopId),
    safeOf: (shopId: string) => idOf((node) => node.kind === 'safe' && node.shop_location_id === shopId),
    bank: () => idOf((node) => node.kind === 'bank'),
    kassaOf: (person: { id: string }) => moneyNodes.find((node) => node.user_id === person.id),
  };
}
