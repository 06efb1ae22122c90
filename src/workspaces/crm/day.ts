import type { ParseKeys } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { joined } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import type { MyDay } from './reports';

/** The sections of a salesperson's day in their order, by their names in the address. */
export const DAY_SECTIONS = [
  { section: 'results', list: 'results', of: 'activity', title: 'crm.meet.results_title' },
  { section: 'overdue', list: 'overdue', of: 'activity', title: 'crm.day.overdue' },
  { section: 'today', list: 'today', of: 'activity', title: 'crm.day.today' },
  { section: 'upcoming', list: 'upcoming', of: 'activity', title: 'crm.day.upcoming' },
  { section: 'no_next', list: 'no_next_step', of: 'lead', title: 'crm.day.no_next' },
  { section: 'new_leads', list: 'new_leads', of: 'lead', title: 'crm.day.new_leads' },
] as const;

type Urgent = { list: (typeof DAY_SECTIONS)[number]['list']; icon: IconName; tint: Tone; text: ParseKeys };
const URGENT: Urgent[] = [
  { list: 'results', icon: 'clipboard-alert-outline', tint: 'red', text: 'mobile.hubu.crm_results' },
  { list: 'overdue', icon: 'alarm', tint: 'red', text: 'mobile.hubu.crm_overdue' },
  { list: 'today', icon: 'calendar-today', tint: 'purple', text: 'mobile.hubu.crm_today' },
  { list: 'no_next_step', icon: 'help-circle-outline', tint: 'orange', text: 'mobile.hubu.crm_no_next' },
  { list: 'new_leads', icon: 'account-plus-outline', tint: 'blue', text: 'mobile.hubu.crm_new_leads' },
];
/** What the home page counts of the day, and where the day tells more. */
export const urgentOf = (day: MyDay) =>
  URGENT.filter(({ list }) => day[list].length > 0).map(({ list, ...row }) => ({
    ...row,
    n: day[list].length,
    section: DAY_SECTIONS.find((part) => part.list === list)?.section,
  }));

/** Whether nothing is left to do. New leads alone are news. */
export const isAllDone = (day: MyDay) =>
  DAY_SECTIONS.every(({ list }) => list === 'new_leads' || day[list].length === 0);

/** "done today: Call 3 · Meeting 1"; empty before anything is. */
export function doneToday({ done_today }: MyDay): string {
  const done = Object.entries(done_today).filter(([, n]) => n > 0);
  if (done.length === 0) return '';
  return `${i18n.t('crm.day.done_today')}: ${joined(...done.map(([kind, n]) => `${codeText('crm.kind.', kind)} ${n}`))}`;
}
