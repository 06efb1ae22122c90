import type { Company } from '../company';
import { hides } from '../hr/staff';
import { body, day, dec, find, need, type Row, refuse, uuid } from '../kit';
import { lineOf, ruleOn, statutoryLines, total } from './statutory';

const SEES = ['payroll.run', 'hr.settings', 'payroll.approve', 'payroll.view_amounts'];
const PAY_RULES: [code: string, label: string, basis: string, multiplier: string, more?: object][] = [
  ['ONSHORE_HOURS', 'Hours worked', 'HOURLY_RATE', '1.00'],
  ['ONSHORE_OVERTIME_HOURS', 'Overtime', 'OVERTIME_RATE', '1.00'],
  ['ONSHORE_NIGHT_HOURS', 'Night work', 'HOURLY_RATE', '0.40'],
  ['ONSHORE_HOLIDAY_HOURS', 'Work on holidays', 'HOURLY_RATE', '2.00'],
  ['ONSHORE_REST_DAY_HOURS', 'Work on rest days', 'HOURLY_RATE', '2.00'],
  ['FEEDING_BREAK_HOURS', 'Nursing breaks', 'HOURLY_RATE', '1.00'],
  ['REDUCED_TIME_HOURS', 'Reduced hours', 'HOURLY_RATE', '1.00'],
  [
    ...(['MEAL_ALLOWANCE_DAYS', 'Meals', 'FLAT_PER_UNIT', '1.00'] as const),
    { flat_amount: '5.00', exempt_per_unit: '4.00', exempt_income_tax: true, exempt_contributions: true },
  ],
  ['TRANSPORT_ALLOWANCE_DAYS', 'Transport', 'FLAT_PER_UNIT', '1.00', { flat_amount: '2.00', active: false }],
];
/** Work on holidays and rest days is paid double at least. */
const DOUBLE = ['ONSHORE_HOLIDAY_HOURS', 'ONSHORE_REST_DAY_HOURS'];

const rates = (incomeTax: object, employer: string) => ({
  incomeTax,
  spf: {
    ...{ employee: '0.03', employeeBandThreshold: '200', employeeHighRate: '0.10' },
    ...{ employer, employerBandThreshold: '200', employerHighRate: '0.15' },
  },
  unemployment: { employee: '0.005', employer: '0.005' },
  medical: { threshold: '2500', lowRate: '0.02', highRate: '0.005' },
  lifeInsuranceCapRate: '0.50',
  employerLifeInsuranceRate: '0',
});

