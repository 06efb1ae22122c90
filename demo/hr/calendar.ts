/*
 * Works out what kind of day a date is, and from that the working days, leave days and norm hours,
 * and offers routes to read and change them. Nothing is cached: calendarOf derives each day from
 * the holidays and calendarDays tables when asked, and each norm from these and normHours, so an
 * edit shows at the next reading. workingCalendar fills the three tables and has to run before any
 * day is asked for. Dates are YYYY-MM-DD text throughout, compared as text and stepped in UTC.
 */
import type { Company } from '../company';
import { body, day, dec, find, need, type Row, sum, uuid } from '../kit';

const HOLIDAYS: [date: string, name: string, kind: string][] = [
  ['01-01', 'Yeni il bayramı', 'PUBLIC'],
  ['01-20', 'Ümumxalq hüzn günü', 'MOURNING'],
  ['03-08', 'Qadınlar günü', 'PUBLIC'],
  ['03-20', 'Novruz bayramı', 'PUBLIC'],
  ['03-21', 'Novruz bayramı', 'PUBLIC'],
  ['05-09', 'Qələbə günü', 'PUBLIC'],
  ['05-28', 'Müstəqillik günü', 'PUBLIC'],
  ['06-26', 'Silahlı Qüvvələr günü', 'PUBLIC'],
  ['11-08', 'Zəfər günü', 'PUBLIC'],
  ['12-31', 'Həmrəylik günü', 'PUBLIC'],
];
const SEES = ['hr.read', 'hr.write', 'hr.settings'];

/** The days of a year as the company works, kept for all that counts them. */
export function calendarOf({ tables }: Company) {
  const holidays = (year: number) =>
    tables.holidays.filter((one) => one.recurring || one.holiday_date.startsWith(`${year}-`));
  // A recurring holiday is matched on month and day only, any other on the whole date. Inactive
  // ones are still listed but do not make a holiday, like the company's 09-12 in the examples.
  const isHoliday = (date: string) =>
    holidays(Number(date.slice(0, 4))).some(
      (one) => one.active && one.holiday_date.slice(one.recurring ? 5 : 0) === date.slice(one.recurring ? 5 : 0),
    );
  // A date without a time is read as UTC, so the UTC weekday is right in whatever time zone this
  // runs. 0 is Sunday, 6 Saturday.
  const isWeekend = (date: string) => [0, 6].includes(new Date(date).getUTCDay());
  // UTC has no clock changes, so adding 24 hours moves exactly one date on.
  const after = (date: string, n = 1) => new Date(Date.parse(date) + n * 86_400_000).toISOString().slice(0, 10);
  function dayOf(date: string): Row {
    // A day set by hand wins over everything derived. Otherwise a holiday comes before a weekend,
    // and a weekend before a short day: 7 March on a weekday is short because of 8 March, while 20
    // March stays a holiday although 21 March is one too. Only the holidays table shortens the day
    // before, not a holiday set by hand in calendarDays.
    const set = tables.calendarDays.find((one) => one.id === date);
    const usual = isHoliday(date)
      ? 'PUBLIC_HOLIDAY'
      : isWeekend(date)
        ? 'WEEKEND'
        : isHoliday(after(date))
          ? 'PRE_HOLIDAY_SHORT'
          : 'WORKING';
    return { id: date, date, kind: set?.kind ?? usual, note: set?.note ?? null, manual: !!set };
  }
  const daysOf = (from: string, until: string) => {
    // Both ends are included; when from is after until, the result is empty.
    const days: Row[] = [];
    for (let date = from; date <= until; date = after(date)) days.push(dayOf(date));
    return days;
  };
  /** The days of a leave that take from its balance and are paid. */
  const leaveDays = (type: Row, from: string, until: string) =>
    daysOf(from, until).filter(
      ({ kind }) =>
        !(type.exclude_weekends && ['WEEKEND', 'TRANSFERRED_REST'].includes(kind)) &&
        !(type.exclude_holidays && kind === 'PUBLIC_HOLIDAY'),
    );
  // Twenty working days and one short day make 20 * 8 + 7 = 167 hours.
  const hours = (days: readonly Row[]) =>
    sum(days, ({ kind }) => (kind === 'WORKING' ? 8 : kind === 'PRE_HOLIDAY_SHORT' ? 7 : 0));
  const works = ({ kind }: Row) => ['WORKING', 'PRE_HOLIDAY_SHORT'].includes(kind);
  const monthDays = (year: number, month: number) => {
    const first = `${year}-${String(month).padStart(2, '0')}-01`;
    // month counts from 1 here but from 0 in Date.UTC, so day 0 of the next month is the last day
    // of this one: month 2 gives 28 or 29 February.
    return daysOf(first, new Date(Date.UTC(year, month, 0)).toISOString().slice(0, 10));
  };
  /** The norm of a month, and where it comes from. */
  function normOf(year: number, month: number) {
    const days = monthDays(year, month);
    // The month in this id has no leading zero, as in the "-8" of the example row; the routes that
    // write and delete norms must build it the same way.
    const set = tables.normHours.find((one) => one.id === `${year}-${month}`);
    // The calendar's count is returned as well when a norm is set by hand, so the two can be
    // compared.
    const usual = hours(days);
    return {
      month,
      norm_hours: dec(set?.norm_hours ?? usual),
      calendar_norm_hours: dec(usual),
      working_days: days.filter(works).length,
      source: set ? 'MANUAL' : 'CALENDAR',
      note: set?.note ?? null,
      stored: !!set,
    };
  }
  return { holidays, daysOf, leaveDays, monthDays, normOf, works, hours, after };
}

