/*
 * Writes real label files to a temporary folder and lets outside tools judge them: one checks the
 * structure, one turns pages into images, one reads the bars back and one reports page count and
 * size. A fault in the hand-written PDF thus shows even where the bytes look plausible.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { weightBarcode } from '../barcodes';
import { defaultElements, newLabelTemplate } from '../labelTemplates';
import { buildLabelsPdf, type LabelItem } from './pdf';

// What other programs make of a label: `npm test` installs them where it may.
const has = (tool: string) => spawnSync('which', [tool]).status === 0;
/**
 * One absent tool skips both tests.
 */
const whenThere = ['qpdf', 'pdfinfo', 'pdftoppm', 'zbarimg'].every(has) ? test : test.skip;

/**
 * The name holds the letters that are drawn from parts, so each page exercises them too.
 */
const item = (barcode: string, more: Partial<LabelItem> = {}): LabelItem => ({
  name: 'Çörək ğĞşŞıİ əƏ',
  barcode,
  price: 1234.5,
  unit: 'm²',
  plu: '7',
  ...more,
});

function run(tool: string, ...args: string[]) {
  const { status, stdout, stderr } = spawnSync(tool, args, { encoding: 'utf8' });
  // A tool that could not start has the status null and throws as well.
  if (status !== 0) throw new Error(`${tool}: ${stdout}${stderr}`);
  return stdout;
}

function print(pageW: number, pageH: number, items: LabelItem[], copies = 1) {
  const dir = mkdtempSync(join(tmpdir(), 'labels-'));
  const file = join(dir, 'labels.pdf');
  const template = { ...newLabelTemplate(), pageW, pageH, elements: defaultElements(pageW, pageH) };
  writeFileSync(file, buildLabelsPdf(items, copies, template));
  return { dir, file };
}

whenThere.each([203, 300])('the codes of printed labels are read at %i dpi', (dpi) => {
  // Besides the 13-digit codes, an odd run of digits and a text with letters take the two branches
  // of Code 128.
  const codes = ['4761000014423', weightBarcode('123'), '12345', 'ABC-9'];
  const { dir, file } = print(
    58,
    40,
    codes.map((code) => item(code)),
  );
  run('qpdf', '--check', file);
  run('pdftoppm', '-r', String(dpi), '-png', file, join(dir, 'page'));
  const pages = readdirSync(dir).filter((name) => name.endsWith('.png'));
  // Sorted, since the pages must line up with `codes`.
  const read = pages.sort().map((name) => run('zbarimg', '--quiet', join(dir, name)).trim());
  expect(read).toEqual(codes.map((code) => `${code.length === 13 ? 'EAN-13' : 'CODE-128'}:${code}`));
});

whenThere('each copy is a page of the label’s size', () => {
  const { file } = print(58, 40, [item('4761000014423'), item('')], 3);
  // Two items by three copies make 6 pages, the item without a barcode included; 58 mm * 72 / 25.4
  // = 164.41 points.
  expect(run('pdfinfo', file)).toMatch(/Pages: +6\n[\s\S]*Page size: +164\.4\d* x 113\.39/);
});
