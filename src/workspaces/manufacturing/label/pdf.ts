import { PDF, shareNew } from '@/core/files';
import { num } from '@/ui/numbers';
import { C128 } from '@/workspaces/catalog/barcodes';
import type { ReceiptLabel } from '../traces';

/** What stands on a label besides the record, ready to print. */
export type LabelTexts = {
  lot: string;
  qty: string;
  produced: string;
  produced_at: string;
  expiry: string;
  /** Empty for goods that keep. */
  expiry_date: string;
};

// ---------------------------------------------------------------- the barcode

/** GS1 element strings for goods with a GTIN, else the lot alone; `text` is what people read. */
export function barcodeOf({ lot_no, receipt_no, gtin }: Pick<ReceiptLabel, 'lot_no' | 'receipt_no' | 'gtin'>) {
  const lot = (lot_no || receipt_no).replace(/[^ -~]/g, '');
  const digits = (gtin ?? '').replace(/[^0-9]/g, '');
  if (!digits) return { value: lot, text: lot, gs1: false };
  const gtin14 = digits.padStart(14, '0').slice(-14);
  return { value: `01${gtin14}10${lot}`, text: `(01)${gtin14}(10)${lot}`, gs1: true };
}

const [FNC1, START_B, STOP] = [102, 104, 106];

/** The widths of bars and spaces in turn, in modules. All in code set B. */
export function code128(value: string, gs1: boolean): number[] {
  const values = [START_B, ...(gs1 ? [FNC1] : []), ...[...value].map((one) => one.charCodeAt(0) - 32)];
  const check = values.reduce((sum, one, i) => sum + one * Math.max(i, 1), 0) % 103;
  return [...values, check, STOP].flatMap((one) => [...C128[one]].map(Number));
}

/** Where the bars of a symbol stand, in modules, and how many modules it has. */
export function barsOf(widths: readonly number[]) {
  const bars: { x: number; width: number }[] = [];
  let modules = 0;
  for (const [i, width] of widths.entries()) {
    if (i % 2 === 0) bars.push({ x: modules, width });
    modules += width;
  }
  return { bars, modules };
}

// ---------------------------------------------------------------- texts

const LATIN: Partial<Record<string, string>> = {
  ...{ Ə: 'E', ə: 'e', А: 'A', Б: 'B', В: 'V', Г: 'G', Д: 'D', Е: 'E', Ё: 'E', Ж: 'Zh', З: 'Z', И: 'I', Й: 'Y' },
  ...{ К: 'K', Л: 'L', М: 'M', Н: 'N', О: 'O', П: 'P', Р: 'R', С: 'S', Т: 'T', У: 'U', Ф: 'F', Х: 'Kh', Ц: 'Ts' },
  ...{ Ч: 'Ch', Ш: 'Sh', Щ: 'Sch', Ъ: '', Ы: 'Y', Ь: '', Э: 'E', Ю: 'Yu', Я: 'Ya' },
};
const latin = (one: string) => LATIN[one] ?? LATIN[one.toUpperCase()]?.toLowerCase() ?? one;

/** The letters that the encoding of the label adds, from code 128 on. */
const ADDED = 'ĞğİıŞş€';
const ENCODING =
  '<< /Type /Encoding /BaseEncoding /WinAnsiEncoding /Differences [128 /Gbreve /gbreve /Idotaccent /dotlessi /Scedilla /scedilla /Euro] >>';
const CODES: Partial<Record<string, number>> = {
  ...Object.fromEntries([...ADDED].map((one, i) => [one, 128 + i])),
  ...{ '‘': 145, '’': 146, '“': 147, '”': 148, '•': 149, '–': 150, '—': 151, '№': 78 },
};

function written(one: string) {
  const own = one.codePointAt(0) ?? 63;
  const code = CODES[one] ?? (own > 255 ? 63 : own);
  if (code < 32 || code > 126) return `\\${code.toString(8).padStart(3, '0')}`;
  return String.fromCharCode(code).replace(/[()\\]/, '\\$&');
}
/** A text as the file holds it. */
export const pdfStr = (text: string) => `(${[...[...text].map(latin).join('')].map(written).join('')})`;

/** About how wide a text is. */
const textWidth = (text: string, size: number, bold = false) => text.length * size * (bold ? 0.58 : 0.53);

// ---------------------------------------------------------------- the page

