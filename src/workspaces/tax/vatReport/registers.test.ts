import type { VatReport, VatReportRow } from '../vat';
import { behind, rowsOf, type Shown } from './registers';

const row = (doc_id: string, more: Partial<VatReportRow>) => ({ doc_id, ...more }) as VatReportRow;
const report = {
  sales_register: [row('sale', {})],
  purchase_register: [
    row('with', { recoverable: true }),
    row('without', { recoverable: false }),
    row('unknown', { recoverable: null }),
  ],
  zero_exempt_register: [row('zero', { vat_type: 'zero' }), row('untyped', { vat_type: null })],
} as VatReport;

test.each([
  ['standard', ['sale']],
  ['payable', ['sale']],
  ['zero', ['zero']],
  ['exempt', []],
  ['input_recoverable', ['with']],
  ['input_unrecoverable', ['without']],
])('behind the declaration’s %s stand %j', (source, documents) =>
  expect(rowsOf(report, behind(source) as Shown).map((one) => one.doc_id)).toEqual(documents),
);

test('a register without a filter is whole, one that is missing is empty, and other lines lead nowhere', () => {
  expect(rowsOf(report, { register: 'purchases', only: null })).toHaveLength(3);
  expect(rowsOf({} as VatReport, { register: 'zero', only: null })).toEqual([]);
  expect(behind('penalty')).toBeNull();
});
