import { codeText } from '@/i18n/codeText';
import { dotted, isBadMoney, num } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';

type Figure = {
  /** 0 won't do. */
  positive?: boolean;
  /** What may mean thousands: `isBadQty` for quantities, `isBadNumber` for hours. */
  isBad?: (text: string) => boolean;
};
/** A typed figure as the server takes it: the text with a point. Empty for nothing, below zero and what is no number. */
export function typedDec(text: string, { positive = false, isBad = isBadMoney }: Figure = {}): string {
  const n = num(text);
  return !isBad(text) && (positive ? n > 0 : n >= 0) ? dotted(text) : '';
}

// ---------------------------------------------------------------- the server's codes: `WO_TONE[order.status] ?? 'grey'`

type Tones = Partial<Record<string, Tone>>;
export const WO_TONE: Tones = {
  planned: 'blue',
  assigned: 'purple',
  in_progress: 'orange',
  completed: 'teal',
  billing_ready: 'green',
  invoiced: 'green',
  cancelled: 'red',
};
export const REQ_TONE: Tones = {
  new: 'blue',
  assigned: 'purple',
  in_progress: 'orange',
  resolved: 'green',
  cancelled: 'red',
};
export const QUOTE_TONE: Tones = { sent: 'blue', approved: 'green', rejected: 'red', converted: 'purple' };
export const PRIORITY_TONE: Tones = { normal: 'blue', high: 'orange', urgent: 'red' };

const of = (family: string) => (code: string) => codeText(`mobile.svc2.${family}.`, code);
export const woStatusText = of('status');
export const reqStatusText = of('reqstatus');
export const quoteStatusText = of('quotestatus');
export const priorityText = of('priority');
export const pricingText = of('pricing');
export const timeKindText = of('timekind');
export const answerTypeText = of('answertype');
export const attachmentKindText = of('attkind');
export const quoteKindText = of('quotekind');
export const assignmentText = of('assign');
