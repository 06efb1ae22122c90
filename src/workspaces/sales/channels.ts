import type { Amount } from '@/core/amount';
import { api, type PageResult, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';

/** Where orders come from, such as a marketplace that keeps a commission. */
export type SalesChannel = { id: string; name: string; commission_pct: Amount; active: boolean };
export type SalesChannelFilter = { q?: string; active?: boolean };
/** The commission is a decimal text. */
export type SalesChannelBody = { name: string; commission_pct: string; active: boolean };

const PATH = '/sales-channels';
const MOST = 500;

export const listSalesChannels = (
  { q, active }: SalesChannelFilter,
  offset: number,
  limit = 50,
  signal?: AbortSignal,
) => api<PageResult<SalesChannel>>(`${PATH}${query({ limit, offset, q: q?.trim(), active })}`, { signal });

const allChannels = async (signal?: AbortSignal) =>
  (await api<PageResult<SalesChannel>>(`${PATH}${query({ limit: MOST })}`, { signal })).items;

/** The server has no answer for a single one. */
export const fetchSalesChannel = async (id: string, signal?: AbortSignal) =>
  (await allChannels(signal)).find((channel) => channel.id === id) ?? null;

const create = createsRecord({
  kind: 'sales_channel',
  of: (_: SalesChannelBody) => 'new',
  list: (_, signal) => allChannels(signal),
  same: (channel, body) =>
    channel.name === body.name &&
    Number(channel.commission_pct) === Number(body.commission_pct) &&
    channel.active === body.active,
  send: (body, signal) => post<SalesChannel>(PATH, body, { signal }),
});
export const saveSalesChannel = savesRecord(create, (id, body) => put(`${PATH}/${pathId(id)}`, body));
