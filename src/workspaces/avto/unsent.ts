import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import type { Kinds } from '@/ui/toldJobs';
import type { InspectionWrite, TimerWrite } from './mechanicActions';

/** What a mechanic has done without a network. The workshop has moved on since, so nothing refused is sent again. */
export const AVTO_WRITES: Kinds = {
  avto_timer: ({ action }: TimerWrite) => ({
    name: textOf(`svcA.${action}_short`),
    isOver: true,
    action: { label: textOf('mobile.avto.my_jobs'), opens: '/avto/mechanic' },
  }),
  avto_inspection: ({ status, value }: InspectionWrite) => ({
    name: textOf('svcA.inspection'),
    isOver: true,
    more: [status && status !== 'none' && codeText('svcA.ins_', status), value],
  }),
};
