import { codeText } from '@/i18n/codeText';
import { addDays, businessToday } from '@/ui/days';
import type { Tone } from '@/ui/theme';

// ---------------------------------------------------------------- the server's codes: `toneOf(PO_TONE, order.status)`

/** The statuses by which production orders are filtered. */
export const PO_STATUSES = [
  'draft',
  'pending_approval',
  'released',
  'material_reserved',
  'in_production',
  'completed',
  'closed',
  'cancelled',
] as const;
type Tones = Partial<Record<string, Tone>>;
export const PO_TONE: Tones = {
  pending_approval: 'purple',
  approved: 'teal',
  released: 'blue',
  material_reserved: 'blue',
  in_production: 'orange',
  completed: 'green',
  cancelled: 'red',
};
/** Of the operations. */
export const WO_TONE: Tones = {
  ready: 'teal',
  in_progress: 'green',
  paused: 'orange',
  done: 'blue',
  cancelled: 'red',
};
export const BOM_TONE: Tones = { pending: 'orange', approved: 'green', active: 'green', rejected: 'red' };
export const ECO_TONE: Tones = { pending: 'orange', approved: 'blue', applied: 'green', rejected: 'red' };
/** Of subcontracts. */
export const SC_TONE: Tones = { sent: 'blue', received: 'teal', invoiced: 'green', cancelled: 'red' };
/** From 1, the most urgent, to 5. */
export const PRIORITY_TONE: Tones = { 1: 'red', 2: 'orange', 4: 'teal' };

const of = (family: string) => (code: string) => codeText(`mobile.mfg2.${family}.`, code);
export const poStatusText = of('postatus');
export const woStatusText = of('wo_status');
export const bomStatusText = of('bomstatus');
export const ecoStatusText = of('pln.eco.status');
export const scStatusText = of('ctl.sc.status');
export const componentTypeText = of('ctype');

/** The day until which goods made today keep; nothing for those without a shelf life. */
export const expiryFrom = (days: number | null | undefined, today = businessToday()): string =>
  days && days > 0 ? addDays(today, days) : '';
