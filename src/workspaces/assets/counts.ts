import { api, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { fmtDate, joined } from '@/ui/format';

export const COUNT_RESULTS = ['other_location', 'unknown', 'pending', 'missing', 'found'] as const;
/** What has been found out about an asset. */
export type CountResult = (typeof COUNT_RESULTS)[number];

export type CountRow = {
  id: string;
  doc_no: string;
  /** "open" takes scans. */
  status: string;
  date: string;
  location?: string | null;
  expected: number;
  found: number;
  missing: number;
  other_location: number;
  unknown: number;
};
export type CountLine = {
  id: string;
  result: CountResult;
  /** It belongs to the places that are counted. */
  expected: boolean;
  /** The next three lack for a code that no asset has. */
  asset_id?: string | null;
  asset_no?: string | null;
  name?: string | null;
  scanned_code?: string | null;
  /** Where the register places what was found elsewhere. */
  registered_location?: string | null;
  responsible?: string | null;
  scanned_at?: string | null;
  scanned_by?: string | null;
  note?: string | null;
  /** What was done about it. */
  action?: string | null;
};
export type FaCount = {
  id: string;
  doc_no: string;
  status: string;
  date: string;
  /** None: all places. */
  location_id?: string | null;
  location?: string | null;
  responsible?: string | null;
  note?: string | null;
  stats: Record<'expected' | CountResult, number>;
  lines: CountLine[];
};

const PATH = '/fixed-assets/counts';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;
export const fetchFaCounts = (signal?: AbortSignal) => api<CountRow[]>(PATH, { signal });
export const fetchFaCount = (id: string, signal?: AbortSignal) => api<FaCount>(at(id), { signal });
/** For `FaExports`. */
export const countReport = (id: string) => at(id, '/export');

type NewCount = {
  count_date: string;
  location_id: string | null;
  responsible_employee_id: string | null;
  note: string | null;
};
export const createFaCount = createsRecord({
  kind: 'asset_count',
  forOne: true,
  of: (body: NewCount) => body.location_id ?? 'all',
  list: (_, signal) => fetchFaCounts(signal),
  same: async (there, { count_date, location_id }, signal) =>
    there.date === count_date && ((await fetchFaCount(there.id, signal)).location_id ?? null) === location_id,
  name: ({ doc_no, date, location }) => joined(doc_no, fmtDate(date), location),
  send: (body, signal) => post<FaCount>(PATH, body, { signal }),
});

export type ScanResult = { result: CountResult; asset_no?: string | null; name?: string | null };
/** Repeated, it says the same: a code has one line. */
export const scanFaCount = (id: string, code: string, signal?: AbortSignal) =>
  post<ScanResult>(at(id, '/scan'), { code }, { signal });

/** Without a note the line keeps its own. */
export const setFaCountLine = (count: string, line: string, found: boolean, note?: string) =>
  put<unknown>(at(count, `/lines/${pathId(line)}`), { found, note });

const move = changesState({
  kind: 'asset_count_move',
  decides: false,
  of: ({ count, line }: { count: string; line: string }) => ({ id: line, count }),
  read: async ({ id, count }, signal) => (await fetchFaCount(count, signal)).lines.find((one) => one.id === id) ?? null,
  reached: (line) => !!line?.action,
  send: ({ count, line }, signal) => post<unknown>(at(count, `/lines/${pathId(line)}/move`), undefined, { signal }),
});
/** The register places the asset where it was found. */
export const moveFaCountLine = (count: string, line: string) => move({ count, line });

const close = changesState({
  kind: 'asset_count_close',
  decides: false,
  of: (id: string) => id,
  read: fetchFaCount,
  reached: (count) => count !== null && count.status !== 'open',
  send: (id, signal) => post<FaCount>(at(id, '/close'), undefined, { signal }),
});
export const closeFaCount = async (id: string) => (await close(id)) as FaCount;
