import { api, isRefusal, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { lookNow, pressedForm } from '@/core/sendOnce';

export type RegionInput = { name: string; area_description: string | null; active: boolean };
/** Customers of a district; its name is its key. */
export type Region = RegionInput & { customers: number };

const PATH = '/admin/regions';
export const fetchRegions = (signal?: AbortSignal) => api<Region[]>(PATH, { signal });

const createRegion = createsRecord({
  kind: 'region',
  of: (_: RegionInput) => 'all',
  list: async (_, signal) => (await fetchRegions(signal)).map((region) => ({ ...region, id: region.name })),
  same: (region, sent) => region.name === sent.name && region.area_description === sent.area_description,
  send: ({ active: _, ...body }, signal) => post<unknown>(PATH, body, { signal }),
});

/** After a lost answer a renamed region is no longer there under its old name. */
const changeRegion = changesState({
  kind: 'region_change',
  decides: false,
  of: ({ was }: { was: string; now: RegionInput }) => was,
  read: (_, signal) => fetchRegions(signal),
  reached: (regions, { was, now }) =>
    regions !== null &&
    (was === now.name || !regions.some((region) => region.name === was)) &&
    regions.some(
      ({ name, area_description, active }) =>
        name === now.name && area_description === now.area_description && active === now.active,
    ),
  send: ({ was, now }, signal) => patch<unknown>(`${PATH}/${pathId(was)}`, now, { signal }),
});

const tried = new WeakMap<object, string[]>(); // by form: the names that its region may have by now

/** `was`: the name under which the form has loaded it; none for a new one. */
export async function saveRegion(was: string | undefined, now: RegionInput): Promise<unknown> {
  if (was === undefined) return createRegion(now);
  const form = pressedForm() ?? {};
  const names = tried.get(form) ?? [was];
  const there = names.length > 1 ? await lookNow(fetchRegions) : [];
  const name = names.find((one) => there.some((region) => region.name === one)) ?? was;
  return changeRegion({ was: name, now }).catch((e) => {
    if (!isRefusal(e)) tried.set(form, [...names, now.name]);
    throw e;
  });
}
