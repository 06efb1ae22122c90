import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { filledOf, sameFields, sameRows } from '@/core/sameFields';
import type { PointType, QualitySpec } from './qualityPoints';

export const DECISIONS = ['pass', 'quarantine', 'fail'] as const;
export type Decision = (typeof DECISIONS)[number];
export type CheckResult = 'pending' | Decision;

export type MeasurementInput = QualitySpec & { value: string | null };
export type QualityMeasurement = MeasurementInput & { ok?: boolean | null };
/** One inspection. */
export type QualityCheck = {
  id: string;
  check_no: string;
  result: CheckResult;
  point_id: string | null;
  point_name: string | null;
  point_type: PointType;
  instructions: string | null;
  product_id: string | null;
  product_name: string | null;
  lot_no: string | null;
  po_id: string | null;
  po_no: string | null;
  /** Finished goods of the order wait for the quality decision. */
  po_qc_hold: boolean;
  wo_id: string | null;
  supplier_id: string | null;
  supplier_name: string | null;
  qty: Amount | null;
  measurements: QualityMeasurement[];
  photo_count: number | null;
  note: string | null;
  created_at: string;
  checked_at: string | null;
  checked_by_name: string | null;
  /** The non-conformance that it has opened. */
  ncr_id: string | null;
  ncr_no: string | null;
};

const PATH = '/manufacturing/quality/checks';
export const fetchQualityChecks = (result?: string, signal?: AbortSignal) =>
  api<QualityCheck[]>(PATH + query({ result }), { signal });
export const fetchQualityCheck = (id: string, signal?: AbortSignal) =>
  api<QualityCheck>(`${PATH}/${pathId(id)}`, { signal });

/** What is left out the server takes from the point and the order. */
export type QualityCheckInput = {
  point_id: string | null;
  point_type?: PointType | null;
  po_id: string | null;
  wo_id?: string;
  product_id?: string | null;
  supplier_id?: string | null;
  lot_no?: string | null;
  qty?: string | null;
  note?: string | null;
};
export const createQualityCheck = createsRecord({
  kind: 'quality_check',
  of: (_: QualityCheckInput) => 'all',
  list: (_, signal) => fetchQualityChecks(undefined, signal),
  same: (there, sent) => sameFields(there, filledOf(sent)),
  name: ({ check_no }) => check_no,
  send: (body, signal) => post<QualityCheck>(PATH, body, { signal }),
});

export type CheckRecord = {
  measurements: MeasurementInput[];
  qty: string | null;
  photo_count: number;
  note: string | null;
};
type Fail = { rejected_qty: string | null; ncr_title: string | null };
type Recorded = { id: string; body: CheckRecord & Fail & { result: Decision | null; decide: boolean } };
const record = (decides: boolean) =>
  changesState({
    kind: decides ? 'quality_decision' : 'quality_draft',
    decides,
    of: ({ id }: Recorded) => id,
    read: fetchQualityCheck,
    reached: (there, { body: { result, measurements, qty, photo_count, note } }) =>
      there?.result === (result ?? 'pending') &&
      sameFields(there, { qty, photo_count, note }) &&
      sameRows(there.measurements, measurements),
    send: ({ id, body }, signal) => post<QualityCheck>(`${PATH}/${pathId(id)}/record`, body, { signal }),
  });
const [decide, keepDraft] = [record(true), record(false)];

const NO_FAIL: Fail = { rejected_qty: null, ncr_title: null };
/** Keeps what was measured, without a decision. */
export const saveCheckDraft = async (id: string, body: CheckRecord) =>
  (await keepDraft({ id, body: { ...body, ...NO_FAIL, result: null, decide: false } })) as QualityCheck;
/** `fail`: how much is rejected, and what the non-conformance is called; only for "fail". */
export const decideCheck = async (id: string, result: Decision, body: CheckRecord, fail: Fail = NO_FAIL) =>
  (await decide({
    id,
    body: { ...body, ...(result === 'fail' ? fail : NO_FAIL), result, decide: true },
  })) as QualityCheck;
