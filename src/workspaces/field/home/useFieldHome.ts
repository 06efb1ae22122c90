import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { isRefusal } from '@/core/api';
import { loadHome, useFeatureAllowed, useFeaturesStore } from '@/core/features';
import { useOrderControlStore } from '@/core/push';
import { hasPerm, useAuthStore } from '@/core/session';
import { today } from '@/ui/days';
import { type DepositRow, fetchDeposits } from '@/workspaces/distribution/settlements';
import { fetchHandedOrders } from '../handedOrders';
import { needsFix, useFieldInbox } from '../inbox';
import { type CashTransfer, fetchMyKassa } from '../kassa';
import { dueToDeliver } from '../order/rules';
import { fetchFieldOrders } from '../orders';
import { type FieldStockTransfer, fetchStockTransfers } from '../stockTransfers';

export type FieldFigures = {
  name: string | null;
  /** Null: they have not come, or the user may not see them. */
  deposits: DepositRow[] | null;
  /** Handed over by the warehouse and not yet delivered. */
  handed: number;
  due: number;
  kassaId: string | null;
  money: CashTransfer[];
  goods: FieldStockTransfer[];
};
const NOTHING: FieldFigures = { name: null, deposits: null, handed: 0, due: 0, kassaId: null, money: [], goods: [] };

const TRANSFERS = '/field/stock-transfers';

/** What the agent's workspace has switched on. */
export function useFieldSwitches() {
  const allowed = useFeatureAllowed();
  const claims = useAuthStore((s) => s.claims);
  const registered = useFeaturesStore((s) => s.paths.some(([path]) => path === TRANSFERS));
  return {
    allowed,
    orders: allowed('/field/orders'),
    handed: allowed('/field/handed'),
    transfers: registered && allowed(TRANSFERS),
    orderControl: hasPerm(claims, 'customers.reorder.view', 'customers.reorder.own') && allowed('/order-control'),
    writesOrders: hasPerm(claims, 'sales_orders.write'),
  };
}

/** The figures of the agent's day. Each shows as soon as it comes, and stays through a dead spot; a refusal clears it. */
export function useFieldHome() {
  const [figures, setFigures] = useState(NOTHING);
  const [refreshing, setRefreshing] = useState(false);
  const { orders, handed, transfers, orderControl } = useFieldSwitches();
  const turn = useRef(0);

  // It keeps its identity on purpose: the effect below runs again when it changes.
  const load = useCallback(async () => {
    const mine = ++turn.current;
    const put = (change: Partial<FieldFigures>) => {
      if (mine === turn.current) setFigures((f) => ({ ...f, ...change }));
    };
    const ask = async <T>(
      question: Promise<T>,
      read: (answer: T) => Partial<FieldFigures>,
      none: Partial<FieldFigures>,
    ) => {
      try {
        put(read(await question));
      } catch (e) {
        if (isRefusal(e)) put(none);
      }
    };
    await Promise.all([
      ask(loadHome(), (home) => ({ name: home.user.name }), {}),
      ask(fetchDeposits('all'), ({ rows }) => ({ deposits: rows }), { deposits: null }),
      handed &&
        ask(fetchHandedOrders(), (all) => ({ handed: all.filter((o) => o.status !== 'completed').length }), {
          handed: 0,
        }),
      orders &&
        ask(
          fetchFieldOrders({ mine: true, limit: 100 }),
          ({ items }) => {
            const { claims } = useAuthStore.getState();
            return { due: items.filter((order) => dueToDeliver(order, claims, today())).length };
          },
          { due: 0 },
        ),
      ask(
        fetchMyKassa(),
        ({ kassa, pending }) => ({
          kassaId: kassa?.id ?? null,
          money: kassa ? pending.filter(({ to }) => to.id === kassa.id) : [],
        }),
        { kassaId: null, money: [] },
      ),
      transfers &&
        ask(fetchStockTransfers({ direction: 'in', status: 'pending', limit: 20 }), (goods) => ({ goods }), {
          goods: [],
        }),
      useFieldInbox.getState().refresh(),
      orderControl && useOrderControlStore.getState().refreshLate(),
    ]);
  }, [handed, orders, transfers, orderControl]);

  useFocusEffect(
    useCallback(() => {
      load();
    }, [load]),
  );
  const pull = async () => {
    setRefreshing(true);
    await load();
    setRefreshing(false);
  };
  return { figures, refreshing, pull };
}

export const useRejected = () => useFieldInbox((inbox) => inbox.items?.filter(needsFix).length ?? 0);
