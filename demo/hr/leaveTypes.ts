import type { Company } from '../company';
import { body, find, need, type Row, refuse, uuid } from '../kit';
import { SEES } from './staff';

type Type = [code: string, name: string, category: string, color: string, days: string | null, more?: object];
const TYPES: Type[] = [
  [
    ...['ANNUAL', 'Əmək məzuniyyəti', 'PAID', '#2563EB', '21'],
    {
      ...{ exclude_holidays: true, keep_balances_by_year: true, carry_forward_limit_days: null },
      seniority_brackets: [5, 10, 15].map((years, i) => ({ min_years: String(years), days: String(2 * (i + 1)) })),
    },
  ] as unknown as Type,
  ['SICK', 'Xəstəlik vərəqəsi', 'MEDICAL', '#DC2626', null, { allow_half_day: false }],
  ['UNPAID', 'Ödənişsiz məzuniyyət', 'UNPAID', '#6B7280', null, { max_consecutive_days: 30 }],
  [
    ...(['REST', 'Əlavə istirahət', 'PAID', '#0D9488', null] as const),
    {
      ...{ accrues_monthly: true, monthly_accrual_days: '0.5', exclude_weekends: true, exclude_holidays: true },
      ...{ carry_forward_limit_days: '3', negative_balance_allowed: true, max_negative_days: '2' },
    },
  ],
  ['OLD', 'Köhnə təhsil məzuniyyəti', 'EDUCATIONAL', '#F59E0B', '10', { is_active: false }],
];
const LAW: Type[] = [
  ['MATERNITY', 'Analıq məzuniyyəti', 'STATUTORY', '#DB2777', null],
  ['EDUCATION', 'Təhsil məzuniyyəti', 'EDUCATIONAL', '#7C3AED', null],
  ['FAMILY', 'Ailə səbəbləri', 'FAMILY', '#16A34A', null],
];
const typeOf = ([code, name, category, color, days, more]: Type): Row => ({
  id: uuid(`leave type ${code}`),
  ...{ code, name, category, color, paid: category !== 'UNPAID', is_active: true },
  ...{ annual_entitlement_days: days, accrues_monthly: false, monthly_accrual_days: null },
  ...{ carry_forward_limit_days: '0', carry_forward_expiry_months: null },
  ...{ exclude_weekends: false, exclude_holidays: false, negative_balance_allowed: false, max_negative_days: null },
  ...{ max_consecutive_days: null, keep_balances_by_year: false, seniority_brackets: null, allow_half_day: true },
  ...more,
});

/** The kinds of leave, and what each employee is entitled to. */
export function leaveTypes(company: Company) {
  const { app, tables } = company;
  tables.leaveTypes = TYPES.map(typeOf);
  app.get('/hr/leave-types', (c) => c.json((need(c, ...SEES, 'hr.settings'), tables.leaveTypes)));
  app.get('/hr/my/leave-types', (c) => c.json((need(c), tables.leaveTypes.filter((one) => one.is_active))));
  const checked = (sent: Record<string, any>, old?: Row) => {
    if (sent.code && tables.leaveTypes.some((one) => one.code === sent.code && one !== old))
      refuse(409, 'duplicate_code', sent.code);
    if (sent.code === 'ANNUAL' && Number(sent.annual_entitlement_days) < 21) refuse(422, 'below_statutory', '21');
    return sent;
  };
  app.post('/hr/leave-types/seed-az', (c) => {
    need(c, 'hr.settings');
    const missing = LAW.filter(([code]) => !tables.leaveTypes.some((one) => one.code === code));
    tables.leaveTypes.push(...missing.map(typeOf));
    return c.json({ created: missing.length });
  });
  app.post('/hr/leave-types', async (c) => {
    need(c, 'hr.settings');
    const type = { id: crypto.randomUUID(), ...checked(await body(c)) };
    tables.leaveTypes.push(type);
    return c.json(type, 201);
  });
  app.put('/hr/leave-types/:id', async (c) => {
    need(c, 'hr.settings');
    const type = find(tables.leaveTypes, c.req.param('id'));
    return c.json(Object.assign(type, checked(await body(c), type)));
  });
}
