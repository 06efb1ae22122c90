import { keysOf } from '@/core/mergeRows';
import { dec, dotted, isBadQty, num } from '@/ui/numbers';
import type { MaintenanceInput, MaintenanceRequest } from '../maintenance';
import type { ProductLine } from '../productField';

export type RequestForm = Omit<MaintenanceInput, 'description' | 'assigned_to' | 'parts'> & {
  description: string;
  assigned_to: string;
  parts: readonly ProductLine[];
};
export const START: RequestForm = {
  ...{ equipment_id: null, work_center_id: null, kind: 'preventive', title: '', description: '' },
  ...{ planned_start: '', planned_end: '', parts: [], parts_location_id: null, assigned_to: '' }, // null is no date
};
const toParts = (parts: MaintenanceRequest['parts']): ProductLine[] => {
  const keys = keysOf(parts, (part) => part.product_id);
  return parts.map(({ product_id, qty }, i) => ({ key: keys[i], product_id, qty: dec(qty) }));
};
export const toForm = (request: MaintenanceRequest): RequestForm => ({
  equipment_id: request.equipment_id,
  work_center_id: request.work_center_id,
  kind: request.kind,
  title: request.title,
  description: request.description ?? '',
  planned_start: request.planned_start ?? '',
  planned_end: request.planned_end ?? '',
  parts: toParts(request.parts),
  parts_location_id: request.parts_location_id,
  assigned_to: request.assigned_to ?? '',
});

/** What stands in the way of saving. */
export function faultOf({ title, equipment_id, work_center_id, planned_start, planned_end }: RequestForm) {
  if (!title.trim()) return 'mobile.mfg2.qual.maint.err_title' as const;
  if (!equipment_id && !work_center_id) return 'mobile.mfg2.qual.maint.err_target' as const;
  return planned_start === null || planned_end === null ? ('mobile.mfg2.w3.bad_datetime' as const) : null;
}
/** Whether a part would be left out although somebody has tried to say how many. */
export const hasBadPart = ({ parts }: RequestForm): boolean => parts.some(({ qty }) => isBadQty(qty));

export const partAsSent = ({ product_id, qty }: ProductLine) => ({ product_id, qty: dotted(qty) });
export const toBody = (form: RequestForm): MaintenanceInput => ({
  ...form,
  title: form.title.trim(),
  description: form.description.trim() || null,
  planned_start: form.planned_start || null,
  planned_end: form.planned_end || null,
  assigned_to: form.assigned_to.trim() || null,
  parts: form.parts.flatMap(({ product_id, qty }) =>
    product_id && num(qty) > 0 && !isBadQty(qty) ? [{ product_id, qty: dotted(qty) }] : [],
  ),
});
