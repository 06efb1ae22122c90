/*
 * Keeps one attendance mark per employee and day, and serves and changes them over two routes. The
 * example marks are made at the first reading or writing, not at setup, so employees and calendar
 * days added in between are taken into account.
 */
import type { Company } from '../company';
import { body, day, find, need, refuse } from '../kit';
import { calendarOf } from './calendar';

/**
 * The order matters: the examples use place 0 for a usual day and places 1 to 3 for the
 * exceptions.
 */
const MARKS = ['present', 'absent', 'half_day', 'sick', 'holiday'];

/** Who was at work on each day. */
export function attendance(company: Company) {
  const { app, tables } = company;
  const { daysOf, works } = calendarOf(company);
  const markOf = (employee_id: string, work_date: string, status: string) => ({
    ...{ id: `${employee_id} ${work_date}`, employee_id, work_date, status },
  });
  tables.attendance = [];
  let told = false;
  /** The last weeks, until yesterday. */
  const known = () => {
    if (!told) {
      const days = daysOf(day(-45), day(-1)).filter(works);
      const people = tables.employees.filter((one) => one.active);
      // Every twelfth person has no marks. The rest are present unless i * 7 + n * 3 divides by
      // 29: i = 2, n = 5 gives 29, and (2 + 5) % 3 = 1 picks half_day.
      tables.attendance = people.flatMap((one, i) =>
        days.flatMap(({ date }, n) =>
          i % 12 === 7 ? [] : markOf(one.id, date, (i * 7 + n * 3) % 29 ? 'present' : MARKS[1 + ((i + n) % 3)]),
        ),
      );
      told = true;
    }
    return tables.attendance;
  };
  app.get('/attendance', (c) => {
    need(c, 'hr.read', 'hr.write');
    const { period = '' } = c.req.query();
    return c.json(known().filter((one) => one.work_date.startsWith(period)));
  });
  app.post('/attendance', async (c) => {
    need(c, 'hr.write');
    const { employee_id, work_date, status } = await body(c);
    // Dates are compared as text, which works for YYYY-MM-DD; today itself is accepted.
    if (work_date > day()) refuse(422, 'future_date', 'Gələcək gün qeyd edilmir.');
    if (!MARKS.includes(status)) refuse(422, 'bad_status', 'Belə status yoxdur.');
    const mark = markOf(find(tables.employees, employee_id).id, work_date, status);
    // Goes through known() so that the examples exist first; otherwise the first later reading
    // would build them over this mark. The old mark of the same day is replaced.
    tables.attendance = [...known().filter((one) => one.id !== mark.id), mark];
    return c.json(mark);
  });
}
