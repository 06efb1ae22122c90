import {
  hasBadNumber,
  newDraft,
  type ProductDraft,
  productBody,
  productDraft,
  promoFault,
  reorderFault,
  weighedFault,
} from './draft';

const UNITS = [
  { id: 'u1', code: 'pcs' },
  { id: 'u2', code: 'kg' },
];
const record = {
  id: 'p',
  name_az: 'Çay',
  unit: 'kg',
  sale_price: '12.50',
  cost_price: '5.00',
  vat_rate: null,
  promo_from: '2026-05-01T10:15:30Z',
  active: true,
};

test('a record shows short amounts and finds its unit by code', () => {
  expect(productDraft(record, UNITS)).toMatchObject({ sale_price: '12.5', vat_rate: '18', uom_id: 'u2', name_ru: '' });
});

test("what the user did not touch is not sent anew, or it would take back a colleague's change", () => {
  const loaded = productDraft({ ...record, alt_uom_id: 'u1', alt_factor: '12.000', alt_sale_price: null }, UNITS);
  const always = { alt_uom_id: 'u1', alt_factor: '12', alt_sale_price: null, cost_price: null };
  const sent = (change: Partial<ProductDraft>, units = UNITS) =>
    productBody({ ...loaded, location_prices: {}, ...change }, loaded, units, true);
  expect(sent({ name_az: ' Yaşıl çay ' }, [])).toEqual({ name_az: 'Yaşıl çay', ...always });
  expect(sent({ promo_from: '', uom_id: 'u1' })).toEqual({ promo_from: null, uom_id: 'u1', unit: 'pcs', ...always });
});

test('a new price for one place leaves the others as a colleague has set them', () => {
  const there = productDraft(
    { ...record, location_prices: [...'ab'].map((location_id) => ({ location_id, sale_price: '4.00' })) },
    UNITS,
  );
  expect(productBody({ ...there, location_prices: { b: '3,5' } }, there, UNITS, true)).toMatchObject({
    location_prices: [
      { location_id: 'a', sale_price: '4' },
      { location_id: 'b', sale_price: '3.5' },
    ],
  });
});

test('a new product carries what was typed, in the server form', () => {
  const draft: ProductDraft = {
    ...newDraft(' 123 '),
    extra_barcodes: [' 7 ', ''],
    vat_rate: '',
    sale_price: '.',
    net_weight_kg: '2,5',
    cost: '5,5',
    location_prices: { a: '2,5', b: ' ' },
    scale_department: 'Ət',
    fa_category_id: 'f',
  };
  expect(productBody(draft, null, [], true)).toMatchObject({
    barcode: '123',
    extra_barcodes: ['7'],
    vat_rate: 18,
    sale_price: 0,
    net_weight_kg: '2.5',
    location_prices: [{ location_id: 'a', sale_price: '2.5' }],
    scale_department: null,
    fa_category_id: null,
    unit: 'pcs',
    cost_price: 5.5,
  });
});

test.each<[Partial<ProductDraft>, boolean]>([
  [{ promo_price: '1,234.50' }, true],
  [{ location_prices: { a: '2', b: '1.2.3' } }, true],
  [{ sale_price: '1.2.3' }, true],
  [{ sale_price: '.' }, false],
  [{ sale_price: '12,5', vat_rate: '', alt_sale_price: '.' }, false],
  [{ alt_on: true, alt_sale_price: '.' }, true],
])('%j holds a number that would be lost: %s', (change, bad) =>
  expect(hasBadNumber({ ...newDraft(), ...change }, true)).toBe(bad),
);

test.each<[Partial<ProductDraft>, (d: ProductDraft) => string | null, string | null]>([
  [{ plu_code: '1a' }, weighedFault, 'plu_not_numeric'],
  [{ sold_by_weight: true }, weighedFault, 'plu_required'],
  [{ sold_by_weight: true, plu_code: '7' }, weighedFault, 'scale_price_required'],
  [{ active_for_scale: true }, weighedFault, 'scale_inactive_non_weight'],
  [{ promo_from: '2026-01-01T10:00', promo_until: '2026-01-01T09:59' }, promoFault, 'promo_dates_invalid'],
  [{ promo_from: '2026-01-01T10:00', promo_until: '2026-01-01T10:00' }, promoFault, null],
  [{ promo_price: '3', sale_price: '2,99' }, promoFault, 'promo_above_sale'],
  [{ reorder_threshold: '.' }, reorderFault, 'reorder_negative'],
  [{ reorder_threshold: '10', reorder_qty: '5' }, reorderFault, 'reorder_target_below'],
  [{ reorder_threshold: '10' }, reorderFault, null],
])('%j: %p', (change, fault, message) => expect(fault({ ...newDraft(), ...change })).toBe(message));
