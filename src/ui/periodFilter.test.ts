import { apiFilters, fromParams, toParams } from './periodFilter';

beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 4, 17, 12) }));
afterEach(() => jest.useRealTimers());

test('without parameters the filter is this month until today', () => {
  expect(fromParams({ from: '', customer_id: '' })).toEqual({ from: '2026-05-01', to: '2026-05-17' });
});

test('a filter survives the way through the route; only ids reach the server', () => {
  const filter = {
    from: '2026-04-01',
    to: '2026-04-30',
    store_id: 's1',
    store_name: '',
    customer_id: 'c1',
    customer_no: '7',
  };
  const params = toParams(filter);
  expect(params).not.toHaveProperty('store_name');
  const read = fromParams(params);
  expect(read).toEqual({ ...filter, store_name: undefined });
  expect(JSON.parse(JSON.stringify(apiFilters(read)))).toEqual({
    from: '2026-04-01',
    to: '2026-04-30',
    store_id: 's1',
    customer_id: 'c1',
  });
});
