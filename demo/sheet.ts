/*
 * Writes and reads simple spreadsheets without a workbook library. For output, `sheet` answers
 * with the bytes of `workbook`, which writes the XML parts and has `pack` join them into a ZIP
 * archive. For input, `readLines` tells a workbook from separated text by its first bytes and
 * turns either into rows of strings, and `readSheet` makes records of them. Values are text in
 * both directions, so callers must convert numbers themselves.
 */
import { inflateRawSync } from 'node:zlib';
import { type Ctx, refuse } from './kit';

/**
 * The CRC-32 remainder of each byte value, computed once so that `crc32` needs one lookup per
 * byte. `>>> 0` turns the signed result of the bit operations into an unsigned number.
 */
const CRC = Array.from({ length: 256 }, (_, n) => {
  for (let k = 0; k < 8; k++) n = n & 1 ? 0xedb88320 ^ (n >>> 1) : n >>> 1;
  return n >>> 0;
});
/**
 * The result must be unsigned, because `writeUInt32LE` throws on a negative number.
 */
const crc32 = (data: Buffer) =>
  (data.reduce((crc, byte) => CRC[(crc ^ byte) & 255] ^ (crc >>> 8), 0xffffffff) ^ 0xffffffff) >>> 0;

/** An archive of stored files: enough for any program that reads workbooks. */
export function pack(files: Record<string, string | Buffer>): Buffer {
  const parts: Buffer[] = [];
  const list: Buffer[] = [];
  let at = 0;
  for (const [path, content] of Object.entries(files)) {
    const [name, data] = [Buffer.from(path), Buffer.from(content as string)];
    // These 26 bytes are the same in a file's local header and in its directory entry, so one
    // buffer serves both. Fields not written stay zero, among them the method, which means stored;
    // that is why both sizes equal the data length.
    const head = Buffer.alloc(26);
    head.writeUInt16LE(20, 0);
    head.writeUInt16LE(0x0800, 2);
    head.writeUInt16LE(0x21, 8);
    head.writeUInt32LE(crc32(data), 10);
    head.writeUInt32LE(data.length, 14);
    head.writeUInt32LE(data.length, 18);
    head.writeUInt16LE(name.length, 22);
    const entry = Buffer.alloc(14);
    // The directory points back to where the file's local header begins.
    entry.writeUInt32LE(at, 10);
    parts.push(Buffer.from('PK\x03\x04'), head, name, data);
    list.push(Buffer.from('PK\x01\x02\x14\x00'), head, entry, name);
    // A local header takes 30 bytes, 4 of signature and 26 of `head`. A name of 11 bytes with 100
    // bytes of data moves the position by 141.
    at += 30 + name.length + data.length;
  }
  const directory = Buffer.concat(list);
  const end = Buffer.alloc(18);
  const count = Object.keys(files).length;
  end.writeUInt16LE(count, 4);
  end.writeUInt16LE(count, 6);
  end.writeUInt32LE(directory.length, 8);
  // After the loop `at` is the length of all files together, which is where the directory starts.
  end.writeUInt32LE(at, 12);
  return Buffer.concat([...parts, directory, Buffer.from('PK\x05\x06'), end]);
}

/**
 * `&` must be replaced first, or the `&` of a fresh `&lt;` would be escaped again. Null and
 * undefined become an empty cell.
 */
const inXml = (value: unknown) =>
  String(value ?? '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;');
const XML = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const OFFICE = 'http://schemas.openxmlformats.org';

/** A real workbook with one sheet. */
export function workbook(rows: readonly (readonly unknown[])[]): Buffer {
  // Each value is written as inline text, so no table of shared strings is needed. Cells carry no
  // address; their order gives the column.
  const cells = rows
    .map((row) => `<row>${row.map((value) => `<c t="inlineStr"><is><t>${inXml(value)}</t></is></c>`).join('')}</row>`)
    .join('');
  // The parts refer to one another by path and by `rId1`, so renaming one means changing its
  // references too.
  return pack({
    '[Content_Types].xml': `${XML}<Types xmlns="${OFFICE}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml"/><Override PartName="/xl/worksheets/sheet1.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/></Types>`,
    '_rels/.rels': `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="rId1" Type="${OFFICE}/officeDocument/2006/relationships/officeDocument" Target="xl/workbook.xml"/></Relationships>`,
    'xl/workbook.xml': `${XML}<workbook xmlns="${OFFICE}/spreadsheetml/2006/main" xmlns:r="${OFFICE}/officeDocument/2006/relationships"><sheets><sheet name="1" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="rId1" Type="${OFFICE}/officeDocument/2006/relationships/worksheet" Target="worksheets/sheet1.xml"/></Relationships>`,
    'xl/worksheets/sheet1.xml': `${XML}<worksheet xmlns="${OFFICE}/spreadsheetml/2006/main"><sheetData>${cells}</sheetData></worksheet>`,
  });
}

