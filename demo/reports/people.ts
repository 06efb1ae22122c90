import { left } from '../books/ledger';
import type { Company } from '../company';
import { salaryOn } from '../hr/staff';
import { dayOf, dec, groups, may, need, type Row, sum } from '../kit';
import { shownShift } from '../pos/shifts';
import { eachDay } from './sales';
import { askedDays, sold, tradeIn } from './trade';

/** Those who stand at the tills, those who buy, and all who work here. */
export function peopleReports(company: Company) {
  const { app, tables, books } = company;
  const { customers } = tables;
  const biggest = <R extends object>(rows: R[], of: (row: R) => unknown, most = 10) =>
    rows.sort((a, b) => Number(of(b)) - Number(of(a))).slice(0, most);

  app.get('/reports/shifts', (c) => {
    need(c, 'reports.view');
    const { has } = askedDays(c);
    const { location_id, status } = c.req.query();
    const found = tables.shifts.filter(
      (row) =>
        has(dayOf(row.started_at)) &&
        (!location_id || row.location_id === location_id) &&
        (!status || row.status === status),
    );
    return c.json({
      rows: found.map((row) => {
        const { current_expected_cash, expected_cash = current_expected_cash, ...shift } = shownShift(tables, row);
        return { ...shift, expected_cash, closing_counted: shift.closing_counted ?? null };
      }),
    });
  });

  app.get('/reports/customers-summary', (c) => {
    need(c, 'reports.view');
    const days = askedDays(c);
    const papers = tradeIn(company, days).filter((paper) => paper.party);
    const buyers = groups(papers, (paper) => paper.party?.id ?? '');
    const revenue = sum(papers, (paper) => paper.net);
    const debtors = customers
      .map((one) => ({ one, open: books.customers.open(one) }))
      .filter(({ open }) => open.length);
    const joined = (date: string) => customers.filter((one) => dayOf(one.created_at) === date).length;
    const daily_series = eachDay(days).map((date) => ({ date, new_customers: joined(date) }));
    const birthdays = new Set(eachDay(days).map((date) => date.slice(5)));
    const named = ({ id, name, phone }: Row) => ({ customer_id: id, name, phone });
    const owed = debtors.map(({ one, open }) => ({
      ...named(one),
      open_receivables: open.length,
      outstanding: dec(sum(open, left)),
    }));
    return c.json({
      totals: {
        active_customers: buyers.length,
        new_customers: sum(daily_series, (row) => row.new_customers),
        revenue: dec(revenue),
        avg_revenue: dec(revenue / (buyers.length || 1)),
        ar_open_total: dec(sum(owed, (row) => row.outstanding)),
        ar_open_count: sum(owed, (row) => row.open_receivables),
        birthdays_count: customers.filter((one) => birthdays.has(String(one.birthday_date).slice(5))).length,
      },
      daily_series,
      by_tier: groups(customers, (one) => one.tier).map(([tier, own]) => ({ tier, count: own.length })),
      top_customers: biggest(
        buyers.map(([, own]) => ({
          ...named(own[0].party as Row),
          sales_count: sold(own).length,
          spend: dec(sum(own, (paper) => paper.gross)),
        })),
        (row) => row.spend,
      ),
      top_ar: biggest(owed, (row) => row.outstanding),
    });
  });

  app.get('/reports/hr-summary', (c) => {
    const me = need(c, 'reports.view');
    const days = askedDays(c);
    const amount = (n: number) => (may(me, 'payroll.view_amounts') ? dec(n) : null);
    const staff = tables.employees.filter((one) => one.active);
    const salaryOf = (one: Row) => Number(salaryOn(company, one.id)?.monthly_base_salary ?? 0);
    const paid = tables.salaryPayments.filter((row) => days.has(dayOf(row.created_at)));
    const paidTo = (some: readonly Row[]) =>
      sum(
        paid.filter((row) => some.some((one) => one.id === row.employee_id)),
        (row) => row.amount,
      );
    const open = tables.salaryAdvances.filter((row) => row.status === 'outstanding');
    const named = (id: string) => {
      const one = tables.employees.find((row) => row.id === id);
      return { employee_id: id, name: one?.name ?? '—', role_title: one?.role_title ?? null };
    };
    const earners = groups(paid, (row) => row.employee_id).map(([id, own]) => ({
      id,
      own,
      total: sum(own, (row) => row.amount),
    }));
    return c.json({
      totals: {
        active_employees: staff.length,
        new_hires: staff.filter((one) => days.has(one.hired_at)).length,
        monthly_commitment: amount(sum(staff, salaryOf)),
        payroll_total: amount(sum(paid, (row) => row.amount)),
        payroll_count: paid.length,
        advances_outstanding: amount(sum(open, (row) => row.amount)),
        advances_open_count: open.length,
      },
      daily_series: eachDay(days).map((date) => ({
        date,
        payroll: amount(
          sum(
            paid.filter((row) => dayOf(row.created_at) === date),
            (row) => row.amount,
          ),
        ),
      })),
      by_role: groups(staff, (one) => one.role_title ?? '—').map(([role_title, own]) => ({
        role_title,
        employees: own.length,
        monthly_commitment: amount(sum(own, salaryOf)),
        paid_in_window: amount(paidTo(own)),
      })),
      top_earners: biggest(earners, (row) => row.total).map(({ id, own, total }) => ({
        ...named(id),
        payments_count: own.length,
        paid_in_window: amount(total),
      })),
      open_advances: open.map((row) => ({
        ...named(row.employee_id),
        advance_date: row.advance_date,
        account: row.account,
        note: row.note,
        outstanding: amount(Number(row.amount)),
      })),
    });
  });
}
