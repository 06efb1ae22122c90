import { nextDeadlines } from './deadlines';

test('deadlines still ahead come before missed ones, and five are shown', () => {
  const dues = ['2026-03-09', '2026-04-20', null, '2026-03-10', '2026-03-01', '2026-03-25', '2026-03-12'];
  const rows = dues.map((due) => ({ due, tax_code: 'vat', period: '2026-02', status: 'open' }));
  expect(nextDeadlines(rows, '2026-03-10').map(({ due, late }) => [due, late])).toEqual([
    ['2026-03-10', false],
    ['2026-03-12', false],
    ['2026-03-25', false],
    ['2026-04-20', false],
    ['', true],
  ]);
});
