import { ledgerOf } from '../accounting/ledger';
import type { Company } from '../company';
import { body, type Ctx, dec, done, find, need, type Row, refuse, round2, sum } from '../kit';
import { sheet } from '../sheet';
import { assetsOf } from './assets';
import { vatOf } from './entries';
import { endOf, mustBePeriod, startOf } from './periods';
import { profitOf } from './profit';
import { EDIT, sees } from './report';

type Form = [code: string, title: string, period: 'annual' | 'quarterly' | 'monthly'];
const FORMS: Form[] = [
  ['EDV', 'ƏDV bəyannaməsi', 'monthly'],
  ['MV', 'Mənfəət vergisinin bəyannaməsi', 'annual'],
  ['EV', 'Əmlak vergisinin bəyannaməsi', 'annual'],
  ['OMV', 'Ödəmə mənbəyində tutulan verginin bəyannaməsi', 'quarterly'],
  ['AKSIZ', 'Aksiz bəyannaməsi', 'monthly'],
];
const KIND = { annual: 'year', quarterly: 'quarter', monthly: 'month' } as const;

/** Form, code of the line, its label, and where its figures come from; a line with several has a caption for each. */
const LINES: [
  form: string,
  code: string,
  label: string,
  sheet: string,
  fields: [source: string | null, caption?: string][],
][] = [
  [
    'EDV',
    '301',
    'Malların təqdim edilməsi',
    'Əsas',
    [
      ['accounts:601', 'Dövriyyə'],
      ['vat_output', 'ƏDV'],
    ],
  ],
  [
    'EDV',
    '308',
    'Digər əməliyyatlar',
    'Əsas',
    [
      [null, 'Dövriyyə'],
      [null, 'ƏDV'],
    ],
  ],
  ['EDV', '316', 'Əvəzləşdirilən ƏDV', 'Əsas', [['vat_recoverable']]],
  ['EDV', '320', 'Ödənilməli ƏDV', 'Əsas', [['=[301]-[316]']]],
  ['EDV', '901', 'Depozit hesabının qalığı', 'Əlavə 1', [['accounts:1025']]],
  ['EDV', '902', 'Düzəlişlər', 'Əlavə 1', [['manual']]],
  ['MV', '200.1', 'Satışdan gəlir', 'Əsas', [['income_sales']]],
  ['MV', '200.2', 'Digər gəlirlər', 'Əsas', [['income_other']]],
  ['MV', '200', 'Cəmi gəlir', 'Əsas', [['=[200.1]+[200.2]']]],
  ['MV', '204', 'İnzibati xərclər', 'Əsas', [['accounts:721.4,721.6,721.9']]],
  ['MV', '205', 'Vergi tutulan mənfəət', 'Əsas', [['taxable_profit']]],
  ['MV', '206', '', 'Əsas', [[null]]],
  ['EV', '401', 'Əmlakın orta illik dəyəri', 'Əsas', [['property_average']]],
  ['EV', '402', 'Əmlak vergisi', 'Əsas', [['property_tax']]],
  ['OMV', '601', 'Tutulan vergi', 'Əsas', [[null]]],
  ['AKSIZ', '701', 'Aksiz', 'Əsas', [[null]]],
];
const FIGURES: Record<string, string> = {
  vat_output: 'Satışın ƏDV-si',
  vat_recoverable: 'Əvəzləşdirilən ƏDV',
  income_sales: 'Satışdan gəlir',
  income_other: 'Digər gəlirlər',
  taxable_profit: 'Vergi tutulan mənfəət',
  property_average: 'Əmlakın orta illik dəyəri',
  property_tax: 'Əmlak vergisi',
};

