import { initI18n, setLanguage } from '@/i18n/i18n';
import type { AvtoPartRow, ProposalRow } from '../parts';
import { isMaxBelowMin, isUnreadable, NEW_PART, partOfForm } from './partForm';
import { linesOf, pickOf, proposalTable, toggled } from './proposal';
import { binsOf, grouped, inBins, isVin } from './rows';

beforeAll(() => initI18n());

const row = (id: string, more: Partial<AvtoPartRow> = {}) => ({ id, name: id, bin: null, ...more }) as AvtoPartRow;
const ids = (rows: readonly AvtoPartRow[]) => rows.map(({ id }) => id).join(' ');

test.each([
  ['its head may come later', [row('a', { group: 'b' }), row('b', { group: 'b' }), row('c', { group: 'x' })], 'b ↳a c'],
  ['without its head the first one leads', [row('a', { group: 'x' }), row('c'), row('b', { group: 'x' })], 'a ↳b c'],
])('a group of parts: %s', (_, rows, listed) => {
  expect(grouped(rows).map(({ part, isAnalogue }) => (isAnalogue ? '↳' : '') + part.id)).toEqual(listed.split(' '));
});

test('a VIN has 17 digits and letters, but no O', () => {
  const codes = ['TRZA4C2E799999999', 'TRZA4C2E79999999O', 'TRZA4C2E79999999'];
  expect(codes.map(isVin)).toEqual([true, false, false]);
});

test('bins in their order, and in each the parts by name', () => {
  const rows = [row('z', { bin: 'S2' }), row('x'), row('ə', { bin: 'R10' }), row('f', { bin: 'R10' })];
  expect(binsOf([...rows, row('q', { bin: 'r1' })])).toEqual(['R10', 'S2', 'r1', '—']);
  expect([ids(inBins(rows, null)), ids(inBins(rows, 'R10')), ids(inBins(rows, '—'))]).toEqual(['ə f z x', 'ə f', 'x']);
});

const proposed = (product_id: string, more: Partial<ProposalRow> = {}): ProposalRow => ({
  ...{ product_id, name: product_id, number: null, stock: '2.500', reserved: 0, min_qty: null, max_qty: null },
  ...{ on_order: 0, proposal: '4.000', supplier_id: 's', supplier_name: 'S', last_cost: '1.20' },
  ...{ reason: 'below_min', work_orders: [], ...more },
});

test('what the buyer has typed holds, the rest follows the proposal', () => {
  const rows = [proposed('a'), proposed('b'), proposed('c', { proposal: 0 }), proposed('d', { supplier_id: null })];
  expect(rows.map((one) => pickOf(one, { b: null }))).toEqual(['4', null, null, null]);
  expect(rows.slice(0, 3).map((one) => toggled(one, { b: null }))).toEqual([null, '4', '1']);
});

test.each([
  ['1,5', ['1.5']],
  ['1,5,0', []],
  ['0', []],
  ['', []],
])('a typed quantity of "%s" is ordered as %j', (typed, sent) => {
  expect(linesOf([proposed('a')], { a: typed }).map((line) => line.qty)).toEqual(sent);
});

test('a spreadsheet reads the numbers of the proposal in its own language', async () => {
  const cells = () => proposalTable([proposed('a')], { a: '1.5' })[1];
  expect([cells()[2], cells()[7], cells()[9]]).toEqual(['2,500', '1,5', '1,20']);
  await setLanguage('en');
  expect([cells()[2], cells()[7], cells()[9]]).toEqual(['2.500', '1.5', '1.20']);
  await setLanguage('az');
});

test('a part with only a name, and one with numbers as people type them', () => {
  expect(partOfForm({ ...NEW_PART, name: ' Filtr ' })).toMatchObject({
    ...{ name: 'Filtr', sale_price: '0', cost_price: '0', part_brand: null, barcode: null, note: null },
    ...{ part_kind: 'aftermarket', unit: 'pcs', min_qty: null, numbers: [], fitment: [] },
  });
  const fit = { make: 'Tufan', model: '', from: '2010', to: '', engine: '' };
  expect(partOfForm({ ...NEW_PART, retail: '12,5', fitment: [fit] })).toMatchObject({
    sale_price: '12.5',
    fitment: [{ make: 'Tufan', model: null, year_from: 2010, year_to: null }],
  });
  expect(['1.234,50', '12.000', '12,5'].map((retail) => isUnreadable({ ...NEW_PART, retail }))).toEqual([
    true,
    true,
    false,
  ]);
  expect(['3', '', '7'].map((max) => isMaxBelowMin({ ...NEW_PART, min: '5', max }))).toEqual([true, false, false]);
});
