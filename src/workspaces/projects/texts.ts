import { codeText } from '@/i18n/codeText';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';

// ---------------------------------------------------------------- the server's codes: `toneOf(TASK_TINT, task.status)`

type Tones = Partial<Record<string, Tone>>;
export const HEALTH_TINT: Tones = { on_track: 'green', at_risk: 'orange', late: 'red' };
/** Of a week, and of its rows. */
export const STATE_TINT: Tones = { submitted: 'blue', returned: 'red', approved: 'green', billed: 'green' };
export const TASK_TINT: Tones = { in_progress: 'blue', blocked: 'red', done: 'green' };
/** Of what somebody has to do. */
export const ITEM_ICON = {
  task: 'checkbox-marked-outline',
  issue: 'alert-circle-outline',
  migration: 'database-import-outline',
} as const satisfies Record<string, IconName>;

const of =
  (family: string) =>
  (code: string | null | undefined): string =>
    code ? codeText(`prj.${family}.`, code) : '';
export const projectStatusText = of('st');
export const healthText = of('health');
export const actionText = of('action');
export const taskStatusText = of('task.st');
export const taskPriorityText = of('task.pr');
export const issueStatusText = of('iss.st');
export const issuePriorityText = of('iss.pr');
export const migrationStatusText = of('mig.st');
export const datasetText = of('mig.ds');
export const changeStatusText = of('chg.st');
export const setupAreaText = of('setup.areas');
export const fileKindText = of('files.kinds');
export const weekStateText = of('time.state');
export const triggerText = of('time.tr');
export const milestoneStatusText = of('time.ms_st');
