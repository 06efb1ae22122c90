import { codeText } from '@/i18n/codeText';
import { fmtDate, fmtDateTime, joined } from '@/ui/format';
import { toneOf } from '@/ui/theme';
import type { TimelineStep } from '@/ui/timeline';
import { CHAIN, isInChain, STAGE_TONE, type Stage } from '../stages';
import type { AvtoVehicle, AvtoVehicleEvent } from '../vehicles';

const stageText = (stage: string) => codeText('avto.st_', stage);

/** The way to the stock board, then where else the car has been, in that order. */
export function stepsOf({ stage, timeline }: Pick<AvtoVehicle, 'stage' | 'timeline'>): TimelineStep[] {
  const times = timeline as Partial<Record<string, string>>;
  const later = Object.keys(times).filter((one) => !isInChain(one));
  later.sort((a, b) => (times[a] ?? '').localeCompare(times[b] ?? ''));
  return [...CHAIN, ...later].map((one) => ({
    text: stageText(one),
    end: times[one] ? fmtDate(times[one]) : null,
    ahead: !times[one],
    tone: toneOf(STAGE_TONE, one as Stage),
    strong: one === stage,
    icon: one === stage ? 'record-circle' : 'circle',
  }));
}

/** What an event says beside its name. A cost is written "freight 200", one that was taken away "removed freight 200". */
export function eventNote({ kind, message }: Pick<AvtoVehicleEvent, 'kind' | 'message'>): string | null {
  if (kind !== 'cost' || !message) return message;
  const words = message.split(' ');
  const isGone = words[0] === 'removed';
  const [type = '', ...rest] = isGone ? words.slice(1) : words;
  return `${isGone ? '− ' : ''}${codeText('avto.cost_', type)} ${rest.join(' ')}`.trim();
}

/** An event in two lines. */
export function eventLines(event: AvtoVehicleEvent): [string, string] {
  const { kind, from_stage, to_stage, message, at, actor } = event;
  const name = codeText('avto.ev_', kind);
  const moved = to_stage && [from_stage, to_stage].flatMap((one) => (one ? stageText(one) : [])).join(' → ');
  const paper = kind === 'document' && message ? codeText('avto.doc_', message) : null;
  const what = moved || paper;
  const note = kind === 'document' || to_stage ? null : eventNote(event);
  return [what ? `${name}: ${what}` : name, joined(fmtDateTime(at), actor, note)];
}
