// The texts of the app, src/i18n/{az,ru,en}/<section>.json and mobile/<section>.json.
//
//   npm run texts                 checks them: same keys and placeholders in the three languages, none missing
//   npm run texts -- unused       lists the keys that nothing asks for
//   npm run texts -- add < FILE   puts texts in; each line: key, Azerbaijani, Russian, English, a tab between
//                                 (\n in a text is a line break)
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmdirSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const LANGS = ['az', 'ru', 'en'];
const FORMS = { az: ['one', 'other'], ru: ['one', 'few', 'many', 'other'], en: ['one', 'other'] };
const project = join(dirname(fileURLToPath(import.meta.url)), '..');

function walk(dir, keep, out = []) {
  for (const name of readdirSync(dir).sort()) {
    const path = join(dir, name);
    if (statSync(path).isDirectory()) walk(path, keep, out);
    else if (keep.test(name)) out.push(path);
  }
  return out;
}

const fileOf = (key) => {
  const [first, second] = key.split('.');
  return first === 'mobile' ? `mobile/${second}` : first;
};

/** All texts of one language: key to text. */
export function readTexts(root, lang) {
  const texts = new Map();
  const dir = join(root, lang);
  const flatten = (node, at) => {
    for (const [name, value] of Object.entries(node)) {
      const key = `${at}.${name}`;
      if (value && typeof value === 'object' && !Array.isArray(value)) flatten(value, key);
      else texts.set(key, value);
    }
  };
  if (existsSync(dir))
    for (const file of walk(dir, /\.json$/)) {
      flatten(
        JSON.parse(readFileSync(file, 'utf8')),
        relative(dir, file)
          .replace(/\.json$/, '')
          .replaceAll('/', '.'),
      );
    }
  return texts;
}

function writeWhole(path, text) {
  if (existsSync(path) && readFileSync(path, 'utf8') === text) return;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(`${path}.new`, text);
  renameSync(`${path}.new`, path); // nobody ever reads half a file
}

const sorted = (node) =>
  node && typeof node === 'object' && !Array.isArray(node)
    ? Object.fromEntries(
        Object.keys(node)
          .sort()
          .map((name) => [name, sorted(node[name])]),
      )
    : node;

/** The module that gathers a language's section files. */
function writeIndex(root, lang) {
  const dir = join(root, lang);
  const sections = walk(dir, /\.json$/)
    .map((file) => relative(dir, file).replace(/\.json$/, ''))
    .sort((a, b) => (a.toLowerCase() < b.toLowerCase() ? -1 : 1)); // as the linter wants imports
  const name = (section) => section.replace('mobile/', 'mobile_').replace(/^(import|export)$/, '$1_'); // two are words of the language
  const own = sections.filter((s) => !s.startsWith('mobile/'));
  const mobile = sections.filter((s) => s.startsWith('mobile/'));
  writeWhole(
    join(dir, 'index.ts'),
    [
      '// Written by `npm run texts -- add`.',
      ...sections.map((s) => `import ${name(s)} from './${s}.json';`),
      '',
      'export default {',
      ...own.map((s) => (name(s) === s ? `  ${s},` : `  ${s}: ${name(s)},`)),
      '  mobile: {',
      ...mobile.map((s) => `    ${s.slice(7)}: ${name(s)},`),
      '  },',
      '};',
      '',
    ].join('\n'),
  );
}

export function parseLines(input) {
  const rows = [];
  const wrong = [];
  input.split('\n').forEach((line, i) => {
    if (line.trim() === '' || line.startsWith('#')) return;
    const cells = line.split('\t').map((cell) => cell.replaceAll('\\n', '\n'));
    const [key, ...texts] = cells;
    if (cells.length !== 4) wrong.push(`line ${i + 1}: ${cells.length} cells where key, az, ru and en are expected`);
    else if (!/^[A-Za-z]\w*(\.[^.\s][^.]*)+$/.test(key)) wrong.push(`line ${i + 1}: "${key}" is no key`);
    else if (texts.some((text) => text.trim() === '')) wrong.push(`line ${i + 1}: ${key} has an empty text`);
    else if (new Set(texts.map(placeholders)).size > 1)
      wrong.push(`line ${i + 1}: ${key} has other placeholders in one language`);
    else rows.push([key, ...texts]);
  });
  return { rows, wrong };
}

const placeholders = (text) => [...new Set(String(text).match(/{{\w+}}/g) ?? [])].sort().join(' ');

/** Keys whose names contain dots: the section they lie in. */
const DOTTED = ['rbac.perm'];

function put(tree, path, text) {
  let node = tree;
  for (const name of path.slice(0, -1)) {
    node[name] ??= {};
    if (typeof node[name] !== 'object')
      throw new Error(`"${name}" in ${path.join('.')} is a text already, so it can't hold others`);
    node = node[name];
  }
  const last = path.at(-1);
  if (node[last] && typeof node[last] === 'object') throw new Error(`${path.join('.')} is a section already`);
  const old = node[last];
  node[last] = text;
  return old;
}

export function addTexts(root, rows) {
  const changed = [];
  const files = new Map();
  for (const [key, ...texts] of rows) {
    const file = fileOf(key);
    const section = DOTTED.find((s) => key.startsWith(`${s}.`));
    const names = section ? [...section.split('.'), key.slice(section.length + 1)] : key.split('.');
    LANGS.forEach((lang, i) => {
      const path = join(root, lang, `${file}.json`);
      if (!files.has(path)) files.set(path, existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {});
      const old = put(files.get(path), names.slice(file.includes('/') ? 2 : 1), texts[i]);
      if (old !== undefined && old !== texts[i]) changed.push(`${key} (${lang}): "${old}" is now "${texts[i]}"`);
    });
  }
  for (const [path, tree] of files) writeWhole(path, `${JSON.stringify(sorted(tree), null, 2)}\n`);
  for (const lang of LANGS) writeIndex(root, lang);
  return changed;
}

