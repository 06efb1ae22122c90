import type { Company } from '../company';
import { body, type Ctx, dec, done, find, may, need, type Row, refuse, uuid } from '../kit';
import { AMOUNTS, hides } from './staff';

const DEPARTMENTS = ['Satış,Anbar,Mühasibat,Kadrlar,Çatdırılma,Köhnə filial'];
const POSITIONS: [title: string, department: number, least: number, most: number][] = [
  ['Satış müdiri', 0, 1500, 2600],
  ['Satıcı', 0, 600, 950],
  ['Anbardar', 1, 700, 1100],
  ['Mühasib', 2, 1200, 2000],
  ['Kadrlar üzrə mütəxəssis', 3, 900, 1500],
  ['Sürücü', 4, 650, 1000],
  ['Kuryer', 4, 550, 900],
];
const COMPONENTS: [code: string, name: string, kind: string, method: string, value: string][] = [
  ['BONUS', 'Satış bonusu', 'EARNING', 'PERCENT_OF_BASE', '0.10'],
  ['FUEL', 'Yanacaq', 'EARNING', 'FIXED_AMOUNT', '80.00'],
  ['PHONE', 'Telefon limitindən artıq', 'DEDUCTION', 'FIXED_AMOUNT', '15.00'],
];

/** Departments, posts, and what is paid besides the salary. */
export function organisation({ app, tables }: Company) {
  tables.departments = DEPARTMENTS[0].split(',').map((name, i) => ({
    id: uuid(`department ${i}`),
    code: `Ş${i + 1}`,
    ...{ name, parent_id: i === 5 ? uuid('department 0') : null, cost_centre: i ? null : 'XM-1', active: i !== 5 },
  }));
  tables.positions = POSITIONS.map(([title, department, least, most], i) => ({
    id: uuid(`position ${i}`),
    code: `V${i + 1}`,
    ...{ title, department_id: tables.departments[department].id, headcount: 5 + i, active: true },
    ...{ salary_min: dec(least), salary_max: dec(most) },
  }));
  tables.salaryComponents = [...COMPONENTS, ['OLD', 'Köhnə əlavə', 'EARNING', 'FIXED_AMOUNT', '20.00'] as const].map(
    ([code, name, kind, method, value], i): Row => ({
      id: uuid(`salary component ${i}`),
      ...{ code, name, kind, method, active: code !== 'OLD' },
      default_amount: method === 'FIXED_AMOUNT' ? value : null,
      default_percent: method === 'FIXED_AMOUNT' ? null : value,
      ...{ exempt_income_tax: false, exempt_contributions: false, alimony_eligible: true },
    }),
  );
  const sees = ['hr.read', 'hr.write', 'hr.settings', 'payroll.run'];
  const working = (field: string, id: string) =>
    tables.employees.filter((one) => one.active && one[field] === id).length;

  type Rules = {
    show?: (row: Row, c: Ctx) => Row;
    check?: (sent: Record<string, any>, old: Row | null, c: Ctx) => Record<string, any>;
    /** Why one can't be deleted; without this none can. */
    used?: (row: Row) => boolean;
  };
  function list(path: string, rows: Row[], { show = (row) => row, check = (sent) => sent, used }: Rules) {
    const checked = (sent: Record<string, any>, old: Row | null, c: Ctx) => {
      if (rows.some((one) => one !== old && one.code === sent.code)) refuse(409, 'duplicate_code', sent.code);
      return check(sent, old, c);
    };
    app.get(path, (c) => {
      need(c, ...sees);
      return c.json(rows.map((row) => show(row, c)));
    });
    app.post(path, async (c) => {
      need(c, 'hr.write');
      const row = { id: crypto.randomUUID(), ...checked(await body(c), null, c) };
      rows.push(row);
      return c.json(show(row, c), 201);
    });
    app.put(`${path}/:id`, async (c) => {
      need(c, 'hr.write');
      const row = find(rows, c.req.param('id'));
      return c.json(show(Object.assign(row, checked(await body(c), row, c)), c));
    });
    if (used)
      app.delete(`${path}/:id`, (c) => {
        need(c, 'hr.write');
        const row = find(rows, c.req.param('id'));
        if (used(row)) refuse(409, 'in_use', 'People still belong to it');
        rows.splice(rows.indexOf(row), 1);
        return done(c);
      });
  }

  const { departments, positions } = tables;
  const above = (id: string | null): string[] =>
    id ? [id, ...above(departments.find((one) => one.id === id)?.parent_id ?? null)] : [];
  list('/hr/departments', departments, {
    show: (row) => ({ ...row, employee_count: working('department_id', row.id) }),
    check: (sent, old) => {
      if (old && above(sent.parent_id).includes(old.id)) refuse(422, 'department_cycle', 'It would lie within itself');
      return sent;
    },
    used: ({ id }) => working('department_id', id) > 0 || departments.some((one) => one.parent_id === id),
  });
  const BAND = ['salary_min', 'salary_max'];
  list('/hr/positions', positions, {
    show: (row, c) => hides(c, BAND)({ ...row, occupied: working('position_id', row.id) }),
    check: ({ salary_min, salary_max, ...sent }, _, c) => {
      if (!may(need(c), AMOUNTS)) return sent; // who doesn't see the band leaves it
      if (salary_min && salary_max && Number(salary_min) > Number(salary_max))
        refuse(422, 'invalid_band', 'The highest salary is below the lowest');
      return { ...sent, salary_min, salary_max };
    },
    used: ({ id }) => working('position_id', id) > 0,
  });
  list('/hr/salary-components', tables.salaryComponents, {
    check: (sent, _, c) => (need(c, AMOUNTS), sent),
  });
}
