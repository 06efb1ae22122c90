import { useEffect, useRef, useState } from 'react';
import { getProducts, type LocalProduct, searchProducts } from '@/core/catalog';
import { orderFix } from '@/core/position';
import { hasPerm, useAuthStore } from '@/core/session';
import { refreshCatalogIfStale } from '@/core/sync';
import { within } from '@/core/timeLimit';
import { ownText } from '@/ui/errors';
import { numberOf } from '@/ui/numbers';
import { useDebounced } from '@/ui/useDebounced';
import { type CustomerPriceMap, useCustomerPrices } from '@/workspaces/customers/customerPrices';
import { fetchCustomerProfile } from '@/workspaces/customers/customers';
import { fetchFieldSummary } from '@/workspaces/customers/summary';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { fetchSalesOrder } from '@/workspaces/sales/orders';
import { withQueuedEdit } from '../orderEdit';
import { fetchOrderFlowSettings, type OrderFlowSettings } from '../orders';
import { fetchFieldInventory } from '../stock';
import { type Draft, fromOrder, fromRejected, linesOf, NEW_DRAFT, stockLeft, totalOf } from './rules';
import { useStock } from './useStock';

const HOUR = 3_600_000;
const CATALOGUE = 10_000; // ms; an older catalogue is better than none
const HITS = 60;
const NOTHING: readonly LocalProduct[] = [];

export type PreOrderParams = { customer?: string; name?: string; from?: string; edit?: string };

/** The order to start from: `fetched` as the server has it, `order` with the change that waits on this phone. */
type Start = { order: SalesOrder; fetched: SalesOrder };
type Warehouses = { list: readonly { id: string; name: string }[]; first: string | null };

async function loadStart({ from, edit }: PreOrderParams): Promise<Start | null> {
  const id = edit ?? from;
  if (!id) return null;
  const fetched = await fetchSalesOrder(id);
  return { fetched, order: edit ? (await withQueuedEdit(fetched)).order : fetched };
}

async function loadWarehouses(): Promise<Warehouses> {
  const { warehouses, default_warehouse_id } = await fetchFieldInventory({ limit: 1 });
  return { list: warehouses, first: default_warehouse_id ?? warehouses[0]?.id ?? null };
}

/** The products that a search finds on this phone. `stamp` tells that the catalogue may be another. */
function useProductSearch(query: string, stamp: number): readonly LocalProduct[] | null {
  const settled = useDebounced(query, 200);
  const asked = query ? settled : '';
  const [found, setFound] = useState<readonly LocalProduct[] | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the stamp asks again
  useEffect(() => {
    let late = false;
    const put = (rows: readonly LocalProduct[]) => late || setFound(rows);
    searchProducts(asked, HITS).then(put, () => put(NOTHING));
    return () => {
      late = true;
    };
  }, [asked, stamp]);
  return found;
}

