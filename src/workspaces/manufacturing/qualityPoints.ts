import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';

export const POINT_TYPES = ['incoming', 'operation', 'final', 'lab'] as const;
export type PointType = (typeof POINT_TYPES)[number];
/** What is measured. A limit may be missing. */
export type QualitySpec = { name: string; min: string | null; max: string | null; unit: string | null };

export type QualityPointInput = {
  name: string;
  point_type: PointType;
  /** Null: all products. */
  product_id: string | null;
  category_id: string | null;
  operation_name: string | null;
  frequency: 'every_lot' | 'sample';
  /** One lot in so many. */
  sample_n: number;
  specs: QualitySpec[];
  instructions: string | null;
  active: boolean;
};
/** What is checked, where and how often. */
export type QualityPoint = QualityPointInput & { id: string; product_name: string | null };

const PATH = '/manufacturing/quality/points';
/** The inactive ones too. */
export const fetchQualityPoints = (signal?: AbortSignal) => api<QualityPoint[]>(PATH, { signal });

const createPoint = createsRecord({
  kind: 'quality_point',
  of: (_: QualityPointInput) => 'all',
  list: (_, signal) => fetchQualityPoints(signal),
  same: (there, { specs, ...head }) => sameFields(there, head) && sameRows(there.specs, specs),
  send: (body, signal) => post<QualityPoint>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveQualityPoint = savesRecord(createPoint, (id, body) =>
  put<QualityPoint>(`${PATH}/${pathId(id)}`, body),
);
