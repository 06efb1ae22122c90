import { create } from 'zustand';
import { ApiError, isRefusal } from '@/core/api';
import { useAuthStore } from '@/core/session';
import { onOtherCompany, readStored, writeStored } from '@/core/stored';
import { timeLimit } from '@/core/timeLimit';
import { fetchReturnableSale } from './till';

/*
 * Sales on credit whose answer has not come. They are in no queue, but the customer may owe the money: who sold them has to
 * learn what became of them, also when the basket is gone or the app was ended.
 */

export type UnsureSale = {
  id: string;
  customer: string | null;
  sum: number;
  sentAt: number;
  /** What the server has said: that it is booked, or that it doesn't tell this user. */
  found?: { doc_no: string | null } | 'hidden';
};

const LOOK = 15_000;
const LATEST = 2 * 60_000; // what the server doesn't know by then has never reached it

type State = { user: string | null; sales: readonly UnsureSale[] };
/** Those of the user who is signed in. */
export const useUnsureSales = create<State>()(() => ({ user: null, sales: [] }));
onOtherCompany(() => useUnsureSales.setState({ user: null, sales: [] }));

const me = () => useAuthStore.getState().claims?.sub ?? null;
const keyOf = (user: string | null) => `unsure_sales|${user}`;

async function read(): Promise<readonly UnsureSale[]> {
  const user = me();
  if (useUnsureSales.getState().user !== user) {
    const sales = (await readStored<UnsureSale[]>(keyOf(user)).catch(() => null)) ?? [];
    if (me() === user && useUnsureSales.getState().user !== user) useUnsureSales.setState({ user, sales });
  }
  return useUnsureSales.getState().sales;
}

async function change(by: (sales: readonly UnsureSale[]) => readonly UnsureSale[]) {
  await read();
  const sales = by(useUnsureSales.getState().sales); // as they are by now
  useUnsureSales.setState({ sales });
  await writeStored(keyOf(me()), sales).catch(() => {});
}

export const forgetSale = (id: string) => change((sales) => sales.filter((sale) => sale.id !== id));
/** Before it is sent. */
export const noteSale = (sale: UnsureSale) => change((sales) => [...sales.filter(({ id }) => id !== sale.id), sale]);

const learn = (id: string, found: UnsureSale['found']) =>
  change((sales) => sales.map((sale) => (sale.id === id ? { ...sale, found } : sale)));

let looking = false;
/** Asks the server for those that it may have. */
export async function lookForSales() {
  if (looking) return;
  looking = true;
  for (const { id, sentAt, found } of await read()) {
    if (found) continue;
    try {
      const { doc_no } = await timeLimit(LOOK, (signal) => fetchReturnableSale(id, signal));
      await learn(id, { doc_no });
    } catch (e) {
      if (!(e instanceof ApiError && e.status === 404)) isRefusal(e) && (await learn(id, 'hidden'));
      else if (Math.abs(Date.now() - sentAt) > LATEST) await forgetSale(id);
    }
  }
  looking = false;
}
