import type { TodayRates } from '../rates';
import { ratesToSend, rateText } from './todayRates';

const row = (change: Partial<TodayRates['rows'][number]>) => ({
  currency_code: 'USD',
  rate: null,
  last_rate: null,
  last_date: null,
  used: false,
  ...change,
});

test.each([
  ['the rate of the day', row({ rate: 1.7, last_rate: '1.6' }), {}, '1.7000'],
  ['else the last one', row({ last_rate: '1.65' }), {}, '1.6500'],
  ['all decimals of a finer rate', row({ last_rate: '0.011345' }), {}, '0.011345'],
  ['nothing for one that never had any', row({}), {}, ''],
  ['what was typed', row({ rate: 1.7 }), { USD: '' }, ''],
  ['never over a locked one', row({ rate: 1.7, used: true }), { USD: '9' }, '1.7000'],
])('a field of the day holds %s', (_, one, typed, text) => expect(rateText(one, typed)).toBe(text));

test.each([
  [{}, [{ currency_code: 'USD', rate: '1.7000' }]],
  [
    { EUR: '2.' },
    [
      { currency_code: 'USD', rate: '1.7000' },
      { currency_code: 'EUR', rate: '2.' },
    ],
  ],
  [{ EUR: '0' }, null],
  [{ EUR: '1.2.3' }, null],
  [{ USD: '' }, null],
])('of the rates typed as %j are sent %j', (typed, sent) => {
  const rows = [
    row({ rate: 1.7 }),
    row({ currency_code: 'EUR' }),
    row({ currency_code: 'TRY', rate: 0.04, used: true }),
  ];
  expect(ratesToSend(rows, typed)).toEqual(sent);
});
