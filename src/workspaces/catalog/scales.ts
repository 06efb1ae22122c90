import { api, deleteRecord, patch, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { PRODUCT_FILES } from '@/core/catalog';
import { fetchPlaces } from '@/core/company/places';
import { fetchSettings } from '@/core/company/settings';
import { pathId, query } from '@/core/paths';
import { codeText } from '@/i18n/codeText';
import type { Tone } from '@/ui/theme';

export const CONNECTION_TYPES = ['LAN', 'RS232', 'USB'] as const;
export const SYNC_SCHEDULES = ['manual', 'every_5m', 'every_15m', 'hourly', 'daily'] as const;
export const SYNC_STATUSES = ['success', 'partial', 'failed', 'in_progress'] as const;

export type PluFormat = { id: string; filename: string; mime: string };
/** The files that the makers' programs read. */
export const PLU_FORMATS: readonly PluFormat[] = [
  { id: 'terezi', filename: 'Plu.csv', mime: 'text/csv' },
  { id: 'cas', filename: 'PLUData.csv', mime: 'text/csv' },
  { id: 'turk_terezi', filename: 'TurkTerezi.txt', mime: 'text/plain' },
];

export type Scale = {
  id: string;
  name: string;
  location_id: string;
  brand: string | null;
  model: string | null;
  connection_type: (typeof CONNECTION_TYPES)[number];
  ip_address: string | null;
  port: number | null;
  com_port: string | null;
  baud_rate: number | null;
  scale_group_id: string | null;
  sync_schedule: string;
  active: boolean;
  last_sync_at: string | null;
};
export type ScaleBody = Omit<Scale, 'id' | 'last_sync_at'>;

/** Scales that get the same products: those of its departments, and those chosen one by one. */
export type ScaleGroup = {
  id: string;
  name: string;
  location_id: string;
  active: boolean;
  departments: string[];
  product_ids: string[];
};
export type ScaleGroupBody = Omit<ScaleGroup, 'id'>;

export type PluBody = {
  plu_code: string | null;
  /** What the scale writes into the barcodes that it prints. */
  scale_product_code: string | null;
  scale_label_name: string | null;
  scale_department: string | null;
  active_for_scale: boolean;
};
export type PluItem = PluBody & {
  product_id: string;
  name_az: string;
  sale_price: number;
  sold_by_weight: boolean;
  scale_sync_status?: string | null;
};

export type SyncHistoryRow = {
  id: string;
  scale_id: string;
  started_at: string | null;
  sync_type: string;
  status: string;
  total_products: number;
  success_count: number;
  failed_count: number;
  errors?: { plu_code?: string | null; message?: string | null }[] | null;
};

// ---------------------------------------------------------------- calls

export const fetchScales = () => api<Scale[]>('/scales');
export const fetchScale = (id: string) => api<Scale>(`/scales/${pathId(id)}`);
export const createScale = createsRecord({
  kind: 'scale',
  of: (_: ScaleBody) => 'new',
  list: fetchScales,
  same: (scale, body) => scale.name === body.name && scale.location_id === body.location_id,
  send: (body, signal) => post('/scales', body, { signal }),
});
export const saveScale = savesRecord(createScale, (id, body) => put(`/scales/${pathId(id)}`, body));
export const deleteScale = (id: string) => deleteRecord(`/scales/${pathId(id)}`);
/** The workbook of one scale; without an id it would be that of the whole catalogue. */
export const scaleExportPath = (id: string) => `${PRODUCT_FILES.pluExport}?scale_id=${pathId(id)}`;

export const fetchScaleGroups = () => api<ScaleGroup[]>('/scales/groups/'); // the server knows it by the slash
export const fetchScaleGroup = (id: string) => api<ScaleGroup>(`/scales/groups/${pathId(id)}`);
export const createScaleGroup = createsRecord({
  kind: 'scale_group',
  of: (_: ScaleGroupBody) => 'new',
  list: fetchScaleGroups,
  same: (group, body) => group.name === body.name && group.location_id === body.location_id,
  send: (body, signal) => post('/scales/groups/', body, { signal }),
});
export const saveScaleGroup = savesRecord(createScaleGroup, (id, body) => put(`/scales/groups/${pathId(id)}`, body));
export const deleteScaleGroup = (id: string) => deleteRecord(`/scales/groups/${pathId(id)}`);

export const fetchSyncHistory = (scale?: string | null) =>
  api<SyncHistoryRow[]>(scale ? `/scales/${pathId(scale)}/sync-history` : '/scales/sync-history');
export const fetchFailedSyncs = (limit = 20) =>
  api<SyncHistoryRow[]>(`/scales/sync-history${query({ status_filter: 'failed', limit })}`);

export const fetchPluItems = () => api<PluItem[]>('/scales/plu-items');
export const patchPlu = (productId: string, body: PluBody) => patch(`/scales/products/${pathId(productId)}/plu`, body);
/** The formats that the company has switched on; none when it has not chosen or the settings can't be read. */
export const fetchEnabledPluFormats = () =>
  fetchSettings().then(
    (settings) => settings?.plu_enabled_formats ?? [],
    () => [],
  );
export const pluExportPath = (format: string) => `/scales/plu-export${query({ format })}`;

// ---------------------------------------------------------------- lists with the names that they show

const orNone = <T>(list: Promise<T[]>) => list.catch((): T[] => []);
const nameIn = (rows: { id: string; name: string }[]) => {
  const names = new Map(rows.map(({ id, name }) => [id, name]));
  return (id: string | null) => (id ? names.get(id) : undefined);
};

export type ScaleRow = Scale & { place?: string; group?: string };
export type ScaleGroupRow = ScaleGroup & { place?: string };

/** The scales, and how many of the last syncs failed. Only the scales themselves must come. */
export async function loadScales() {
  const [scales, groups, places, failed] = await Promise.all([
    fetchScales(),
    orNone(fetchScaleGroups()),
    orNone(fetchPlaces()),
    orNone(fetchFailedSyncs()),
  ]);
  const [place, group] = [nameIn(places), nameIn(groups)];
  const rows = scales.map((s): ScaleRow => ({ ...s, place: place(s.location_id), group: group(s.scale_group_id) }));
  return { rows, failed: failed.length };
}

export async function loadScaleGroups(): Promise<ScaleGroupRow[]> {
  const [groups, places] = await Promise.all([fetchScaleGroups(), orNone(fetchPlaces())]);
  const place = nameIn(places);
  return groups.map((group) => ({ ...group, place: place(group.location_id) }));
}

/** What the form of a scale needs; a new one has no id. */
export async function loadScaleForm(id?: string) {
  const [scale, places, groups] = await Promise.all([
    id ? fetchScale(id) : null,
    fetchPlaces(),
    orNone(fetchScaleGroups()),
  ]);
  return { scale, places, groups };
}

/** What the form of a group needs; a new one has no id. */
export async function loadGroupForm(id?: string) {
  const [group, places, items] = await Promise.all([
    id ? fetchScaleGroup(id) : null,
    fetchPlaces(),
    orNone(fetchPluItems()),
  ]);
  return { group, places, items };
}

/** The history of one scale or of all, with the scales for their names. */
export async function loadSyncHistory(scale: string | null) {
  const [rows, scales] = await Promise.all([fetchSyncHistory(scale), orNone(fetchScales())]);
  return { of: scale, rows, scales };
}

// ---------------------------------------------------------------- how they are shown

export function connectionText({ connection_type, ip_address, port, com_port, baud_rate }: Scale): string {
  if (connection_type === 'LAN') return `LAN ${ip_address ?? ''}:${port ?? ''}`;
  if (connection_type === 'RS232') return `RS232 ${com_port ?? ''}@${baud_rate ?? ''}`;
  return 'USB';
}

export const scheduleText = (schedule: string) => codeText('mobile.inv2.sc.schedule_', schedule);

const SYNC_TONES: Partial<Record<string, Tone>> = { success: 'green', in_progress: 'grey', partial: 'orange' };
export const syncTone = (status: string): Tone => SYNC_TONES[status] ?? 'red';