export function workingCalendar(company: Company) {
  const { app, tables } = company;
  const thisYear = Number(day().slice(0, 4));
  tables.holidays = [
    ...HOLIDAYS.map(([date, name, holiday_type]): Row => {
      // The year hardly matters for a recurring holiday, since only month and day are matched; the
      // list route puts the asked year in its place.
      const holiday_date = `${thisYear - 3}-${date}`;
      return { id: uuid(`holiday ${date}`), holiday_date, name, holiday_type, recurring: true, active: true };
    }),
    ...[`${thisYear}-03-30`, `${thisYear}-06-06`].map((holiday_date, i): Row => {
      const name = i ? 'Qurban bayramı' : 'Ramazan bayramı';
      return { id: uuid(name), holiday_date, name, holiday_type: 'RELIGIOUS', recurring: false, active: true };
    }),
    {
      id: uuid('holiday company'),
      ...{ holiday_date: `${thisYear}-09-12`, name: 'Şirkətin ad günü', holiday_type: 'COMPANY' },
      ...{ recurring: true, active: false },
    },
  ];
  // One weekday turned into rest and another date turned into a working day, both beyond what the
  // holidays and weekends would give.
  tables.calendarDays = [
    { id: `${thisYear}-03-24`, kind: 'TRANSFERRED_REST', note: 'Nazirlər Kabinetinin qərarı № 318' },
    { id: `${thisYear}-03-28`, kind: 'WORKING', note: 'Nazirlər Kabinetinin qərarı № 318' },
  ];
  tables.normHours = [{ id: `${thisYear}-8`, norm_hours: '160', note: 'İnventarizasiya' }];
  // Only a mark that a year was generated. The days themselves are worked out for any year, marked
  // or not.
  const stored = new Set([thisYear - 1, thisYear]);
  const { holidays, monthDays, normOf } = calendarOf(company);

  const calendar = (year: number) => {
    const months = Array.from({ length: 12 }, (_, i) => monthDays(year, i + 1));
    return {
      stored: stored.has(year),
      days: months.flat().map(({ id: _, ...one }) => one),
      months: months
        .map((_, i) => normOf(year, i + 1))
        .map(({ norm_hours, working_days }) => ({ norm_hours, working_days })),
    };
  };
  // A missing or unreadable year falls back to the current one.
  const yearAsked = (query: Record<string, string>) => Number(query.year) || thisYear;
  app.get('/hr/working-calendar', (c) => c.json((need(c, ...SEES), calendar(yearAsked(c.req.query())))));
  app.post('/hr/working-calendar/:year/generate', (c) => {
    need(c, 'hr.settings');
    const year = Number(c.req.param('year'));
    stored.add(year);
    return c.json(calendar(year));
  });
  app.put('/hr/working-calendar/days/:date', async (c) => {
    need(c, 'hr.settings');
    const id = c.req.param('date');
    const { kind, note } = await body(c);
    // Replaces the earlier setting of the date, so there is at most one row per day from here.
    tables.calendarDays = [...tables.calendarDays.filter((one) => one.id !== id), { id, kind, note }];
    return c.json({ date: id, kind, note, manual: true });
  });

  app.get('/hr/holidays', (c) => {
    need(c, ...SEES);
    const year = yearAsked(c.req.query());
    // Recurring rows are copied before their year is changed, so the table keeps the date it was
    // given.
    const shown = holidays(year).map((one) =>
      one.recurring ? { ...one, holiday_date: `${year}${one.holiday_date.slice(4)}` } : one,
    );
    return c.json(shown.sort((a, b) => a.holiday_date.localeCompare(b.holiday_date)));
  });
  app.post('/hr/holidays', async (c) => {
    need(c, 'hr.settings');
    const holiday = { id: crypto.randomUUID(), ...(await body(c)) };
    tables.holidays.push(holiday);
    return c.json(holiday, 201);
  });
  app.put('/hr/holidays/:id', async (c) => {
    need(c, 'hr.settings');
    // Changes the row in place: fields that are not sent stay as they were.
    return c.json(Object.assign(find(tables.holidays, c.req.param('id')), await body(c)));
  });
  app.delete('/hr/holidays/:id', (c) => {
    need(c, 'hr.settings');
    tables.holidays.splice(tables.holidays.indexOf(find(tables.holidays, c.req.param('id'))), 1);
    return c.body(null, 204);
  });

  app.get('/hr/norm-hours', (c) => {
    need(c, ...SEES);
    return c.json(Array.from({ length: 12 }, (_, i) => normOf(yearAsked(c.req.query()), i + 1)));
  });
  const without = (id: string) => tables.normHours.filter((one) => one.id !== id);
  app.put('/hr/norm-hours/:year/:month', async (c) => {
    need(c, 'hr.settings');
    // Number drops a leading zero, so a path with "08" reaches the same row as "8".
    const [year, month] = [Number(c.req.param('year')), Number(c.req.param('month'))];
    const id = `${year}-${month}`;
    tables.normHours = [...without(id), { id, ...(await body(c)) }];
    return c.json(normOf(year, month));
  });
  app.delete('/hr/norm-hours/:year/:month', (c) => {
    need(c, 'hr.settings');
    // Once the row is gone, normOf falls back to the hours counted from the calendar.
    tables.normHours = without(`${Number(c.req.param('year'))}-${Number(c.req.param('month'))}`);
    return c.body(null, 204);
  });
}