/** The state's declaration forms, filled from the books. */
export function taxForms(company: Company) {
  const { app, tables } = company;
  const ledger = ledgerOf(company);
  tables.formFields = LINES.flatMap(([form, code, , , fields]) =>
    fields.map(
      ([source, caption], index): Row => ({ id: `${form} ${code} ${index}`, caption: caption ?? null, source }),
    ),
  );

  function figure(key: string, period: string): number | null {
    if (key.startsWith('vat_'))
      return period.length === 7 ? vatOf(company, period)[key === 'vat_output' ? 'output' : 'recoverable'] : null;
    if (key.startsWith('property_')) {
      const { property } = assetsOf(tables, Number(period.slice(0, 4)));
      return key === 'property_tax' ? property.annual_tax : property.average;
    }
    const profit: Record<string, unknown> =
      period.length === 7 && !period.includes('Q') ? {} : profitOf(company, period);
    return typeof profit[key] === 'number' ? profit[key] : null;
  }
  /** What the accounts, and those below them, have turned in the period. */
  function turned(codes: string[], period: string) {
    const [from, to] = [startOf(period), endOf(period)];
    const own = ledger.lines().filter((line) => {
      const fits = codes.some((code) => line.account_code === code || line.account_code.startsWith(`${code}.`));
      return fits && line.date >= from && line.date <= to;
    });
    return Math.abs(round2(sum(own, (line) => Number(line.debit) - Number(line.credit))));
  }
  /** The value of a field; a formula takes the last field of each line that it names. */
  function figureOf(form: string, source: string | null, period: string, depth = 0): number | null {
    if (!source || source === 'manual' || depth > 5) return null;
    if (source.startsWith('accounts:')) return turned(source.slice(9).split(',').filter(Boolean), period);
    if (!source.startsWith('=')) return figure(source, period);
    const terms = [...source.matchAll(/([+-]?)\s*\[([^\]]+)\]/g)];
    const values = terms.map(([, sign, code]) => {
      const field = tables.formFields.filter((one) => one.id.startsWith(`${form} ${code} `)).at(-1);
      return (sign === '-' ? -1 : 1) * (figureOf(form, field?.source ?? null, period, depth + 1) ?? 0);
    });
    return values.length > 0 ? round2(sum(values, (value) => value)) : null;
  }

  const asked = (c: Ctx) => {
    const form = FORMS.find(([code]) => code === c.req.param('form')) ?? refuse(404, 'not_found', 'Belə forma yoxdur.');
    return { form: form[0], period: () => mustBePeriod(c.req.query('period'), KIND[form[2]]) };
  };
  const linesOf = (form: string, period: string) =>
    LINES.filter(([of]) => of === form).map(([, code, label, sheet]) => ({
      line_key: `${form.toLowerCase()}_${code}`,
      code,
      sheet,
      label,
      fields: tables.formFields
        .filter((one) => one.id.startsWith(`${form} ${code} `))
        .map(({ caption, source }, index) => {
          const value = figureOf(form, source, period);
          return { index, caption, source, value: value === null ? null : dec(value) };
        }),
    }));

  app.get('/tax/forms', (c) => c.json((sees(c), FORMS.map(([form, title, period]) => ({ form, title, period })))));
  app.get('/tax/forms/:form/lines', (c) => {
    sees(c);
    const { form, period } = asked(c);
    const of = period();
    const lines = linesOf(form, of);
    const empty = lines.filter((line) => line.fields.every((field) => !field.source)).map((line) => line.code);
    return c.json({
      template: `${form}_${of.slice(0, 4)}.xlsx`,
      year: Number(of.slice(0, 4)),
      lines,
      catalogue: Object.entries(FIGURES).map(([key, label]) => ({ key, label })),
      accounts: tables.accounts.filter((one) => !one.is_group).map(({ code, name }) => ({ code, name })),
      problems: empty.length > 0 ? [`Mənbəyi olmayan sətirlər: ${empty.join(', ')}`] : [],
    });
  });
  app.put('/tax/forms/:form/lines', async (c) => {
    need(c, EDIT);
    const { form } = asked(c);
    const { line_code, field, source_key } = await body(c);
    const code = String(line_code).slice(form.length + 1);
    const row = find(tables.formFields, `${form} ${code} ${field}`);
    const known = (one: string) => tables.accounts.some((account) => account.code === one);
    const accounts = source_key.startsWith('accounts:') ? source_key.slice(9).split(',') : [];
    if (!accounts.every(known)) refuse(422, 'unknown_account', 'Belə hesab yoxdur.');
    if (
      source_key.startsWith('=') &&
      source_key.length > 1 &&
      !/^=\s*[+-]?\s*\[[^\]]+\](\s*[+-]\s*\[[^\]]+\])*\s*$/.test(source_key)
    )
      refuse(422, 'bad_formula', 'Düstur oxunmadı.');
    row.source = source_key || null;
    return done(c);
  });
  app.get('/tax/forms/:form/file', (c) => {
    sees(c);
    const { form, period } = asked(c);
    return sheet(c, [
      [form, period()],
      ...linesOf(form, period()).map((line) => [line.code, line.label, ...line.fields.map((field) => field.value)]),
    ]);
  });
}
