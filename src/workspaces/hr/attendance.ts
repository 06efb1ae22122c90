import { api, post } from '@/core/api';

export const ATTENDANCE_STATUSES = ['present', 'absent', 'half_day', 'sick', 'holiday'] as const;
export type AttendanceStatus = (typeof ATTENDANCE_STATUSES)[number];
/** An employee has one a day. */
export type AttendanceMark = { employee_id: string; work_date: string; status: AttendanceStatus };

/** `month`: YYYY-MM. */
export const fetchAttendance = (month: string) => api<AttendanceMark[]>(`/attendance?period=${month}`);
/** Takes the place of the day's mark; sent again it says the same. */
export const markAttendance = (mark: AttendanceMark) => post<AttendanceMark>('/attendance', mark);

/** A month's marks by employee: those of each day, and how many there are of each kind. */
export function marksByEmployee(marks: readonly AttendanceMark[]) {
  const all = new Map<string, { days: Map<string, AttendanceStatus>; counts: Map<AttendanceStatus, number> }>();
  for (const { employee_id, work_date, status } of marks) {
    const own = all.get(employee_id) ?? { days: new Map(), counts: new Map() };
    all.set(employee_id, own);
    if (!own.days.has(work_date)) own.days.set(work_date, status);
    own.counts.set(status, (own.counts.get(status) ?? 0) + 1);
  }
  return all;
}
/** With the new mark in place of the day's former one. */
export const withMark = (marks: readonly AttendanceMark[], mark: AttendanceMark): AttendanceMark[] => [
  ...marks.filter((one) => one.employee_id !== mark.employee_id || one.work_date !== mark.work_date),
  mark,
];