export const sheet = (c: Ctx, rows: readonly (readonly unknown[])[]) =>
  c.body(new Uint8Array(workbook(rows)), 200, {
    'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  });

function unpack(data: Buffer): Record<string, string> {
  const files: Record<string, string> = {};
  // Starts from the directory named in the end record, since local headers may lack the sizes. The
  // loop ends at the first record without the signature of a directory entry.
  for (let at = data.readUInt32LE(data.lastIndexOf('PK\x05\x06') + 16); data.readUInt32LE(at) === 0x02014b50; ) {
    // The packed size is a four-byte field, the three lengths are two-byte fields.
    const [size, name, extra, comment] = [20, 28, 30, 32].map((o, i) =>
      i ? data.readUInt16LE(at + o) : data.readUInt32LE(at + o),
    );
    const local = data.readUInt32LE(at + 42);
    // The lengths are read again from the local header, because its extra field may differ in
    // length from the one in the directory.
    const from = local + 30 + data.readUInt16LE(local + 26) + data.readUInt16LE(local + 28);
    const packed = data.subarray(from, from + size);
    // Method 8 is deflate without a zlib header, hence the raw variant. Anything else is taken as
    // stored.
    const text = data.readUInt16LE(at + 10) === 8 ? inflateRawSync(packed) : packed;
    files[data.toString('utf8', at + 46, at + 46 + name)] = text.toString();
    at += 46 + name + extra + comment;
  }
  return files;
}

const ENTITIES: Record<string, string> = { lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' };
/**
 * Formatted text is split into several `<t>` pieces, which are joined here. Entities are resolved
 * in one pass, so `&amp;lt;` becomes `&lt;` and not `<`.
 */
const textIn = (xml: string) =>
  [...xml.matchAll(/<t[^>]*>([^<]*)<\/t>/g)]
    .map(([, text]) => text.replace(/&(\w+);/g, (_, name) => ENTITIES[name]))
    .join('');
/** The place of a column: 0 for "A7", 27 for "AB7". */
export const columnOf = (cell: string) =>
  [...cell.replace(/\d/g, '')].reduce((n, letter) => n * 26 + letter.charCodeAt(0) - 64, 0) - 1;

/** The lines of an uploaded workbook or comma-separated file. */
export async function readLines(c: Ctx): Promise<string[][]> {
  const { file } = await c.req.parseBody();
  if (!(file instanceof File)) return refuse(422, 'no_file', 'Fayl yoxdur.');
  const data = Buffer.from(await file.arrayBuffer());
  // A workbook is a ZIP archive and begins with `PK`; any other content is read as separated text.
  return data.toString('latin1', 0, 2) === 'PK' ? rowsOf(unpack(data)) : commaSeparated(data.toString());
}

/** The same as records under the names of the first line. */
export async function readSheet(c: Ctx): Promise<Record<string, string>[]> {
  const [names = [], ...rows] = await readLines(c);
  // Blank rows are dropped and missing cells become ''. Names `a`, `b` with the row `1` give a
  // record with `a` as '1' and `b` as ''.
  return rows
    .filter((row) => row.some(Boolean))
    .map((row) => Object.fromEntries(names.map((name, i) => [name.trim(), (row[i] ?? '').trim()])));
}

function commaSeparated(text: string): string[][] {
  // A semicolon in the first line makes it the separator for the whole text. The lookahead accepts
  // only separators followed by an even number of quotes, so `a;"b;c";d` gives three values.
  const cut = new RegExp(`${text.split('\n', 1)[0].includes(';') ? ';' : ','}(?=(?:[^"]*"[^"]*")*[^"]*$)`); // not in quotes
  // Outer quotes go first, then doubled ones become single.
  const unquoted = (value: string) => value.replace(/^"(.*)"$/, '$1').replace(/""/g, '"');
  // A byte order mark would otherwise stick to the first column name.
  return text
    .replace('\ufeff', '')
    .split(/\r?\n/)
    .map((line) => line.split(cut).map(unquoted));
}

function rowsOf(files: Record<string, string>): string[][] {
  // Workbooks without shared strings lack this part; the list is then empty.
  const shared = [...(files['xl/sharedStrings.xml'] ?? '').matchAll(/<si>(.*?)<\/si>/gs)].map(([, xml]) => textIn(xml));
  const page = files['xl/worksheets/sheet1.xml'] ?? refuse(422, 'bad_file', 'Fayl oxunmadı.');
  return [...page.matchAll(/<row[^>]*>(.*?)<\/row>/gs)].map(([, xml]) => {
    const row: string[] = [];
    // Handles cells with content as well as self-closing ones, whose `content` is undefined.
    for (const [, attributes, content] of xml.matchAll(/<c\b([^>]*?)(?:\/>|>(.*?)<\/c>)/gs)) {
      const place = /\br="(\w+)"/.exec(attributes)?.[1];
      const value = /<v>([^<]*)<\/v>/.exec(content ?? '')?.[1];
      // Empty cells may be left out of the XML, so the address decides the column: C5 right after
      // A5 goes to index 2. A cell without an address takes the next place. For type `s` the value
      // is an index into `shared`.
      row[place ? columnOf(place) : row.length] = attributes.includes('t="s"')
        ? shared[Number(value)]
        : (value ?? textIn(content ?? ''));
    }
    // `Array.from` also visits the gaps left by skipped columns, which `map` would pass over, and
    // fills them with ''.
    return Array.from(row, (value) => value ?? '');
  });
}
