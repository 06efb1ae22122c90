import type { OutboxJob } from '@/core/outbox';
import { type Kinds, tellJob } from '@/ui/toldJobs';
import { ASSET_WRITES } from './assets/unsent';
import { AVTO_WRITES } from './avto/unsent';
import { COURIER_WRITES } from './courier/unsent';
import { FIELD_WRITES } from './field/unsent';
import { FLOOR_WRITES } from './manufacturing/unsent';
import { TILL_WRITES } from './pos/unsent';

/** Everything that may wait on the phone, in words. */
export const ALL_WRITES: Kinds = {
  ...TILL_WRITES,
  ...FIELD_WRITES,
  ...COURIER_WRITES,
  ...ASSET_WRITES,
  ...AVTO_WRITES,
  ...FLOOR_WRITES,
};

export const namesOf = (jobs: readonly OutboxJob[]) => jobs.map((job) => tellJob(ALL_WRITES, job).title);
