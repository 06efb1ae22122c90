import type { Refused } from '@/core/outbox';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { NONE } from '@/ui/format';
import { type Kinds, refusalText } from '@/ui/toldJobs';
import { avtoErr } from './errors';
import type { InspectionWrite, TimerWrite } from './mechanicActions';

/** A colleague may have written something else while the finding waited. */
const whyRefused = (refused: Refused) => {
  if (typeof refused === 'string' || refused.code !== 'newer_finding') return refusalText(refused, avtoErr);
  const { status, value } = refused;
  const now = status && status !== 'none' ? codeText('svcA.ins_', String(status)) : value;
  return textOf('svcA.newer_finding', { now: now || NONE });
};

/** What a mechanic has done without a network. The workshop has moved on since, so nothing refused is sent again. */
export const AVTO_WRITES: Kinds = {
  avto_timer: ({ action }: TimerWrite, refused) => ({
    name: textOf(`svcA.${action}_short`),
    reason: refusalText(refused, avtoErr),
    isOver: true,
    action: { label: textOf('mobile.avto.my_jobs'), opens: '/avto/mechanic' },
  }),
  avto_inspection: ({ status, value }: InspectionWrite, refused) => ({
    name: textOf('svcA.inspection'),
    reason: whyRefused(refused),
    isOver: true,
    more: [status && status !== 'none' && codeText('svcA.ins_', status), value],
  }),
};
