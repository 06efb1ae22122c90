import { inAzOrder } from './azOrder';

test('names stand in the order of the Azerbaijani alphabet, whatever their case', () => {
  const names = [
    'Zirə',
    'çay',
    'Xəzər',
    'İçki',
    'ev',
    'Işıq',
    'Şam',
    'Hovuz',
    'Əncir',
    'su',
    'Çörək',
    'qab',
    'Kağız',
    '5 m',
    'Цемент',
    'Cem',
  ];
  expect(inAzOrder(names, (name) => name).join(' ')).toBe(
    '5 m Cem çay Çörək ev Əncir Hovuz Xəzər Işıq İçki Kağız qab su Şam Zirə Цемент',
  );
});
