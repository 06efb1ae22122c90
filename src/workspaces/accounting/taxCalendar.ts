import { api } from '@/core/api';

export type TaxDeadline = { due: string | null; tax_code: string; period: string; status: string };
export type TaxCalendar = { upcoming: TaxDeadline[]; due_in_3_days: { tax_code: string; period: string }[] };
export const fetchTaxCalendar = () => api<TaxCalendar>('/tax/calendar');
