import { api, keptAnswer, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export type DowntimeReasonInput = {
  code: string;
  name_az: string;
  name_ru: string | null;
  name_en: string | null;
  /** A planned stop. */
  planned: boolean;
  active: boolean;
};
/** Why an operation stands still, or why goods went to waste. */
export type DowntimeReason = DowntimeReasonInput & { id: string };

const PATH = '/manufacturing/downtime-reasons';
/** The inactive ones too. Without a network it gives what the phone has kept: a form asks through `fromServer`. */
export const fetchDowntimeReasons = (kind: 'downtime' | 'scrap' = 'downtime', signal?: AbortSignal) =>
  api<DowntimeReason[]>(PATH + query({ kind }), { signal });

/** What the phone has kept of them. */
export const keptDowntimeReasons = (kind: 'downtime' | 'scrap') => keptAnswer<DowntimeReason[]>(PATH + query({ kind }));

const createReason = createsRecord({
  kind: 'downtime_reason',
  of: (_: DowntimeReasonInput) => 'all',
  list: (_, signal) => fetchDowntimeReasons('downtime', signal),
  same: (there, sent) => sameFields(there, sent),
  name: ({ code, name_az }) => `${code} · ${name_az}`,
  send: (body, signal) => post<DowntimeReason>(PATH, body, { signal }),
});
/** Without an id a new one, for stops. */
export const saveDowntimeReason = savesRecord(createReason, (id, body) =>
  put<DowntimeReason>(`${PATH}/${pathId(id)}`, body),
);
