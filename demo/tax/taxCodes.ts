/*
 * Fills the company's table of tax codes and serves it for reading, adding and changing. Versions
 * of a code share its `code` and differ in `valid_from`, and their periods must not overlap. Both
 * writing routes pass what was sent through `checked`, which refuses bad input and finds the
 * open-ended version that a new one follows. Dates are ISO text throughout, so comparing them as
 * strings compares them in time.
 */
import { accountId } from '../accounting/accounts';
import type { Company } from '../company';
import { body, day, find, need, type Row, refuse, uuid } from '../kit';
import { EDIT, sees } from './report';

const WRITES = ['accounting.post', EDIT];

/** The company's own tax codes, each a chain of versions that follow one another. */
export function taxCodes({ app, tables }: Company) {
  const year = Number(day().slice(0, 4));
  // `more` is spread last, so it overrides the defaults. The id is built from code and start date
  // together, as the code alone would give two versions the same one.
  const version = (code: string, name: string, rate: string | null, valid_from: string, more: object = {}): Row => ({
    id: uuid(`tax code ${code} ${valid_from}`),
    code,
    name,
    name_ru: null,
    tax_type: 'vat',
    rate,
    calc_method: 'on_top',
    recoverability: 'full',
    recoverable_pct: null,
    input_account_id: null,
    output_account_id: null,
    report_line: null,
    valid_from,
    valid_to: null,
    confirmed: true,
    active: true,
    note: null,
    ...more,
  });
  const accounts = { input_account_id: accountId('1060'), output_account_id: accountId('2060') };
  const kept = { tax_type: 'withholding', calc_method: 'withheld', recoverability: 'none' };
  // Dates hang on the current year, so the list keeps a past, a present and a future version
  // whenever it is made. In 2030 the first ÖMV-FŞ version ends on 2028-12-31 and the next begins
  // on 2029-01-01, without gap or overlap, while SV starts in 2031.
  tables.taxCodes = [
    version('ƏDV18', 'ƏDV 18%', '18.00', `${year - 4}-01-01`, { ...accounts, name_ru: 'НДС 18%', report_line: '301' }),
    version('ƏDV0', 'ƏDV 0%', '0.00', `${year - 4}-01-01`, { ...accounts, report_line: '302' }),
    version('ƏDV-AZAD', 'ƏDV-dən azad', null, `${year - 4}-01-01`, { calc_method: 'none', recoverability: 'none' }),
    version('ƏDV-QİSMƏN', 'Qismən əvəzləşən ƏDV', '18.00', `${year - 1}-07-01`, {
      ...accounts,
      recoverability: 'partial',
      recoverable_pct: '60.00',
      confirmed: false,
    }),
    version('ÖMV-FŞ', 'Fiziki şəxslərdən tutulan vergi', '14.00', `${year - 4}-01-01`, {
      ...kept,
      valid_to: `${year - 2}-12-31`,
    }),
    version('ÖMV-FŞ', 'Fiziki şəxslərdən tutulan vergi', '10.00', `${year - 1}-01-01`, kept),
    version('SV', 'Sadələşdirilmiş vergi', '2.00', `${year + 1}-01-01`, {
      tax_type: 'simplified',
      calc_method: 'turnover',
      recoverability: 'none',
      note: 'Gələn ildən',
    }),
    version('ƏDV20', 'Köhnə ƏDV', '20.00', `${year - 9}-01-01`, { valid_to: `${year - 5}-12-31`, active: false }),
  ];
  // An id of null matches no account and gives null, as for codes that book no VAT.
  const codeOf = (id: string | null) => tables.accounts.find((one) => one.id === id)?.code ?? null;
  app.get('/finance/tax-codes', (c) => {
    sees(c, 'accounting.view', 'accounting.post');
    return c.json(
      tables.taxCodes.map((row) => ({
        ...row,
        input_account_code: codeOf(row.input_account_id),
        output_account_code: codeOf(row.output_account_id),
      })),
    );
  });

  // Stands for an open end, so that versions without a last day can be compared like the others.
  const END = '9999-12-31';
  // Checks a version before it is stored and changes nothing itself. It counts on `refuse` to end
  // the request. `old` is the row being edited and must be the very object from the table, because
  // it is left out of the comparison by identity.
  function checked(sent: Record<string, any>, old?: Row) {
    if (!sent.code || !sent.name || !sent.valid_from) refuse(422, 'name_required', 'Kodu, adı və tarixi yazın.');
    if (sent.valid_to && sent.valid_to < sent.valid_from)
      refuse(422, 'invalid_date_range', 'Son tarix başlanğıcdan əvvəldir.');
    // Written as "not above 0" so that a missing or unreadable percentage, which becomes NaN, is
    // refused along with 0 and less.
    if (sent.recoverability === 'partial' && !(Number(sent.recoverable_pct) > 0))
      refuse(422, 'pct_required', 'Faizi yazın.');
    const others = tables.taxCodes.filter((one) => one.code === sent.code && one !== old);
    // Comes before the overlap check, which would catch this too but with a less exact message.
    if (others.some((one) => one.valid_from === sent.valid_from))
      refuse(409, 'duplicate_code', 'Bu tarixdən başlayan versiya artıq var.');
    const [from, to] = [sent.valid_from, sent.valid_to ?? END];
    // An open-ended one before a new version ends when that begins.
    const before = others.find((one) => !one.valid_to && one.valid_from < from);
    // Both ends count as in force: beside a version up to 2028-12-31, one from that day is refused
    // and one from 2029-01-01 passes. An open-ended version can't be put before a later one, since
    // it reaches to `END`; it needs a last day.
    if (others.some((one) => one !== before && one.valid_from <= to && (one.valid_to ?? END) >= from))
      refuse(409, 'version_overlap', 'Bu dövrdə başqa versiya qüvvədədir.');
    return { fields: sent, before };
  }
  // A bare date is read as midnight UTC, so taking off 24 hours lands on the day before, whatever
  // the server's time zone: 2029-01-01 gives 2028-12-31.
  const dayBefore = (date: string) => new Date(Date.parse(date) - 86_400_000).toISOString().slice(0, 10);
  app.post('/finance/tax-codes', async (c) => {
    need(c, ...WRITES);
    const { fields, before } = checked(await body(c));
    // Done once all checks have passed, so a refused request leaves the earlier version open.
    if (before) before.valid_to = dayBefore(fields.valid_from);
    const row = { id: crypto.randomUUID(), ...fields };
    tables.taxCodes.push(row);
    return c.json(row, 201);
  });
  app.put('/finance/tax-codes/:id', async (c) => {
    need(c, ...WRITES);
    const row = find(tables.taxCodes, c.req.param('id'));
    const sent = await body(c);
    // Everything is booked with the usual rate.
    if (row.code === 'ƏDV18' && Number(sent.rate) !== Number(row.rate))
      refuse(409, 'tax_code_in_use', 'Bu versiya ilə ƏDV hesablanıb.');
    // `checked` sees just what was sent, so code, name and start date must come along even when
    // unchanged. It runs before the assignment, so a refused edit leaves the row as it was.
    return c.json(Object.assign(row, checked(sent, row).fields));
  });
}
