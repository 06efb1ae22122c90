import type { Amount } from '@/core/amount';
import { i18n } from '@/i18n/i18n';
import { NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { Equipment } from '../equipment';

export const STATUS_TONE: Partial<Record<string, Tone>> = { planned: 'blue', in_progress: 'orange', done: 'green' };

export const hours = (value: Amount | null): string => `${serverQty(value)} ${i18n.t('mobile.mfg2.qual.maint.h')}`;
/** Of a figure that is 0 as long as there is none. */
export const hoursOrNone = (value: Amount | null): string => (numberOf(value) ? hours(value) : NONE);

/** How often a machine is serviced; nothing for one without a plan. By running hours comes before by days. */
export function pmLabel(machine: Pick<Equipment, 'pm_interval_hours' | 'pm_interval_days'> | undefined): string {
  if (!machine) return '';
  const [run, days] = [machine.pm_interval_hours, machine.pm_interval_days].map((every) => numberOf(every));
  if (run > 0) return i18n.t('mobile.mfg2.qual.maint.every_hours', { n: serverQty(run) });
  if (days <= 0) return '';
  return days >= 28 && days <= 31
    ? i18n.t('mobile.mfg2.qual.maint.monthly')
    : i18n.t('mobile.mfg2.qual.maint.every_days', { n: days });
}

/** Whether a machine has run as long as it may without a service. */
export function isDue(machine: Pick<Equipment, 'pm_interval_hours' | 'hours_since_service'>): boolean {
  const [every, since] = [numberOf(machine.pm_interval_hours), numberOf(machine.hours_since_service)];
  return every !== 0 && since !== 0 && since >= every;
}
