import type { StockLocation } from '@/core/company/places';
import { orNull } from '@/ui/orNull';
import {
  PLU_FORMATS,
  type PluBody,
  type PluItem,
  type Scale,
  type ScaleBody,
  type ScaleGroup,
  type ScaleGroupBody,
  type SyncHistoryRow,
} from '../scales';

/** A group or scale that is being written has no place until one is chosen. */
type Placed<T extends { location_id: string }> = Omit<T, 'location_id'> & { location_id: string | null };

/** The place that is set, or for something new the first one that is open. */
export const placeOf = (
  chosen: string | null,
  isNew: boolean,
  places: readonly Pick<StockLocation, 'id' | 'active'>[],
) => chosen ?? (isNew ? (places.find((place) => place.active)?.id ?? null) : null);

// ---------------------------------------------------------------- a scale

type Text = 'brand' | 'model' | 'ip_address' | 'port' | 'com_port' | 'baud_rate';
export type ScaleDraft = Omit<Placed<ScaleBody>, Text> & Record<Text, string>;

export const newScale: ScaleDraft = {
  name: '',
  location_id: null,
  brand: '',
  model: '',
  connection_type: 'LAN',
  ip_address: '',
  port: '',
  com_port: '',
  baud_rate: '',
  scale_group_id: null,
  sync_schedule: 'manual',
  active: true,
};

export const scaleDraft = (scale: Scale): ScaleDraft => ({
  name: scale.name,
  location_id: scale.location_id,
  brand: scale.brand ?? '',
  model: scale.model ?? '',
  connection_type: scale.connection_type,
  ip_address: scale.ip_address ?? '',
  port: String(scale.port ?? ''),
  com_port: scale.com_port ?? '',
  baud_rate: String(scale.baud_rate ?? ''),
  scale_group_id: scale.scale_group_id ?? null,
  sync_schedule: scale.sync_schedule,
  active: scale.active,
});

const outside = (digits: string, from: number, to: number) =>
  digits !== '' && (Number(digits) < from || Number(digits) > to);

/** Why a scale can't be saved: the end of a key under "mobile.inv2.sc.err.". */
export function scaleFault(draft: ScaleDraft) {
  const { connection_type: type, port, baud_rate: baud } = draft;
  if (!draft.name.trim() || !draft.location_id) return 'required';
  if (type === 'LAN' && !(draft.ip_address.trim() && port)) return 'lan_requires_ip_port';
  if (type === 'RS232' && !(draft.com_port.trim() && baud)) return 'serial_requires_com_baud';
  if (outside(port, 1, 65_535)) return 'port_range';
  return outside(baud, 1200, 921_600) ? 'baud_range' : null;
}

export const scaleBody = (draft: ScaleDraft): ScaleBody => ({
  name: draft.name.trim(),
  location_id: draft.location_id ?? '',
  brand: orNull(draft.brand),
  model: orNull(draft.model),
  connection_type: draft.connection_type,
  ip_address: orNull(draft.ip_address),
  port: draft.port ? Number(draft.port) : null,
  com_port: orNull(draft.com_port),
  baud_rate: draft.baud_rate ? Number(draft.baud_rate) : null,
  scale_group_id: draft.scale_group_id,
  sync_schedule: draft.sync_schedule,
  active: draft.active,
});

// ---------------------------------------------------------------- a group

export type GroupDraft = Placed<ScaleGroupBody>;
export const newGroup: GroupDraft = { name: '', location_id: null, active: true, departments: [], product_ids: [] };

export const groupDraft = ({ name, location_id, active, departments, product_ids }: ScaleGroup): GroupDraft => ({
  name,
  location_id,
  active,
  departments,
  product_ids,
});

/** The departments with what was typed; null when there is nothing to add. */
export function withDepartment(departments: readonly string[], typed: string): string[] | null {
  const name = typed.trim();
  return name && !departments.includes(name) ? [...departments, name] : null;
}

/** The products that a scale can weigh and knows by a code. */
export const offeredProducts = (items: readonly PluItem[]) =>
  items.filter((item) => item.sold_by_weight && item.active_for_scale && item.plu_code);

/** The chosen products first, otherwise in their order. */
export const chosenFirst = (items: readonly PluItem[], chosen: readonly string[]) => {
  const ids = new Set(chosen);
  return [...items.filter((i) => ids.has(i.product_id)), ...items.filter((i) => !ids.has(i.product_id))];
};

// ---------------------------------------------------------------- a product on the scales

export type PluDraft = Record<Exclude<keyof PluBody, 'active_for_scale'>, string> & { active_for_scale: boolean };
export const noPlu: PluDraft = {
  plu_code: '',
  scale_product_code: '',
  scale_label_name: '',
  scale_department: '',
  active_for_scale: false,
};

export const pluDraft = (item: PluItem): PluDraft => ({
  plu_code: item.plu_code ?? '',
  scale_product_code: item.scale_product_code ?? '',
  scale_label_name: item.scale_label_name ?? '',
  scale_department: item.scale_department ?? '',
  active_for_scale: item.active_for_scale,
});

export const pluBody = (draft: PluDraft): PluBody => ({
  plu_code: orNull(draft.plu_code),
  scale_product_code: orNull(draft.scale_product_code),
  scale_label_name: orNull(draft.scale_label_name),
  scale_department: orNull(draft.scale_department),
  active_for_scale: draft.active_for_scale,
});

/** Both codes are digits; either may be missing. */
export const hasPluCodes = ({ plu_code, scale_product_code }: PluBody) =>
  [plu_code, scale_product_code].every((code) => code === null || /^[0-9]+$/.test(code));

export const countPlus = (items: readonly PluItem[]) => ({
  ready: items.filter((item) => item.active_for_scale && item.scale_product_code).length,
  pending: items.filter((item) => item.scale_sync_status === 'pending').length,
});

/** The formats that the company has switched on; all of them when it has not chosen. */
export const offeredFormats = (enabled: readonly string[]) =>
  enabled.length > 0 ? PLU_FORMATS.filter((format) => enabled.includes(format.id)) : PLU_FORMATS;

// ---------------------------------------------------------------- syncs

export const withStatus = (rows: readonly SyncHistoryRow[], status: string) =>
  status === 'all' ? rows : rows.filter((row) => row.status === status);
