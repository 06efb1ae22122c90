import { runInNewContext } from 'node:vm';
import { newPhone, phone } from '@/platform/twins/phone';
import { codeText } from './codeText';
import { i18n, initI18n, type Lang, setLanguage, textOf } from './i18n';
import { PluralRules } from './plurals';

beforeEach(newPhone);

test.each([
  ['the phone’s', null, ['ru', 'en'], 'ru'],
  ['the chosen one', 'az', ['en'], 'az'],
  ['Azerbaijani on a German phone', null, ['de', 'ru'], 'az'],
  ['the phone’s instead of an unknown choice', 'de', ['en'], 'en'],
  ['the phone’s instead of an empty choice', '', ['ru'], 'ru'],
  ['Azerbaijani when the phone names none', null, [], 'az'],
])('starts in %s', async (_, stored, languages, expected) => {
  if (stored !== null) phone.store.tarquen_lang = stored;
  phone.languages = languages;
  await initI18n();
  expect(i18n.language).toBe(expected);
});

test('starts in the phone’s language when the store cannot be read', async () => {
  phone.storeFails = true;
  phone.languages = ['en'];
  await initI18n();
  expect(i18n.t('nav.vendors')).toBe('Vendors');
});

describe('a text', () => {
  const use = async (lang: Lang) => {
    await initI18n();
    await setLanguage(lang);
    i18n.addResourceBundle(
      'az',
      'translation',
      { test: { only: 'Yalnız', dative: 'Mənə', n_one: 'bir', n: 'çox' } },
      true,
    );
    i18n.addResourceBundle(
      'ru',
      'translation',
      { test: { only: null, ref: 'Место', ref_android: 'Место на Android' } },
      true,
    );
  };

  test('is the Azerbaijani one where the language has none, then the default, then the key', async () => {
    await use('ru');
    expect(textOf('test.only')).toBe('Yalnız');
    expect(codeText('test.status_', 'picking')).toBe('picking');
    expect(codeText('test.status_', 'picking', '')).toBe('');
    expect(textOf('test.none')).toBe('test.none');
    expect(i18n.exists('test.dative')).toBe(true);
  });

  test('may have a wording for Android', async () => {
    await use('ru');
    expect(textOf('test.ref', { context: 'android' })).toBe('Место на Android');
    expect(textOf('test.dative', { context: 'android' })).toBe('Mənə');
  });

  test('is found under a name with dots', async () => {
    await use('az');
    expect(codeText('rbac.perm.', 'admin.users.manage')).toBe('İstifadəçi və rol təyinatlarını idarə etmək');
    expect(codeText('rbac.perm.', 'delivery.dispatch')).toBe('delivery.dispatch');
  });

  test('takes values as they are, and can be asked for in another language', async () => {
    await use('en');
    const line = { available: '<b>1 & 2</b>', requested: '3' };
    expect(i18n.t('pos.err.credit_limit_line', line)).toBe('Available credit: <b>1 & 2</b> ₼; requested: 3 ₼.');
    expect(codeText('mobile.route.reason_', 'refused')).toBe('The customer refused');
    expect(textOf('mobile.route.reason_refused', { lng: 'az' })).toBe('Müştəri imtina etdi');
    expect(textOf('prj.time.days', { returnObjects: true })).toHaveLength(7);
  });

  test('has the form that the number needs', async () => {
    await use('ru');
    const forms = [1, 2, 5, 11, 21, 1.5].map((count) => i18n.t('mobile.mgmt.items_count', { count }));
    expect(forms).toEqual(['1 позиция', '2 позиции', '5 позиций', '11 позиций', '21 позиция', '1.5 позиции']);
    expect([1, 5].map((count) => textOf('test.n', { count }))).toEqual(['bir', 'çox']);
  });

  test('keeps its own wording for one, where the key with "_one" is another message', async () => {
    await use('en');
    const banner = i18n.t('mobile.mfg2.floor3.refused', { replace: { count: 1 } });
    expect(banner).toBe('Operations the server refused: 1. Open the operation to see why.');
  });
});

test('the app’s own plural rules agree with the engine’s', () => {
  const numbers = [0, 1, 1.5, 2, 4, 5, 11, 12, 14, 15, 20, 21, 22, 25, 100, 101, 111, 112, 1000, 1002];
  const Engine: typeof Intl.PluralRules = runInNewContext('Intl.PluralRules'); // the tests go without it, as phones do
  for (const lang of ['az', 'ru', 'en']) {
    const [own, engine] = [new PluralRules(lang), new Engine(lang)];
    expect(numbers.map((n) => own.select(n))).toEqual(numbers.map((n) => engine.select(n)));
    expect(own.resolvedOptions().pluralCategories.sort()).toEqual(engine.resolvedOptions().pluralCategories.sort());
  }
});

describe('a change of language', () => {
  test('counts from now on and at the next start', async () => {
    await initI18n();
    await setLanguage('en');
    expect(i18n.t('nav.vendors')).toBe('Vendors');
    await initI18n();
    expect(i18n.language).toBe('en');
  });

  test('does not happen when the choice cannot be kept', async () => {
    await initI18n();
    phone.storeFails = true;
    await expect(setLanguage('ru')).rejects.toThrow();
    expect(i18n.language).toBe('az');
  });

  test('ends with the last of several quick ones', async () => {
    await initI18n();
    await Promise.all([setLanguage('ru'), setLanguage('en'), setLanguage('az')]);
    expect([i18n.language, phone.store.tarquen_lang]).toEqual(['az', 'az']);
  });
});
