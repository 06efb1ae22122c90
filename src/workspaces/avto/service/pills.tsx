import { codeText } from '@/i18n/codeText';
import { Pill } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { WO_TONE, WORK_TONE } from '../serviceKit';

/** Where a work order stands. */
export const StagePill = ({ stage }: { stage: string }) => (
  <Pill label={codeText('svcA.st_', stage)} tone={toneOf(WO_TONE, stage)} />
);

/** How far the work on one job is. */
export const WorkPill = ({ status }: { status: string }) => (
  <Pill label={codeText('svcA.ws_', status)} tone={toneOf(WORK_TONE, status)} />
);
