import { parseScaleBarcode, scaleConfigFromSettings } from './scaleBarcode';

const usual = { scale_barcode_enabled: true };

test.each([
  ['2001230012502', '00123', 1.25],
  ['2001230012505', '00123', 1.25], // a wrong check digit
  ['200123001250', '00123', 1.25], // none
  [' 200123001250 ', '00123', 1.25],
  ['20012300125', null, null],
  ['22001230012505', null, null],
  ['1001230012505', null, null],
  ['2001230000000', null, null],
  ['20012A0012505', null, null],
  ['200123 001250', null, null],
  [null, null, null],
])('%s with the usual layout', (code, plu, value) => {
  expect(parseScaleBarcode(code, scaleConfigFromSettings(usual))).toEqual(plu && { plu, value });
});

const short = { ...usual, scale_barcode_prefix: '22', scale_plu_digits: 4, scale_value_digits: 5 };
test.each([
  ['off', { ...usual, scale_barcode_enabled: false }, '200123001250', null],
  ['prices', { ...short, scale_value_type: 'price', scale_value_divisor: 100 }, '22012301250', 12.5],
  ['a longer prefix', { ...usual, scale_barcode_prefix: '22' }, '2200123001250', 1.25],
  ['a longer prefix, with a check digit', { ...usual, scale_barcode_prefix: '22' }, '22001230012507', 1.25],
  ['no prefix', { ...usual, scale_barcode_prefix: '' }, '200123001250', null],
  ['no digits for the value', { ...usual, scale_value_digits: 0 }, '200123', null],
  ['a divisor of 0', { ...usual, scale_value_divisor: 0 }, '200123001250', 1.25],
])('settings with %s', (_, settings, code, value) => {
  expect(parseScaleBarcode(code, scaleConfigFromSettings(settings))?.value ?? null).toBe(value);
});

test('only prices are prices', () => {
  expect(scaleConfigFromSettings({ scale_value_type: 'PRICE' }).valueType).toBe('weight');
  expect(scaleConfigFromSettings({ scale_value_type: 'price' }).valueType).toBe('price');
});
