import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { initI18n, type Lang, setLanguage } from '@/i18n/i18n';
import { DecimalField, MoneyField } from './numberField';

beforeAll(() => initI18n());
afterAll(() => setLanguage('az'));

test.each<[Lang, typeof MoneyField, 'keep' | 'first', typed: string, marked: boolean, decimals?: number]>([
  ['az', MoneyField, 'keep', '12.000', true],
  ['az', MoneyField, 'keep', '12,5', false],
  ['en', MoneyField, 'keep', '1,234', true],
  ['en', MoneyField, 'keep', '1.234', false],
  ['en', MoneyField, 'first', '1,234', true],
  ['en', DecimalField, 'first', '1,234', false],
  ['en', MoneyField, 'first', '1,234', true, 2],
  ['az', MoneyField, 'first', '12.000', true, 2],
  ['az', MoneyField, 'first', '7,999', false, 2],
])('%s: %p with the comma %s marks %s: %s', async (lang, NumberField, comma, typed, marked, ...[decimals]) => {
  await setLanguage(lang);
  function Form() {
    const [text, setText] = useState('');
    return <NumberField label="5" comma={comma} decimals={decimals} value={text} onChange={setText} />;
  }
  render(<Form />);
  fireEvent.changeText(screen.getByLabelText('5'), typed);
  expect(screen.getByLabelText('5').props.accessibilityHint !== undefined).toBe(marked);
});
