import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, startAs, type } from 'demo/user';
import OfficialForms from '@/app/(app)/manage/finance/tax/forms';
import { initI18n } from '@/i18n/i18n';
import { accountsOf, kindOf, sourceOf, toggled } from './source';

beforeAll(() => initI18n());

test.each([
  [null, 'none'],
  ['', 'none'],
  ['manual', 'none'],
  ['accounts:601', 'accounts'],
  ['=[200.1]', 'formula'],
  ['vat_output', 'figure'],
])('the source %p is of the kind %s', (source, kind) => expect(kindOf(source)).toBe(kind));

test('accounts are read once each, and picked to the end', () => {
  expect(accountsOf('accounts:601,,602,601')).toEqual(['601', '602']);
  const without = toggled('accounts:601,602', '601');
  expect(without).toBe('accounts:602');
  expect(toggled(without, '601')).toBe('accounts:602,601');
});

test.each([
  ['formula', '[1]+[2]', '=[1]+[2]'],
  ['formula', '=[1]', '=[1]'],
  ['formula', '', '='],
  ['accounts', 'accounts:', ''],
  ['figure', '', ''],
  ['none', 'manual', ''],
] as const)('the editor saves %s "%s" as "%s"', (kind, text, source) => expect(sourceOf(kind, text)).toBe(source));

test('a field without a source gets a formula, and its value shows; another form begins with its own period', async () => {
  const company = await startAs('accountant');
  appOf({ forms: OfficialForms })('/forms');
  await press('Yalnız mənbəyi olmayanlar');
  await press('Digər əməliyyatlar', 0);
  await press('Düstur');
  await type('Düstur', '[316]');
  await press('Yadda saxla');
  await waitFor(() => expect(company.tables.formFields.find(({ id }) => id === 'EDV 308 0')?.source).toBe('=[316]'));
  expect(await screen.findByText('Düstur: [316]')).toBeTruthy();

  await press('ƏDV bəyannaməsi');
  await press('Mənfəət vergisinin bəyannaməsi');
  expect(await screen.findByText(/^Şablon: MV_\d{4}.xlsx/)).toBeTruthy();
});

test('a source that a colleague has chosen meanwhile is not overwritten unseen', async () => {
  const company = await startAs('accountant');
  const field = company.tables.formFields.find(({ id }) => id === 'EDV 308 0')!;
  appOf({ forms: OfficialForms })('/forms');
  await press('Digər əməliyyatlar', 0);
  await press('Düstur');
  await type('Düstur', '[316]');
  field.source = 'vat_output';
  await press('Yadda saxla');
  expect(await screen.findAllByText('Bu arada dəyişib, ona görə heç nə edilmədi. Yenidən baxın.')).toBeTruthy();
  expect(field.source).toBe('vat_output');
  await press('Yadda saxla');
  await waitFor(() => expect(field.source).toBe('=[316]'));
});
