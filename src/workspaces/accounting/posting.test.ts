import { initI18n } from '@/i18n/i18n';
import { postingErrorText } from './posting';

beforeAll(() => initI18n());

test('a refused posting names its line; a code without a text keeps the server’s own words', () => {
  expect(postingErrorText({ code: 'new_rule', message: 'Hesab bağlıdır', line: 3 })).toBe('Sətir 3: Hesab bağlıdır');
  expect(postingErrorText({ code: 'new_rule', message: 'Hesab bağlıdır' })).toBe('Hesab bağlıdır');
});
