import { spawn, spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';

const script = resolve('scripts/texts.mjs');
let home = '';

/** Runs the tool on a small project. */
function texts(args: string[] = [], input = '') {
  const { status, stdout, stderr } = spawnSync('node', [script, ...args], { cwd: home, input, encoding: 'utf8' });
  return { ok: status === 0, said: stdout + stderr };
}
const add = (...lines: string[]) => texts(['add'], lines.join('\n'));
const file = (path: string) => join(home, 'src/i18n', path);
const json = (path: string) => JSON.parse(readFileSync(file(path), 'utf8'));
const code = (text: string) => writeFileSync(join(home, 'src/screen.tsx'), text);

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'texts-'));
  mkdirSync(join(home, 'demo'));
  for (const lang of ['az', 'ru', 'en']) {
    mkdirSync(file(`${lang}/mobile`), { recursive: true });
    writeFileSync(
      file(`${lang}/index.ts`),
      `import './common.json'; import './rbac.json'; import './mobile/pos.json';`,
    );
    for (const name of ['common', 'rbac', 'mobile/pos']) writeFileSync(file(`${lang}/${name}.json`), '{}\n');
  }
  code(`t('mobile.pos.title'); codeText('mobile.pos.status_', code); t(\`mobile.pos.err.\${code}\`)`);
  add('mobile.pos.title\tKassa\tКасса\tTill');
});
afterEach(() => rmSync(home, { recursive: true }));

test('adds texts sorted to the three trees and says what it changed', () => {
  const { ok, said } = add(
    'mobile.pos.zero\tSıfır\tНоль\tZero',
    'mobile.pos.err.empty\tBoş\\nsətir\tПусто\\nстрока\tEmpty\\nline',
    'rbac.perm.pos.use\tKassa\tКасса\tTill',
    'mobile.pos.title\tKassa\tКасса\tCheckout',
    '["common.days",["B.e.","Ç.a."],["Пн","Вт"],["Mon","Tue"]]',
  );
  expect(ok).toBe(true);
  expect(said).toContain('en mobile.pos.title: "Till" is now "Checkout"');
  expect(said).not.toContain('az mobile.pos.title');
  expect(JSON.stringify(json('az/mobile/pos.json'))).toBe(
    '{"err":{"empty":"Boş\\nsətir"},"title":"Kassa","zero":"Sıfır"}',
  );
  expect(json('ru/rbac.json')).toEqual({ perm: { 'pos.use': 'Касса' } });
  expect(json('en/common.json').days).toEqual(['Mon', 'Tue']);
});

test('keeps the forms of each language, and drops them when a plain text takes their place', () => {
  add(
    'mobile.pos.n\t{{count}} mal\t{{count}} товар | {{count}} товара | {{count}} товаров\tone item | {{count}} items',
  );
  expect(json('az/mobile/pos.json')).toMatchObject({ n_one: '{{count}} mal', n_other: '{{count}} mal' });
  expect(json('ru/mobile/pos.json')).toMatchObject({ n_few: '{{count}} товара', n_many: '{{count}} товаров' });
  expect(json('ru/mobile/pos.json')).toMatchObject({ n_one: '{{count}} товар', n_other: '{{count}} товара' });
  code(`t('mobile.pos.title'); t('mobile.pos.n', { count })`);
  expect(texts(['strict'])).toMatchObject({ ok: true });
  add('mobile.pos.n\tMal\tТовар\tItems');
  expect(json('ru/mobile/pos.json')).toEqual({ n: 'Товар', title: 'Касса' });
});

test.each([
  ['mobile.pos.a\tAz\tRu', '3 cells'],
  ['mobile.pos.a\tAz\t \tEn', 'empty text'],
  ['mobile.pos.a\t{{n}} mal\t{{n}} штук\t{{count}} items', 'other placeholders'],
  ['mobile.pos.a\tmal\tтовар | товаров\titem | items', '2 forms in ru'],
  ['mobile.pod.a\tAz\tRu\tEn', 'no section "mobile/pod"'],
  ['mobile.pos.title.long\tAz\tRu\tEn', '"title" is a text already'],
  ['title\tAz\tRu\tEn', 'no key'],
])('refuses %j and writes nothing', (line, reason) => {
  const { ok, said } = add('mobile.pos.good\tYaxşı\tХорошо\tGood', line);
  expect(ok).toBe(false);
  expect(said).toContain(reason);
  expect(json('az/mobile/pos.json')).toEqual({ title: 'Kassa' });
});

test('several hands can add at once', async () => {
  await Promise.all(
    [1, 2, 3, 4, 5].map((n) => {
      const child = spawn('node', [script, 'add'], { cwd: home });
      child.stdin.end(`mobile.pos.k${n}\tAz\tRu\tEn`);
      return new Promise((done) => child.on('exit', done));
    }),
  );
  expect(Object.keys(json('en/mobile/pos.json'))).toEqual(['k1', 'k2', 'k3', 'k4', 'k5', 'title']);
});

describe('the check', () => {
  const write = (path: string, content: unknown) => writeFileSync(file(path), JSON.stringify(content));

  test('passes what is whole, and counts texts written ahead of their screens', () => {
    add(
      'mobile.pos.status_open\tAçıq\tОткрыт\tOpen',
      'mobile.pos.err.full\tDolu\tПолно\tFull',
      'common.later\tSonra\tПотом\tLater',
    );
    const { ok, said } = texts();
    expect({ ok, said }).toEqual({ ok: true, said: expect.stringContaining('1 of them not asked for') });
    expect(texts(['unused']).said).toBe('common.later\n');
    expect(texts(['strict'])).toMatchObject({ ok: false, said: expect.stringContaining('common.later') });
    texts(['remove', 'common.later']);
    expect(texts(['strict']).ok).toBe(true);
  });

  test.each([
    ['ru/mobile/pos.json', {}, 'ru: mobile.pos.title has no text'],
    ['ru/mobile/pos.json', { title: ' ' }, 'ru: mobile.pos.title is empty'],
    ['en/mobile/pos.json', { title: 'Till {{n}}' }, 'en: mobile.pos.title has other placeholders'],
    ['en/mobile/pos.json', { title: 'Till {{n}' }, 'en: mobile.pos.title has half a placeholder'],
    ['en/mobile/pos.json', { title: 'Till', extra: 'More' }, 'en: mobile.pos.extra has no twin'],
    ['en/common2.json', {}, 'en: index.ts does not load common2.json'],
  ])('finds a fault in %s: %j', (path, content, fault) => {
    write(path, content);
    expect(texts()).toMatchObject({ ok: false, said: expect.stringContaining(fault) });
  });

  test('finds a missing plural form', () => {
    add(
      'mobile.pos.n\t{{count}} mal\t{{count}} товар | {{count}} товара | {{count}} товаров\t{{count}} item | {{count}} items',
    );
    const { n_few: _, ...rest } = json('ru/mobile/pos.json');
    write('ru/mobile/pos.json', rest);
    expect(texts().said).toContain('ru: mobile.pos.n_few has no text');
  });

  test('finds a key without a text, and knows permissions from keys', () => {
    add('mobile.pos.status_open\tAçıq\tОткрыт\tOpen');
    code(
      `t('mobile.pos.title'); hasPerm(claims, 'mobile.pos.use'); const keys = ['mobile.pos.titel', 'mobile.pos.status'];`,
    );
    const { ok, said } = texts();
    expect({ ok, said }).toEqual({ ok: false, said: expect.stringContaining('mobile.pos.titel   src/screen.tsx') });
    expect(said).toContain('mobile.pos.status   ');
    expect(said).not.toContain('mobile.pos.use');
  });
});
