import { useEffect, useRef, useState } from 'react';
import { isRefusal } from '@/core/api';
import { errorText } from '@/ui/errors';
import { useFresh } from '@/ui/useFresh';
import { fetchCustomerArchive } from '@/workspaces/archive/archive';
import { fetchCustomerProfile, fetchPortalAccess } from '@/workspaces/customers/customers';
import { custErr } from '@/workspaces/customers/errors';
import type { CustomerProfile, PortalUser } from '@/workspaces/customers/records';
import {
  type CustomerCardSummary,
  type DepositLine,
  fetchDepositLines,
  fetchFieldSummary,
  keptSummary,
} from '@/workspaces/customers/summary';
import {
  type ConsignmentPlacement,
  type ConsignmentSettlement,
  type DepositRow,
  fetchDeposits,
  fetchInTransit,
  fetchSettlements,
} from '@/workspaces/distribution/settlements';
import { useFieldInbox } from '@/workspaces/field/inbox';
import { fetchFieldOrders } from '@/workspaces/field/orders';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { n } from './rules';

const ORDERS = 10;

/** What the card tells besides the summary. Null has not come, or did not come at all. */
export type CardDetails = {
  profile: CustomerProfile | null;
  portalUsers: PortalUser[] | null;
  hasArchive: boolean;
  depositLines: DepositLine[] | null;
  orders: SalesOrder[] | null;
  moreOrders: boolean;
  stores: DepositRow[] | null;
  inTransit: ConsignmentPlacement[];
  settlements: ConsignmentSettlement[];
};
const NOTHING: CardDetails = {
  profile: null,
  portalUsers: null,
  hasArchive: false,
  depositLines: null,
  orders: null,
  moreOrders: false,
  stores: null,
  inTransit: [],
  settlements: [],
};

/** What is on its way to the stores, and their counts. Most customers have no store, and then nothing is asked. */
async function storesWork(stores: readonly DepositRow[]) {
  if (stores.length === 0) return { inTransit: [], settlements: [] };
  const ids = new Set(stores.map((store) => store.store_id));
  const awaited = stores.filter((store) => n(store.in_transit_qty) > 0);
  const [placements, settlements] = await Promise.all([
    Promise.all(awaited.map((store) => fetchInTransit(store.store_id).catch(() => []))),
    fetchSettlements().catch(() => []),
  ]);
  return { inTransit: placements.flat(), settlements: settlements.filter((one) => ids.has(one.location_id)) };
}

/** A server that is out of order, or somebody else's Wi-Fi page, is no better than none: the phone's copy stands in. */
const loadSummary = (id: string) =>
  fetchFieldSummary(id).catch(async (e) => {
    const copy = isRefusal(e) ? null : await keptSummary(id);
    if (!copy) throw e;
    return copy;
  });

const cardError = (e: unknown) =>
  errorText(e, { status: { 404: 'mobile.field.not_your_customer' }, none: (e) => custErr(e) });

/** The customer's card: at once what the phone has kept, then the summary by itself, then each further piece as it comes. */
export function useCard(id: string) {
  const [details, setDetails] = useState(NOTHING);
  const [copy, setCopy] = useState<CustomerCardSummary | null>(null);
  useEffect(() => {
    keptSummary(id).then(setCopy, () => {});
  }, [id]);
  const turn = useRef(0);

  const loadDetails = () => {
    const mine = ++turn.current;
    const put = (change: Partial<CardDetails>) => {
      if (mine === turn.current) setDetails((old) => ({ ...old, ...change }));
    };
    const ask = <T>(answer: Promise<T>, pieces: (answer: T) => Partial<CardDetails>, without: Partial<CardDetails>) =>
      answer.then(pieces).then(put, () => put(without));
    // Without an answer the last profile stays, and with it the sheet that says whether money is booked.
    fetchCustomerProfile(id).then(
      (profile) => put({ profile }),
      (e) => {
        if (mine !== turn.current) return;
        setDetails((old) => (isRefusal(e) || old.profile?.id !== id ? { ...old, profile: null } : old));
      },
    );

    useFieldInbox.getState().refresh();
    ask(fetchPortalAccess(id), (portalUsers) => ({ portalUsers }), { portalUsers: null });
    ask(fetchCustomerArchive(id, { limit: 1 }), ({ total }) => ({ hasArchive: total > 0 }), { hasArchive: false });
    ask(fetchDepositLines(id), ({ lines }) => ({ depositLines: lines }), { depositLines: null });
    ask(
      fetchFieldOrders({ customerId: id, limit: ORDERS }),
      ({ items, total }) => ({ orders: items, moreOrders: total > items.length }),
      { orders: [], moreOrders: false },
    );
    fetchDeposits('all', id).then(
      ({ rows }) => {
        put({ stores: rows });
        return storesWork(rows).then(put);
      },
      () => put({ stores: null }),
    );
  };

  const { data, error, refreshing, reload } = useFresh(() => loadSummary(id).finally(loadDetails), {
    question: id,
    errorText: cardError,
  });
  const reloadPortal = () =>
    fetchPortalAccess(id).then((portalUsers) => setDetails((old) => ({ ...old, portalUsers })));
  const summary = data ?? (error ? null : copy);
  return { summary, error, refreshing, reload, reloadPortal, ...details };
}
