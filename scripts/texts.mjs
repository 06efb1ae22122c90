// The texts of the app: src/i18n/{az,ru,en}/<section>.json and mobile/<section>.json. Which word stands for which
// thing is in src/i18n/words.md.
//
//   npm run texts                   checks them
//   npm run texts -- strict         the same, and no text may be there that no code asks for
//   npm run texts -- unused         lists those
//   npm run texts -- remove KEY …   takes texts out of the three languages
//   npm run texts -- add < FILE     puts texts in, new and changed ones; one a line, with a tab between the cells:
//                                   key, Azerbaijani, Russian, English (\n in a text is a line break)
//
// A text whose wording depends on {{count}} has its forms side by side: in Russian those for 1, 2 and 5 (and 1.5,
// where it differs from 2), in English those for 1 and 2, in Azerbaijani one serves all:
//   {{count}} sətir → {{count}} строка | {{count}} строки | {{count}} строк → {{count}} line | {{count}} lines
// A line may also be JSON, for a key that holds a list: ["prj.time.days", ["B.e.", …], ["Пн", …], ["Mon", …]]
import { mkdirSync, readdirSync, readFileSync, renameSync, rmdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isatty } from 'node:tty';

const root = 'src/i18n';
const LANGS = ['az', 'ru', 'en'];
const FORMS = { az: ['one', 'other'], ru: ['one', 'few', 'many', 'other'], en: ['one', 'other'] };
const LINES = 'One text a line, with a tab between the cells: key, Azerbaijani, Russian, English';
const DOTTED = 'rbac.perm.'; // the names below it contain dots themselves

const filesIn = (dir, ending) => readdirSync(dir, { recursive: true }).filter((file) => ending.test(file));
const isSection = (node) => node !== null && typeof node === 'object' && !Array.isArray(node);
const placeholders = (text) => [...new Set(String(text).match(/{{\w+}}/g))].sort().join(' ');
const isPlural = (texts, key) => texts.has(`${key}_one`) && texts.has(`${key}_other`);

/** The texts of a language: key to text. */
function read(lang) {
  const texts = new Map();
  const gather = (node, at) => {
    for (const [name, value] of Object.entries(node)) {
      if (isSection(value)) gather(value, `${at}${name}.`);
      else texts.set(at + name, value);
    }
  };
  for (const file of filesIn(join(root, lang), /\.json$/)) {
    try {
      gather(JSON.parse(readFileSync(join(root, lang, file), 'utf8')), `${file.slice(0, -5).replace('/', '.')}.`);
    } catch (e) {
      throw new Error(`${join(root, lang, file)}: ${e.message}`);
    }
  }
  return texts;
}

/** The section files of a language: path to content. */
function toFiles(lang, texts) {
  const trees = new Map(filesIn(join(root, lang), /\.json$/).map((file) => [file.slice(0, -5), {}]));
  for (const key of [...texts.keys()].sort()) {
    const names = key.startsWith(DOTTED) ? ['rbac', 'perm', key.slice(DOTTED.length)] : key.split('.');
    const section = names.splice(0, names[0] === 'mobile' ? 2 : 1).join('/');
    const last = names.pop();
    let node = trees.get(section);
    if (!node || !last)
      throw new Error(
        `${key}: there is no section "${section}". A new one is a file in each language and a line in each index.ts`,
      );
    for (const name of names) {
      node[name] ??= {};
      node = node[name];
      if (!isSection(node)) throw new Error(`${key}: "${name}" is a text already, so no other can lie below it`);
    }
    if (last in node) throw new Error(`${key} is a section with texts below it already`);
    node[last] = texts.get(key);
  }
  return [...trees].map(([section, tree]) => [
    `${join(root, lang, section)}.json`,
    `${JSON.stringify(tree, null, 2)}\n`,
  ]);
}

/** Changes all files or none. One hand at a time, and nobody ever reads half a file. */
function edit(change) {
  const lock = join(root, '.lock');
  for (let tries = 1; ; tries++) {
    try {
      mkdirSync(lock);
      break;
    } catch {
      if (tries === 200)
        throw new Error(`Somebody else is changing the texts for 10 seconds already. If not, remove ${lock}`);
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 50);
    }
  }
  try {
    const texts = Object.fromEntries(LANGS.map((lang) => [lang, read(lang)]));
    change(texts);
    const files = LANGS.flatMap((lang) => toFiles(lang, texts[lang]));
    for (const [path, content] of files) {
      if (readFileSync(path, 'utf8') === content) continue;
      writeFileSync(`${path}.new`, content);
      renameSync(`${path}.new`, path);
    }
  } finally {
    rmdirSync(lock);
  }
}

