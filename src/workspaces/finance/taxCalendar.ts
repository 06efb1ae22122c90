import { api } from '@/core/api';

export type TaxCalendar = { due_in_3_days: { tax_code: string; period: string }[] };
export const fetchTaxCalendar = () => api<TaxCalendar>('/tax/calendar');
