import { dec, dotted, isBadNumber, numberOf, sendDec } from '@/ui/numbers';
import type { Equipment, EquipmentInput } from '../equipment';

type Typed = 'running_hours_offset' | 'pm_interval_hours' | 'pm_interval_days' | 'notes';
export type MachineForm = Omit<EquipmentInput, Typed> & Record<Typed, string>;

export const START: MachineForm = {
  ...{ code: '', name: '', work_center_id: null, running_hours_offset: '0' },
  ...{ pm_interval_hours: '', pm_interval_days: '', notes: '', active: true },
};
export const toForm = (machine: Equipment): MachineForm => ({
  code: machine.code,
  name: machine.name,
  work_center_id: machine.work_center_id,
  running_hours_offset: dec(machine.running_hours_offset) || '0',
  pm_interval_hours: numberOf(machine.pm_interval_hours) === 0 ? '' : dec(machine.pm_interval_hours),
  pm_interval_days: dec(machine.pm_interval_days),
  notes: machine.notes ?? '',
  active: machine.active,
});
export function faultOf({ code, name, running_hours_offset, pm_interval_hours }: MachineForm) {
  if (!code.trim() || !name.trim()) return 'mobile.mfg2.qual.maint.err_code_name' as const;
  return isBadNumber(running_hours_offset, pm_interval_hours) ? ('mobile.crm2.bad_number' as const) : null;
}
export const toBody = (form: MachineForm): EquipmentInput => ({
  ...form,
  code: form.code.trim(),
  name: form.name.trim(),
  running_hours_offset: dotted(form.running_hours_offset) || '0',
  pm_interval_hours: sendDec(form.pm_interval_hours),
  pm_interval_days: form.pm_interval_days === '' ? null : numberOf(form.pm_interval_days),
  notes: form.notes.trim() || null,
});
