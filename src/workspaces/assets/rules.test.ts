import { initI18n } from '@/i18n/i18n';
import { type DisposalForm, disposalBody, disposalDay, disposalLines, divided, modernised } from './act/rules';
import { type FixedAsset, labelFiles } from './assets';
import { actionsOn, eventDetail, monthlyText, totalText } from './card/rules';
import type { DisposalPreview } from './disposals';
import type { FaLists } from './lists';

beforeAll(() => initI18n());

const months = (...status: string[]) =>
  status.map((one, i) => ({ period: `2025-${String(i + 1).padStart(2, '0')}-01`, status: one }));
const asset = (more: object = {}) =>
  ({
    ...{ status: 'in_use', quantity: 1, accounting_standard: 'numss' },
    ...{ cost: '12600.50', opening_accumulated: '0', salvage: '1200', nbv: '12600.50' },
    ...{ useful_life_months: 72, monthly: '158.34' },
    schedule: { months_count: 72, total: '11400.50', years: [], months: [] },
    ...more,
  }) as unknown as FixedAsset;

const both = { manages: true, runs: true };
test.each([
  [{ status: 'draft' }, both, 'commission label edit'],
  [{ status: 'not_in_use' }, both, 'commission label edit transfer modernise ic-transfer dispose'],
  [{ quantity: 2 }, both, 'label edit transfer modernise pause split ic-transfer dispose'],
  [{ status: 'paused' }, { manages: true, runs: false }, 'label edit transfer modernise resume ic-transfer'],
  [{ accounting_standard: 'ifrs' }, { manages: false, runs: true }, 'label revalue dispose'],
  [{ status: 'not_in_use', accounting_standard: 'ifrs' }, { manages: false, runs: true }, 'label dispose'],
  [{ status: 'sold', quantity: 2 }, both, 'label edit'],
])('what is offered on %j to %j', (more, rights, offered) =>
  expect(actionsOn(asset(more), rights).join(' ')).toBe(offered),
);

test('a monthly amount is explained only by a sum that gives it', () => {
  expect(monthlyText(asset())).toBe('(12 600,50 − 1 200,00) ÷ 72 = 158,34');
  expect(monthlyText(asset({ monthly: '150.01' }))).toBe('150,01');
  expect(monthlyText(asset({ schedule: { months_count: 0 } }))).toBe('');
  expect(totalText(asset())).toBe('= 12 600,50 − 1 200,00');
  expect(totalText(asset({ cost: '15000' }))).toBe('');
});

const lists = { locations: [{ id: '1', name: 'Anbar' }], employees: [], cost_centers: [] } as unknown as FaLists;
test.each([
  ['depreciation', { period: '2026-03-01', amount: '150.01' }, '03.2026: 150,01'],
  ['modernisation', { added: '300', cost: '1300', monthly: '20' }, '+300,00 → 1 300,00 · Aylıq amortizasiya: 20,00'],
  ['transfer', { location_id: '1', responsible_employee_id: '9' }, 'Məkan: – → Anbar; Cavabdeh şəxs: ? → ?'],
  ['edited', { vin: 'x', colour: 'y' }, 'VIN, colour'],
  ['sold', { doc_no: 'SL-1', amount: '0', gain_loss: '-12' }, 'SL-1 · Zərər 12,00'],
  ['paused', null, ''],
])('the history tells what "%s" has changed', (type, after, text) => {
  const before = { responsible_employee_id: '8' };
  expect(eventDetail({ id: '', date: '', type, before, after }, lists)).toBe(text);
});

test('months that are posted, even in part, take nothing of a modernisation', () => {
  const schedule = { months: months('posted', 'partial', 'planned', 'planned') };
  expect(modernised(asset({ schedule, nbv: '1300' }), 100, 0)).toMatchObject({ left: 2, monthly: 100 });
  expect(modernised(asset({ schedule: { months: [] } }), 100, 0)).toMatchObject({ left: 0, monthly: 0 });
});

test('the two parts of a split card add up to the whole', () => {
  expect(divided('100.01', 2, 1)).toEqual({ stays: 50, goes: 50.01 });
  expect(divided('4000', 4, 1)).toEqual({ stays: 3000, goes: 1000 });
});

test.each([
  [months(...Array(12).fill('posted')), '2025-12-24', '2026-01-01'],
  [months(...Array(12).fill('posted')), '2026-02-03', '2026-02-03'],
  [months('planned'), '2025-01-15', '2025-01-15'],
])('a disposal is not suggested for a month that is posted', (posted, today, day) =>
  expect(disposalDay(asset({ schedule: { months: posted } }), today)).toBe(day),
);

test('what was typed for a sale is not sent with a write-off', () => {
  const sale: DisposalForm = {
    ...{ kind: 'sale', date: '', amount: '590,5', settlement: 'cash', note: ' ' },
    customer: { id: '7', name: 'Ulduz' },
  };
  const sent = { disposal_date: '2026-01-02', note: null };
  expect(disposalBody(sale, '2026-01-02')).toEqual({
    ...sent,
    ...{ kind: 'sale', amount_incl_vat: '590.5', customer_id: '7', settlement: 'cash' },
  });
  expect(disposalBody({ ...sale, kind: 'write_off' }, '2026-01-02')).toEqual({
    ...sent,
    ...{ kind: 'write_off', amount_incl_vat: '0', customer_id: null, settlement: null },
  });
});

test('the entry of a disposal balances', () => {
  const found = { cost: '10000', accumulated: '4000', amount_incl_vat: '5900', vat: '900', gain_loss: '-1000' };
  const lines = (more: object, ...of: [boolean, string | null]) =>
    disposalLines({ ...found, ...more } as DisposalPreview, ...of).map(({ side, account, amount }) =>
      [side, account, amount].join(' '),
    );
  expect(lines({}, true, '1010')).toEqual([
    'dt 1010 5900',
    'dt 1120 4000',
    'dt 5090 1000',
    'kt 1110 10000',
    'kt 2020 900',
  ]);
  expect(lines({ accumulated: '0', vat: '0', gain_loss: '-10000' }, false, null)).toEqual([
    'dt 1120 0',
    'dt 5090 10000',
    'kt 113 10000',
  ]);
  expect(lines({ accumulated: '6000', gain_loss: '1000' }, true, '1030').at(-1)).toBe('kt 4090 1000');
});

test('many labels come in several files', () => {
  const ids = Array.from({ length: 201 }, (_, i) => String(i));
  const files = labelFiles(ids, 'https://erp.company.test');
  expect(files.map(({ name }) => name)).toEqual(['qr-labels.pdf', 'qr-labels-2.pdf', 'qr-labels-3.pdf']);
  expect(files[2].path).toBe('/fixed-assets/assets/labels.pdf?ids=200&base=https%3A%2F%2Ferp.company.test');
});
