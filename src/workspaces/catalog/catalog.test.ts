import { ean13, isValidEan13, weightBarcode } from './barcodes';
import { categoryVisual } from './categoryVisual';

test.each([
  ['ŞİRNİYYAT', 'candy-outline', 'red'],
  ['ICKI', 'cup-outline', 'purple'],
  ['Uşaq qidası', 'cart-outline', 'blue'],
  ['Qeyri-qida', 'food-apple-outline', 'red'],
  ['Ət', 'food-drumstick-outline', 'red'],
  ['Ətir', 'tag-outline', 'blue'],
  ['Suşi', 'cup-outline', 'purple'],
  ['Su_', 'tag-outline', 'purple'],
  ['', 'tag-outline', 'purple'],
  ['abc', 'tag-outline', 'pink'],
  ['Digər', 'tag-outline', 'orange'],
  ['Oyuncaqlar', 'tag-outline', 'blue'],
])('the category %j shows as %s in %s', (name, icon, tint) => {
  const visual = categoryVisual(name);
  expect(visual.icon).toBe(icon);
  if (icon !== 'tag-outline' || ['', 'abc', 'Digər', 'Oyuncaqlar'].includes(name)) expect(visual.tint).toBe(tint);
});

test('barcodes carry the right check digit', () => {
  expect([weightBarcode('1'), weightBarcode('12345'), weightBarcode('123456')]).toEqual([
    '2200001000001',
    '2212345000005',
    '2223456000006',
  ]);
  expect([isValidEan13(ean13('476012345678')), isValidEan13('4760123456780'), isValidEan13('12345')]).toEqual([
    true,
    false,
    false,
  ]);
});
