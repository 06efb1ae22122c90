import { type Brand, brandBody, countryCode, emptyBrand, noFilter, passes } from './brands';

test.each([
  ['ab-1', 'AB'],
  ['az', 'AZ'],
  ['1', ''],
])('the country %s is kept as "%s"', (typed, kept) => {
  expect(countryCode(typed)).toBe(kept);
});

test('texts are sent trimmed, and empty ones as nothing', () => {
  const form = { ...emptyBrand, name: '  Şəki ', code: ' ', description: '\n', country_of_origin: '' };
  expect(brandBody(form)).toMatchObject({ name: 'Şəki', code: null, description: null, country_of_origin: null });
});

test('a brand has to pass every filter', () => {
  const brand: Brand = {
    ...emptyBrand,
    id: 'b',
    name: 'Aran',
    country_of_origin: 'AZ',
    created_at: '',
    updated_at: '',
  };
  expect(passes(brand, { ...noFilter, country: 'AZ', online: 'yes', status: 'active' })).toBe(true);
  for (const other of [
    { country: 'TR' },
    { parent: 'p' },
    { supplier: 's' },
    { online: 'no' },
    { status: 'inactive' },
  ]) {
    expect(passes(brand, { ...noFilter, ...other } as typeof noFilter)).toBe(false);
  }
});
