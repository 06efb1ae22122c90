import type { Shift } from '../shifts';
import { type Closing, closeInput, closingFigures, newClosing, type Place, runningFor, totalSales } from './closing';

const closing = (counted: string, places: Partial<Record<Place, string>> = {}, more: Partial<Closing> = {}) => ({
  ...newClosing,
  counted,
  places: { ...newClosing.places, ...places },
  ...more,
});

test.each<[string, Closing, number | null, object]>([
  ['all of it goes away', closing('500', { to_safe: '300', to_bank: '200' }), null, { keep: 0, over: false }],
  ['more goes than there is', closing('500', { to_safe: '600' }), null, { keep: -100, over: true }],
  ['nothing was counted', closing('', { owner: '0.01' }), 100, { difference: null, keep: -0.01, over: true }],
  ['nothing was counted nor taken', closing(''), 100, { difference: null, counted: 0, keep: 0, over: false }],
  ['less than a qəpik off', closing('1000.004'), 1000, { difference: 0, counted: 1000 }],
  ['a qəpik short', closing('999.99'), 1000, { difference: -0.01 }],
  ['more than expected', closing('1000.5'), 1000, { difference: 0.5 }],
  ['nobody knows what there should be', closing('10'), null, { difference: null }],
  ['thirds', closing('99.99', { to_safe: '33.33', to_bank: '33.33', owner: '33.33' }), null, { keep: 0 }],
  ['a payout without its reason', closing('50', { other: '20' }, { otherNote: ' ' }), null, { lacksNote: true }],
  ['a payout with its reason', closing('50', { other: '20' }, { otherNote: 'su' }), null, { lacksNote: false }],
])('closing when %s', (_, entries, expected, figures) => {
  expect(closingFigures(entries, expected)).toMatchObject(figures);
});

test('a closing sends amounts to the qəpik that add up', () => {
  const entries = closing('250.505', { to_safe: '100', other: '20.004' }, { otherNote: ' su ', note: '' });
  expect(closeInput(entries)).toEqual({
    closing_counted: 250.51,
    closing_keep: 130.51,
    closing_to_safe: 100,
    closing_to_bank: 0,
    closing_owner_withdrawal: 0,
    closing_other_out: 20,
    closing_other_out_note: 'su',
  });
});

test('the total holds every way to pay', () => {
  const shift = {
    cash_tenders_total: '100.10',
    card_tenders_total: 20,
    credit_tenders_total: '3.00',
    partner_credit_tenders_total: '400.00',
    internal_credit_tenders_total: '50.20',
    returns_total: '9.00',
  };
  expect(totalSales(shift as Shift)).toBe(573.3);
});

test.each([
  ['2026-05-04T09:00:00Z', { d: 0, h: 3, m: 5 }],
  ['2026-05-01T10:05:59Z', { d: 3, h: 1, m: 59 }],
  ['2026-05-04T12:30:00Z', { d: 0, h: 0, m: 0 }], // the server's clock is ahead
])('a shift open since %s', (started, running) => {
  expect(runningFor(started, Date.parse('2026-05-04T12:05:00Z'))).toEqual(running);
});
