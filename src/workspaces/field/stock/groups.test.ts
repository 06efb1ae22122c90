import type { FieldInventoryRow } from '../stock';
import { groupRows, isStale } from './groups';

const row = (product_id: string, warehouse_id: string, available: string, on_hand: string): FieldInventoryRow => ({
  product_id,
  name: product_id,
  warehouse_id,
  available,
  on_hand,
});

test('the warehouses of a product make one row, in the order of the products', () => {
  const rows = [row('tea', 'a', '5', '6'), row('rice', 'a', '0', '0'), row('tea', 'b', '3', '3')];
  const [tea, rice] = groupRows([...rows, row('tea', 'b', '3', '3')]); // it has slipped on to the next page
  expect(tea).toMatchObject({ key: 'tea', available: 8, onHand: 9 });
  expect(tea.rows).toHaveLength(2);
  expect(rice).toMatchObject({ key: 'rice', available: 0 });
});

test('figures are stale after ten minutes', () => {
  const now = Date.parse('2026-03-02T10:10:00Z');
  expect(isStale('2026-03-02T10:00:00Z', now)).toBe(false);
  expect(isStale('2026-03-02T09:59:59Z', now)).toBe(true);
});
