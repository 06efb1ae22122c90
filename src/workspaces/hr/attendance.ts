import { api, post } from '@/core/api';

export const ATTENDANCE_STATUSES = ['present', 'absent', 'half_day', 'sick', 'holiday'] as const;
export type AttendanceStatus = (typeof ATTENDANCE_STATUSES)[number];
/** An employee has one a day. */
export type AttendanceMark = { employee_id: string; work_date: string; status: AttendanceStatus };

/** `month`: YYYY-MM. */
export const fetchAttendance = (month: string) => api<AttendanceMark[]>(`/attendance?period=${month}`);
/** Takes the place of the day's mark; sent again it says the same. */
export const markAttendance = (mark: AttendanceMark) => post<AttendanceMark>('/attendance', mark);