const MM = 72 / 25.4; // points in a millimetre
const [W, H, M] = [58 * MM, 40 * MM, 2 * MM];
const ROOM = W - 2 * M;

/** The first two lines of a name. A word that is too long for a line stands alone on it. */
export function wrap(name: string): string[] {
  const lines: string[] = [];
  for (const word of name.split(/\s+/).filter(Boolean)) {
    const longer = lines.length > 0 ? `${lines[lines.length - 1]} ${word}` : '';
    if (longer && textWidth(longer, 9, true) <= ROOM) lines[lines.length - 1] = longer;
    else lines.push(word);
  }
  return lines.slice(0, 2);
}

export function pageContent(label: ReceiptLabel, texts: LabelTexts): string {
  const ops: string[] = [];
  const write = (font: string, size: number, x: number, y: number, text: string) =>
    ops.push(`BT /${font} ${size} Tf ${x.toFixed(2)} ${y.toFixed(2)} Td ${pdfStr(text)} Tj ET`);
  let y = H - M - 8;
  for (const line of wrap(label.product_name)) {
    write('F2', 9, M, y, line);
    y -= 10;
  }
  y -= 1;
  const row = (left: string, right: string) => {
    write('F1', 7, M, y, left);
    if (right) write('F1', 7, W - M - textWidth(right, 7), y, right);
    y -= 9;
  };
  row(`${texts.lot}: ${label.lot_no || '-'}`, texts.qty);
  row(`${texts.produced}: ${texts.produced_at}`, texts.expiry_date && `${texts.expiry}: ${texts.expiry_date}`);

  const { value, text, gs1 } = barcodeOf(label);
  if (value) {
    const { bars, modules } = barsOf(code128(value, gs1));
    const unit = ROOM / modules;
    ops.push('0 0 0 rg');
    for (const { x, width } of bars) {
      const [left, wide] = [M + x * unit, width * unit].map((one) => one.toFixed(3));
      ops.push(`${left} ${(M + 8).toFixed(2)} ${wide} ${(11 * MM).toFixed(2)} re f`);
    }
    write('F3', 6.5, (W - text.length * 6.5 * 0.6) / 2, M + 1, text);
  }
  return ops.join('\n');
}

/** The whole file, a page for each copy. It is plain ASCII. */
export function labelPdf(label: ReceiptLabel, texts: LabelTexts, copies: number): string {
  const pages = Math.max(1, copies);
  const tree = 6 + pages;
  const content = pageContent(label, texts);
  const font = (name: string, encoding: string) =>
    `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding ${encoding} >>`;
  const page = `<< /Type /Page /Parent ${tree} 0 R /MediaBox [0 0 ${W.toFixed(2)} ${H.toFixed(2)}] /Resources << /Font << /F1 2 0 R /F2 3 0 R /F3 4 0 R >> >> /Contents 5 0 R >>`;
  const kids = Array.from({ length: pages }, (_, i) => `${6 + i} 0 R`).join(' ');
  const objects = [
    ENCODING,
    font('Helvetica', '1 0 R'),
    font('Helvetica-Bold', '1 0 R'),
    font('Courier', '/WinAnsiEncoding'),
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ...Array<string>(pages).fill(page),
    `<< /Type /Pages /Kids [${kids}] /Count ${pages} >>`,
    `<< /Type /Catalog /Pages ${tree} 0 R >>`,
  ];
  let file = '%PDF-1.4\n';
  let table = '0000000000 65535 f \n';
  for (const [i, object] of objects.entries()) {
    table += `${String(file.length).padStart(10, '0')} 00000 n \n`;
    file += `${i + 1} 0 obj\n${object}\nendobj\n`;
  }
  const size = objects.length + 1;
  return `${file}xref\n0 ${size}\n${table}trailer\n<< /Size ${size} /Root ${objects.length} 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
}

/** How many copies somebody has typed: from 1 to 100. */
export const copiesOf = (typed: string) => Math.min(100, Math.max(1, Math.floor(num(typed) || 1)));

/** What a label's file is called, without its end. */
export const fileOf = ({ lot_no, receipt_no }: Pick<ReceiptLabel, 'lot_no' | 'receipt_no'>) =>
  (lot_no || receipt_no).replace(/[^A-Za-z0-9_.-]+/g, '_');

export const shareLabelPdf = (label: ReceiptLabel, texts: LabelTexts, copies: number) =>
  shareNew(`${fileOf(label)}.pdf`, labelPdf(label, texts, copies), PDF);