/** Takes a key out with its forms, and gives back what it said. */
function takeOut(texts, key) {
  const keys = isPlural(texts, key) ? FORMS.ru.map((form) => `${key}_${form}`) : [key];
  const old = keys.filter((one) => texts.has(one)).map((one) => texts.get(one));
  for (const one of keys) texts.delete(one);
  return old.length > 0 ? old.join(' | ') : undefined;
}

/** A text, or a list of texts, or the forms of one that depends on a number. */
function parseLine(line) {
  const json = line.startsWith('[');
  const [key, ...texts] = json ? JSON.parse(line) : line.split('\t').map((cell) => cell.replaceAll('\\n', '\n'));
  if (texts.length !== 3) throw new Error(`${texts.length + 1} cells, where key, az, ru and en are expected`);
  if (!/^[A-Za-z]\w*(\.[^.\s][^.]*)+$/.test(key)) throw new Error(`"${key}" is no key`);
  if (texts.flat().some((text) => text.trim() === '')) throw new Error(`${key} has an empty text`);
  if (new Set(texts.map(placeholders)).size > 1) throw new Error(`${key} has other placeholders in one language`);
  if (json || !texts.some((text) => text.includes(' | '))) return { key, texts };
  const forms = texts.map((text) => text.split(' | '));
  if (forms[0].length === 1) forms[0].push(forms[0][0]);
  if (forms[1].length === 3) forms[1].push(forms[1][1]);
  LANGS.forEach((lang, i) => {
    if (forms[i].length !== FORMS[lang].length) throw new Error(`${key} has ${forms[i].length} forms in ${lang}`);
  });
  return { key, forms };
}

function add(input) {
  const rows = [];
  const wrong = [];
  input.split(/\r?\n/).forEach((line, i) => {
    if (line.trim() === '' || line.startsWith('#')) return;
    try {
      rows.push(parseLine(line));
    } catch (e) {
      wrong.push(`Line ${i + 1}: ${e.message}`);
    }
  });
  if (wrong.length > 0) throw new Error(wrong.join('\n'));
  const changed = [];
  edit((all) => {
    for (const { key, texts, forms } of rows) {
      LANGS.forEach((lang, i) => {
        const old = takeOut(all[lang], key);
        if (texts) all[lang].set(key, texts[i]);
        else for (const [n, form] of FORMS[lang].entries()) all[lang].set(`${key}_${form}`, forms[i][n]);
        const now = texts ? String(texts[i]) : forms[i].join(' | ');
        if (old !== undefined && old !== now) changed.push(`${lang} ${key}: "${old}" is now "${now}"`);
      });
    }
  });
  console.log([`${rows.length} texts are in.`, ...changed].join('\n'));
}

function remove(keys) {
  edit((all) => {
    for (const key of keys)
      for (const lang of LANGS)
        if (takeOut(all[lang], key) === undefined) throw new Error(`${key} has no text in ${lang}`);
  });
  console.log(`${keys.length} texts are out.`);
}

// ---------------------------------------------------------------- checking them

/** What is wrong with the three trees by themselves. */
function compare(texts) {
  const faults = [];
  for (const lang of LANGS) {
    const wanted = new Map();
    for (const [key, model] of texts.az) {
      const base = key.replace(/_(one|other)$/, '');
      const plural = base !== key && isPlural(texts.az, base);
      for (const name of plural ? FORMS[lang].map((form) => `${base}_${form}`) : [key])
        wanted.set(name, { model, plural });
    }
    for (const [key, { model, plural }] of wanted) {
      const text = texts[lang].get(key);
      const holes = (one) => (plural ? placeholders(one).replace(/{{count}} ?/, '') : placeholders(one)); // "one line"
      if (text === undefined) faults.push(`${lang}: ${key} has no text`);
      else if ([text].flat().some((one) => typeof one !== 'string' || one.trim() === ''))
        faults.push(`${lang}: ${key} is empty`);
      else if (holes(text) !== holes(model)) faults.push(`${lang}: ${key} has other placeholders than in az`);
      else if (/{{|}}/.test(String(text).replace(/{{\w+}}/g, '')))
        faults.push(`${lang}: ${key} has half a placeholder`);
    }
    for (const key of texts[lang].keys()) if (!wanted.has(key)) faults.push(`${lang}: ${key} has no twin in az`);
    const index = readFileSync(join(root, lang, 'index.ts'), 'utf8');
    for (const file of filesIn(join(root, lang), /\.json$/))
      if (!index.includes(`'./${file}'`)) faults.push(`${lang}: index.ts does not load ${file}`);
  }
  return faults;
}

