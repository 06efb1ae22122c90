import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import type { Kinds } from '@/ui/toldJobs';
import type { InspectionWrite, TimerWrite } from './mechanicActions';

/** What a mechanic has done without a network. */
export const AVTO_WRITES: Kinds = {
  avto_timer: ({ action }: TimerWrite) => ({ name: textOf(`svcA.${action}_short`) }),
  avto_inspection: ({ status, value }: InspectionWrite) => ({
    name: textOf('svcA.inspection'),
    more: [status && status !== 'none' && codeText('svcA.ins_', status), value],
  }),
};
