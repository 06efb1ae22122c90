import type { Amount } from '@/core/amount';
import { api, del, fetchAllPages, type PageResult, post, put } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import type { CustomerRow } from './records';

export type PriceList = {
  id: string;
  name: string;
  active: boolean;
  note: string | null;
  /** Products with a price of their own, and customers who pay by it. */
  item_count: number;
  customer_count: number;
};
export type PriceListItem = {
  product_id: string;
  name: string;
  code: string | null;
  base_price: Amount;
  price: Amount;
};
/** A price of null takes the product off the list. */
export type PriceChange = { product_id: string; price: string | null };
export type PriceImport = { updated: number; unknown_codes: string[] };

/** One customer's prices: what he pays today and what he paid last. */
export type PriceOverview = {
  /** Null: base prices. */
  price_list_name: string | null;
  price_list_active: boolean;
  rows: PriceOverviewRow[];
};
export type PriceOverviewRow = {
  product_id: string;
  name: string;
  code: string | null;
  base_price: Amount;
  customer_price: Amount;
  last_price: Amount | null;
  last_date: string | null;
  /** "list" when the customer's price list has the product. */
  source: string;
};

const one = (id: string) => `/price-lists/${pathId(id)}`;

export const fetchPriceLists = () => api<PriceList[]>('/price-lists');
export const createPriceList = createsRecord({
  kind: 'price_list',
  of: (_: string) => 'new',
  list: fetchPriceLists,
  same: (list, name) => list.name === name,
  send: (name, signal) => post<PriceList>('/price-lists', { name, active: true }, { signal }),
});
export const updatePriceList = ({ id, note }: PriceList, name: string, active: boolean) =>
  put<PriceList>(one(id), { name, active, note });
/** A list that customers still use is only made inactive; `deleted` is then false. */
export const deletePriceList = (id: string) => del<{ deleted: boolean }>(one(id));
export const priceListImportPath = (id: string) => `${one(id)}/import`;

export const fetchPriceListItems = (id: string) => api<PriceListItem[]>(`${one(id)}/items`);
export const savePriceListItems = (id: string, items: PriceChange[]) => put(`${one(id)}/items`, items);

export type ListMember = Pick<CustomerRow, 'id' | 'name' | 'phone' | 'expeditor_name'>;
/** There may be tens of thousands, so only what a row shows is kept of each. */
export const fetchListCustomers = (id: string) =>
  fetchAllPages<CustomerRow, ListMember>(`/customers?price_list=${pathId(id)}&status=all`, undefined, (rows) =>
    rows.map(({ id, name, phone, expeditor_name }) => ({ id, name, phone, expeditor_name })),
  );
export const searchCustomers = async (q: string) =>
  (await api<PageResult<CustomerRow>>(`/customers?status=all&limit=15&q=${encodeURIComponent(q)}`)).items;
/** Null puts the customers back on base prices; `moved` tells how many had another list before. */
export const setCustomersPriceList = (customerIds: string[], priceListId: string | null) =>
  post<{ updated: number; moved: number }>('/customers/bulk-price-list', {
    customer_ids: customerIds,
    price_list_id: priceListId,
  });

export const fetchPriceOverview = (customerId: string) =>
  api<PriceOverview>(`/customers/${pathId(customerId)}/price-overview`);
