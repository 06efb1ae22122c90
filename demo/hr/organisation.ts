import type { Company } from '../company';
import { dec, need, type Row, uuid } from '../kit';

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
    ...{ name, parent_id: null, cost_centre: null, active: i !== 5 },
  }));
  tables.positions = POSITIONS.map(([title, department, least, most], i) => ({
    id: uuid(`position ${i}`),
    code: `V${i + 1}`,
    ...{ title, department_id: tables.departments[department].id, headcount: 3 + i, active: true },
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
  app.get('/hr/departments', (c) => {
    need(c, ...sees);
    return c.json(tables.departments.map((one) => ({ ...one, employee_count: working('department_id', one.id) })));
  });
  app.get('/hr/positions', (c) => {
    need(c, ...sees);
    return c.json(tables.positions.map((one) => ({ ...one, occupied: working('position_id', one.id) })));
  });
  app.get('/hr/salary-components', (c) => c.json((need(c, ...sees), tables.salaryComponents)));
}