/** Everything that an order is put together from. */
export function usePreOrder(params: PreOrderParams) {
  const mayOverride = useAuthStore((s) => hasPerm(s.claims, 'sales.price_override'));
  const [draft, setDraft] = useState<Draft>(NEW_DRAFT);
  const [start, setStart] = useState<Start | null>(null);
  const [loading, setLoading] = useState(Boolean(params.edit || params.from));
  const [loadError, setLoadError] = useState<string | null>(null);
  const [warehouses, setWarehouses] = useState<Warehouses | null>(null);
  const [settings, setSettings] = useState<OrderFlowSettings | null>(null);
  const [stamp, setStamp] = useState(0);
  const [checked, setChecked] = useState(false); // the catalogue is as new as it gets
  const [query, setQuery] = useState('');
  const [late, setLate] = useState<CustomerPriceMap>({});
  const [about, setAbout] = useState<{ customer: string; debt: number | null; list: string | null } | null>(null);
  const position = useRef<ReturnType<typeof orderFix> | null>(null);
  const [typed, setTyped] = useState(false);

  const change = (more: Partial<Draft>) => setDraft((now) => ({ ...now, ...more }));
  const putWarehouses = (got: Warehouses) => {
    setWarehouses(got);
    setDraft((now) => ({ ...now, warehouse: now.warehouse ?? got.first }));
  };

  const load = async (catalogue: Promise<unknown>) => {
    setLoading(Boolean(params.edit || params.from));
    setLoadError(null);
    try {
      const [begun] = await Promise.all([loadStart(params), within(CATALOGUE, catalogue)]);
      setStamp(Date.now());
      if (!begun) return;
      const ids = (begun.order.lines ?? []).map((line) => line.product_id);
      let products = await getProducts(ids);
      if (products.length === 0 && ids.length > 0) {
        await catalogue; // a phone without any goods waits for them
        products = await getProducts(ids);
      }
      setDraft((now) =>
        params.edit ? fromOrder(begun.order, products) : fromRejected(begun.order, products, now.warehouse),
      );
      setStart(begun);
    } catch (e) {
      setStamp(Date.now());
      setLoadError(ownText(e));
    } finally {
      setLoading(false);
    }
  };
  const opened = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => {
    if (opened.current) return;
    opened.current = true;
    fetchOrderFlowSettings().then(setSettings, () => {});
    position.current = orderFix();
    const catalogue = refreshCatalogIfStale(HOUR).catch(() => {});
    catalogue.then(() => {
      setChecked(true);
      setStamp(Date.now()); // also when it comes later than the order
    });
    load(catalogue);
    loadWarehouses().then(putWarehouses, (e) => {
      if (!params.edit) setLoadError((now) => now ?? ownText(e)); // a changed order brings its own
    });
  }, []);

  const customer = (params.edit && start?.order.customer_id) || params.customer || '';
  useEffect(() => {
    if (!customer) return;
    let left = false;
    const put = (more: { debt?: number; list?: string | null }) =>
      left ||
      setAbout((now) => ({ ...(now?.customer === customer ? now : { customer, debt: null, list: null }), ...more }));
    fetchFieldSummary(customer).then(
      ({ totals }) => put({ debt: numberOf(totals.debt) }),
      () => {},
    );
    fetchCustomerProfile(customer).then(
      ({ price_list_name }) => put({ list: price_list_name ?? null }),
      () => {},
    );
    return () => {
      left = true;
    };
  }, [customer]);

  const found = useProductSearch(query, stamp);
  const ids = [...draft.products, ...(found ?? [])].map(({ id }) => id); // the chosen ones first: what is asked at once is limited
  const prices = { ...useCustomerPrices(customer, ids), ...late };
  const figures = useStock(draft.warehouse, ids);
  const lines = linesOf(draft, { prices, mayOverride });
  const leftOf = (id: string) => stockLeft(figures, id, draft.warehouse, start?.fetched ?? null);

  return {
    draft,
    change,
    /** Whether goods were typed here. */
    typed: typed && lines.length > 0,
    setQty: (product: LocalProduct, text: string) => {
      setTyped(true);
      setDraft((now) => ({
        ...now,
        products: now.products.some(({ id }) => id === product.id) ? now.products : [...now.products, product],
        qty: { ...now.qty, [product.id]: text },
      }));
    },
    setPrice: (id: string, text: string) => setDraft((now) => ({ ...now, prices: { ...now.prices, [id]: text } })),
    start,
    /** It begins with another order. */
    isCopy: Boolean(params.edit || params.from),
    loading,
    loadError,
    retry: () => load(Promise.resolve()),
    customer,
    name: params.name || (params.edit && start?.order.customer_name) || '',
    debt: about?.customer === customer ? about.debt : null,
    priceList: about?.customer === customer ? about.list : null,
    warehouses: warehouses?.list ?? [],
    askWarehouses: async () => {
      const got = await loadWarehouses();
      putWarehouses(got);
      return got.first;
    },
    settings,
    mayOverride,
    query,
    setQuery,
    /** Null while the goods are still on their way to this phone. */
    found: found?.length === 0 && !query && !checked ? null : found,
    prices,
    /** Prices that came after all others: the last look before an order goes out. */
    addPrices: (more: CustomerPriceMap) => setLate((now) => ({ ...now, ...more })),
    leftOf,
    lines,
    total: totalOf(lines),
    short: lines.find(({ product, qty }) => qty > (leftOf(product.id) ?? Number.POSITIVE_INFINITY)) ?? null,
    position,
  };
}
export type PreOrder = ReturnType<typeof usePreOrder>;