// Quoted words with dots that are no texts: permissions, names in the phone's stores, files.
const TABLES = /accessTables\.ts$/;
const CALLS = /\b(?:hasPerm|portalCan|useUiHidden|[gs]etMeta|[gs]etItem|deleteItem|readStored|writeStored)\([^)]*\)/g;
const FILE = /\.(?:json|tsx?|pdf|xlsx|csv|db|png|jpg|html|txt|xml|zip)$/;

/** The quoted texts, also those inside `${…}`. */
function* strings(code) {
  for (const [, mark, text] of code.matchAll(/(['"`])((?:\\.|(?!\1)[^\\\n])*?)\1/g)) {
    yield text;
    if (mark === '`') yield* strings(text);
  }
}

/** The keys in the code: whole ones with their file, and the beginnings of those that are put together. */
function quoted(dir) {
  const whole = new Map();
  const heads = new Set();
  const others = new Set();
  for (const file of filesIn(dir, /\.tsx?$/)) {
    if (/^i18n\/..\/|\.test\.tsx?$/.test(file)) continue;
    const code = readFileSync(join(dir, file), 'utf8');
    for (const text of strings(code)) {
      const head = text.split('${')[0];
      if (!/^[A-Za-z]\w*\.[\w.-]*$/.test(head)) continue;
      if (TABLES.test(file)) others.add(text);
      else if (head === text && !/[._]$/.test(text)) whole.set(text, file);
      else heads.add(head);
    }
    for (const [, head] of code.matchAll(/`([A-Za-z]\w*\.[\w.-]*)\$\{/g)) heads.add(head); // also inside another such text
    for (const [call] of code.matchAll(CALLS)) for (const [, text] of call.matchAll(/'([^']*)'/g)) others.add(text);
  }
  for (const text of others) whole.delete(text);
  return { whole, heads };
}

/** What the code in src asks for without finding it, and the texts that neither it nor the demo company names. */
function compareWithCode(az) {
  const src = quoted('src');
  const demo = quoted('demo');
  const named = new Set([...src.whole.keys(), ...demo.whole.keys()]);
  const heads = new Set([...src.heads, ...demo.heads]);
  const plain = (key) => key.replace(/_(one|few|many|other|android)$/, '');
  const before = (key, mark) => [...key.matchAll(mark)].map(({ index }) => key.slice(0, index));

  const sections = new Set([...az.keys()].flatMap((key) => before(key, /\./g)));
  const missing = [...src.whole]
    .filter(([key]) => sections.has(key.split('.')[0]) && !FILE.test(key))
    .filter(([key]) => !az.has(key) && !isPlural(az, key) && !sections.has(key))
    .map(([key, file]) => `${key}   src/${file}`);
  const isAsked = (key) =>
    named.has(key) ||
    named.has(plain(key)) ||
    before(key, /\./g).some((section) => named.has(section)) ||
    before(key, /(?<=[._])/g).some((head) => heads.has(head));
  const unused = [...az.keys()].filter((key) => !isAsked(key));
  return { missing, unused };
}

function check(strict) {
  const texts = Object.fromEntries(LANGS.map((lang) => [lang, read(lang)]));
  const { missing, unused } = compareWithCode(texts.az);
  const lists = [
    ['The three languages differ. "npm run texts -- add" writes a text in all of them', compare(texts)],
    ['The code asks for texts that are not there. Put them in with "npm run texts -- add"', missing],
    ['No code asks for these texts. Take them out with "npm run texts -- remove KEY …"', strict ? unused : []],
  ].filter(([, faults]) => faults.length > 0);
  for (const [title, faults] of lists) console.error(`${title}:\n  ${faults.join('\n  ')}\n`);
  console.log(`${texts.az.size} texts in three languages, ${unused.length} of them not asked for yet.`);
  if (lists.length > 0) process.exitCode = 1;
}

const [command, ...args] = process.argv.slice(2);
try {
  if (command === 'add' && isatty(0)) throw new Error(`Give it a file: npm run texts -- add < FILE\n${LINES}`);
  if (command === 'add') add(readFileSync(0, 'utf8'));
  else if (command === 'remove') remove(args);
  else if (command === 'unused') console.log(compareWithCode(read('az')).unused.join('\n'));
  else check(command === 'strict');
} catch (e) {
  console.error(`Nothing was changed.\n${e.message}`);
  process.exitCode = 1;
}
