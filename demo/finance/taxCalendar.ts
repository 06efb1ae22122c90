import type { Company } from '../company';
import { day, need, past, type Row, uuid } from '../kit';

/** What has to be filed and paid soon, and what is done this month. */
export function taxCalendar({ app, tables }: Company) {
  const filing = (tax_code: string, due: number, amount: string, more: object = {}): Row => ({
    id: uuid(`filing ${tax_code}`),
    tax_code,
    period: day(-30).slice(0, 7),
    due: day(due),
    status: 'open',
    amount,
    locked: false,
    receipt_no: null,
    filed_at: null,
    paid_at: null,
    ...more,
  });
  tables.taxFilings = [
    filing('vat', 2, '3418.20'),
    filing('payroll_income_tax_pay', 3, '1206.45'),
    filing('profit_tax', 24, '5240.00'),
    filing('property_tax', -4, '310.00', {
      status: 'paid',
      receipt_no: 'V-20418',
      filed_at: past(-6),
      paid_at: past(-5),
    }),
  ];
  app.get('/tax/calendar', (c) => {
    need(c, 'finance.tax_reports.view', 'accounting.view', 'accounting.post');
    const upcoming = tables.taxFilings.filter((row) => !row.paid_at);
    return c.json({
      upcoming,
      due_in_3_days: upcoming.filter((row) => row.due <= day(3)),
      done_this_month: tables.taxFilings.filter((row) => row.paid_at),
    });
  });
}