function withLock(root, work) {
  const lock = join(root, '.lock');
  for (let tries = 0; ; tries++) {
    try {
      mkdirSync(lock);
      break;
    } catch {
      if (tries > 200) throw new Error(`${lock} is there for long: remove it if nobody is adding texts`);
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 50);
    }
  }
  try {
    return work();
  } finally {
    rmdirSync(lock);
  }
}

/** What is wrong with the three trees by themselves. */
export function compareTexts(root) {
  const faults = [];
  const [az, ...others] = LANGS.map((lang) => [lang, readTexts(root, lang)]);
  const form = (key) => key.match(/^(.*)_(one|few|many|other)$/);
  const isPlural = (texts, base) => texts.has(`${base}_one`) && texts.has(`${base}_other`);
  for (const [lang, texts] of [az, ...others]) {
    for (const [key, text] of texts) {
      if (typeof text === 'string' && text.trim() === '') faults.push(`${lang}: ${key} is empty`);
      const plural = form(key);
      const wanted = plural && isPlural(az[1], plural[1]) ? plural[1] : null;
      if (wanted) {
        for (const f of FORMS[lang])
          if (!texts.has(`${wanted}_${f}`)) faults.push(`${lang}: ${wanted}_${f} is missing, a plural form`);
        const model = az[1].get(`${wanted}_other`);
        const differs = placeholders(text).replace('{{count}}', '') !== placeholders(model).replace('{{count}}', '');
        if (differs) faults.push(`${lang}: ${key} has other placeholders than in az`);
      } else if (lang !== 'az') {
        if (!az[1].has(key)) faults.push(`${lang}: ${key} has no Azerbaijani text`);
        else if (placeholders(text) !== placeholders(az[1].get(key)))
          faults.push(`${lang}: ${key} has other placeholders than in az`);
      }
    }
    if (lang !== 'az') for (const key of az[1].keys()) if (!texts.has(key)) faults.push(`${lang}: ${key} is missing`);
  }
  return [...new Set(faults)];
}

// Codes of permissions look like keys: they stand in these calls and in the table of the routes.
const PERMISSIONS = /\b(?:hasPerm|portalCan|useUiHidden)\([^)]*\)/g;

/** Every quoted text of the code, and the fixed beginnings of the composed ones. */
function quoted(dir) {
  const whole = new Set();
  const heads = new Set();
  for (const file of existsSync(dir) ? walk(dir, /\.tsx?$/) : []) {
    if (/\/i18n\/\w\w\/|accessTables|\.test\.tsx?$/.test(file)) continue;
    const code = readFileSync(file, 'utf8').replace(PERMISSIONS, '');
    for (const [, , text] of code.matchAll(/(['"`])((?:\\.|(?!\1)[^\\\n])*?)\1/g)) {
      const head = text.split('${')[0];
      if (/^[A-Za-z][\w]*\.[\w.-]*$/.test(head)) (head === text && !/[._]$/.test(text) ? whole : heads).add(head);
    }
  }
  return { whole, heads };
}

/** `code` must find all its texts; `data` may only bring keys along. */
export function compareWithCode(root, code, data) {
  const az = readTexts(root, 'az');
  const own = quoted(code);
  const brought = quoted(data);
  const whole = new Set([...own.whole, ...brought.whole]);
  const heads = new Set([...own.heads, ...brought.heads]);
  const sections = new Set([...az.keys()].map((key) => key.split('.')[0]));
  const has = (key) => az.has(key) || ['_one', '_other', '_android'].some((form) => az.has(key + form));
  const parents = new Set(
    [...az.keys()].flatMap((key) => key.split('.').map((_, i, all) => all.slice(0, i).join('.'))),
  );
  const missing = [...own.whole].filter(
    (key) =>
      sections.has(key.split('.')[0]) &&
      key.split('.').length > 1 &&
      !has(key) &&
      !parents.has(key) &&
      !/\.(json|tsx?|pdf|xlsx|csv|db|png|jpg)$/.test(key),
  );
  const asked = (key) => {
    const plain = key.replace(/_(one|few|many|other|android)$/, '');
    if (whole.has(key) || whole.has(plain)) return true;
    for (let i = key.length; i > 0; i--) if (/[._]/.test(key[i - 1]) && heads.has(key.slice(0, i))) return true;
    return key.split('.').some((_, i, all) => i > 1 && whole.has(all.slice(0, i).join('.')));
  };
  return { missing, unused: [...az.keys()].filter((key) => !asked(key)) };
}

function main([command]) {
  const root = join(project, 'src/i18n');
  if (command === 'add') {
    const { rows, wrong } = parseLines(readFileSync(0, 'utf8'));
    if (wrong.length > 0) return console.error(`Nothing was written.\n${wrong.join('\n')}`) ?? 1;
    const changed = withLock(root, () => addTexts(root, rows));
    console.log([`${rows.length} texts in three languages`, ...changed].join('\n'));
    return 0;
  }
  const { missing, unused } = compareWithCode(root, join(project, 'src'), join(project, 'demo'));
  if (command === 'unused') return console.log(unused.join('\n')) ?? 0;
  const faults = [...compareTexts(root), ...missing.map((key) => `${key} is asked for and has no text`)];
  if (faults.length > 0) console.error(faults.join('\n'));
  console.log(
    `texts: ${readTexts(root, 'az').size} keys, ${faults.length} faults, ${unused.length} keys that nothing asks for`,
  );
  return faults.length > 0 ? 1 : 0;
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) process.exitCode = main(process.argv.slice(2));