/** By what the payroll reckons: its settings, how each kind of hours is paid, and the rates of the law. */
export function payRules(company: Company) {
  const { app, tables } = company;
  const year = Number(day().slice(0, 4));
  tables.hrSettings = [
    {
      id: 'settings',
      ...{ payroll_basis: 'TIMESHEET', approver_must_differ: true, overtime_rounding_minutes: 30 },
      ...{ night_start: '22:00:00', night_end: '06:00:00', standard_daily_hours: '8.00', max_daily_hours: '12.00' },
      ...{ max_monthly_overtime_hours: '16.00', vacation_reference_months: 12, vacation_days_per_month: '30.4' },
      ...{ sick_pay_percent: '80.00', hard_conditions_rate: '0.10', life_insurance_max_share: '0.50' },
      ...{ allow_backdated_leave: true, statutory_sector: 'NON_OIL_PRIVATE' },
    },
  ];
  tables.payRules = PAY_RULES.map(([category_code, label, basis, multiplier, more]) => ({
    id: uuid(`pay rule ${category_code}`),
    ...{ category_code, label, basis, multiplier, flat_amount: null, gross_up_factor: null, exempt_per_unit: '0.00' },
    ...{ exempt_income_tax: false, exempt_contributions: false, alimony_eligible: true, active: true, ...more },
  }));
  tables.statutoryRules = [
    {
      id: uuid('statutory rule 2'),
      ...{ code: `AZ-${year}`, effective_from: `${year}-01-01`, effective_to: null, notes: 'Qeyri-neft özəl sektor' },
      rule_json: rates(
        {
          ...{ floor: '200', lowRate: '0.03', bracket: '2500', highRate: '0.10', highBase: '75' },
          ...{ topThreshold: '8000', topRate: '0.14' },
        },
        '0.22',
      ),
    },
    {
      id: uuid('statutory rule 1'),
      ...{
        code: `AZ-${year - 1}`,
        effective_from: `${year - 7}-01-01`,
        effective_to: `${year - 1}-12-31`,
        notes: null,
      },
      rule_json: rates(
        {
          ...{ floor: '8000', lowRate: '0', bracket: '8000', highRate: '0.14', highBase: '0' },
          ...{ topThreshold: null, topRate: null },
        },
        '0.22',
      ),
    },
  ];

  const settings = () => {
    const { id: _, ...all } = tables.hrSettings[0];
    return all;
  };
  app.get('/hr/settings', (c) => c.json((need(c, ...SEES), settings())));
  app.put('/hr/settings', async (c) => {
    need(c, 'hr.settings');
    const { overtime_rounding_minutes, ...sent } = await body(c);
    if (!(Number(overtime_rounding_minutes) > 0)) refuse(422, 'invalid_rounding', 'The step must be above 0');
    if (Object.values(sent).includes('')) refuse(422, 'value_missing', 'A value is missing');
    Object.assign(tables.hrSettings[0], sent, { overtime_rounding_minutes });
    return c.json(settings());
  });

  const amounts = ['flat_amount', 'exempt_per_unit'];
  app.get('/hr/pay-rules', (c) => c.json((need(c, ...SEES), tables.payRules.map(hides(c, amounts)))));
  app.put('/hr/pay-rules/:id', async (c) => {
    need(c, 'hr.settings');
    const rule = find(tables.payRules, c.req.param('id'));
    const sent = await body(c);
    const factor = Number(sent.multiplier) * (sent.basis === 'OVERTIME_RATE' ? 2 : 1);
    if (!(factor >= 0)) refuse(422, 'invalid_multiplier', 'The multiplier must not be below 0');
    if (DOUBLE.includes(rule.category_code) && factor < 2) refuse(422, 'below_statutory', 'At least double');
    return c.json(hides(c, amounts)(Object.assign(rule, sent)));
  });

  app.get('/hr/statutory-rules', (c) => c.json((need(c, ...SEES), tables.statutoryRules)));
  app.put('/hr/statutory-rules/:id', async (c) => {
    need(c, 'hr.settings');
    const rule = find(tables.statutoryRules, c.req.param('id'));
    const sent = await body(c);
    const others = tables.statutoryRules.filter((one) => one !== rule);
    const until = (one: Record<string, any>) => one.effective_to ?? '9999';
    if (until(sent) < sent.effective_from) refuse(422, 'invalid_dates', 'The end is before the start');
    if (others.some((one) => one.code === sent.code)) refuse(409, 'duplicate_code', sent.code);
    const other = others.find((one) => one.effective_from <= until(sent) && until(one) >= sent.effective_from);
    if (other) refuse(409, 'rule_overlap', other.code);
    if (Number(sent.rule_json.spf.employee) > 1) refuse(422, 'invalid_rule', 'A rate is above 100%');
    return c.json(Object.assign(rule, sent));
  });

  app.post('/hr/statutory/preview', async (c) => {
    need(c, ...SEES);
    const sent = await body(c);
    const on = sent.on ?? day();
    const rule = ruleOn(company, on) ?? refuse(422, 'no_rule', `no statutory rule in force on ${on}`);
    const [gross, exempt, sick, life] = ['gross', 'exempt', 'sick', 'life_insurance'].map((name) => Number(sent[name]));
    const lines = statutoryLines(rule, { gross, untaxed: exempt, uninsured: exempt + sick, life });
    const taxes = total(lines, 'DEDUCTION');
    if (sent.alimony_rate)
      lines.push(lineOf('DEDUCTION', 'ALIMONY', 'Alimony', (gross - lines[0].amount) * Number(sent.alimony_rate)));
    if (life) lines.push(lineOf('DEDUCTION', 'LIFE_INSURANCE', 'Life insurance', life));
    const hide = hides(c, ['gross', 'net_pay', 'employer_cost', 'employee_total', 'employer_total']);
    const employer = total(lines, 'EMPLOYER');
    return c.json({
      ...hide({
        ...{ id: 'preview', gross: dec(gross), net_pay: dec(gross - total(lines, 'DEDUCTION')) },
        ...{ employer_cost: dec(gross + employer), employee_total: dec(taxes), employer_total: dec(employer) },
      } as Row),
      rule_code: rule.code,
      trace: lines.map(({ kind: _, ...line }) => hides(c, ['amount'])({ ...line, amount: dec(line.amount) } as never)),
    });
  });
}
