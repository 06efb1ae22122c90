/*
 * Builds a PDF of labels by writing its operators and objects as text. The pages are laid out
 * first, one label each or a grid on A4; every visible box is then clipped and drawn, and the
 * results are wrapped in numbered objects with a table of offsets. Drawing functions append to the
 * `ops` array of the canvas they are given, so the order of calls is the order of painting. Boxes
 * are in millimetres from the top, font sizes in points. The text must stay one byte per
 * character, because lengths and offsets are counted on strings.
 */
import { ACCENT_WIDTH, accentStr, COMPOSED, ENCODING, normalise, pdfStr, textWidth, widthOrMark } from './font';
import { modulesOf } from './symbols';

export const ELEMENT_TYPES = ['name', 'barcode', 'price', 'unit', 'plu'] as const;
export type ElementType = (typeof ELEMENT_TYPES)[number];

/** One box of a label, in millimetres from its top-left corner. */
export type LabelElement = {
  type: ElementType;
  x: number;
  y: number;
  w: number;
  h: number;
  fontSize: number;
  bold: boolean;
  visible: boolean;
};
export type LabelTemplate = {
  id: string;
  name: string;
  pageW: number;
  pageH: number;
  isDefault: boolean;
  elements: LabelElement[];
};
export type LabelItem = { name: string; barcode: string; price: number; unit: string; plu: string };

const PT = 72 / 25.4; // points in a millimetre
const PX = 3.7795275591; // pixels of a screen in a millimetre

/** Where a label is drawn: the lines of the page, its own corner and the height of the page. */
type Canvas = { ops: string[]; ox: number; oy: number; pageH: number };

/** A number as the file writes it: hundredths at most. */
const f = (n: number) => String(Math.floor(n * 100 + 0.5) / 100 || 0);
const fs = (...numbers: number[]) => numbers.map(f).join(' ');
/**
 * Expects "#rrggbb": "#dc2626" becomes "0.86 0.15 0.15".
 */
const rgb = (color: string) => fs(...[1, 3, 5].map((i) => Number.parseInt(color.slice(i, i + 2), 16) / 255));
/**
 * A zero falls back as well, not only what is no number.
 */
const numeric = (value: unknown, fallback: number) => Number(value) || fallback;

const pdfX = (c: Canvas, x: number) => (c.ox + x) * PT;
/**
 * PDF counts upwards from the bottom edge: on a page of 40 mm, y = 10 lies at 30 mm, or 85.04
 * points.
 */
const pdfY = (c: Canvas, y: number) => (c.pageH - c.oy - y) * PT;

type Style = { size: number; bold?: boolean; color?: string; centred?: boolean };

/** Narrows a text that is too wide down to 70 %, and only then shortens it. */
function fitLine(text: string, bold: boolean, size: number, room: number) {
  let shown = text;
  let width = textWidth(shown, bold, size);
  if (width <= room) return { shown, width, scale: 1 };
  // A text of 100 points in a room of 80 is drawn at 0.8; in a room of 60 it would need 0.6 and
  // goes on to lose letters.
  if (room / width >= 0.7) return { shown, width, scale: room / width };
  // Measured with the ellipsis and at 70 %, so that what remains fits once narrowed. The loop
  // stops at one character, which may then be squeezed further.
  while (shown.length > 1 && textWidth(`${shown}…`, bold, size) * 0.7 > room) shown = shown.slice(0, -1);
  shown = `${shown.trimEnd()}…`;
  width = textWidth(shown, bold, size);
  return { shown, width, scale: Math.min(1, room / width) };
}

/** One line of text whose middle stands at `mid`. */
function drawText(
  c: Canvas,
  text: string,
  x: number,
  mid: number,
  maxW: number,
  { size, bold = false, color = '#000000', centred }: Style,
) {
  const room = maxW * PT;
  if (room <= 0) return;
  // Letters are replaced before measuring, since one Russian letter can become several Latin ones.
  const { shown, width, scale } = fitLine(normalise(text), bold, size, room);
  const font = bold ? '/F2' : '/F1';
  const xHeight = bold ? 532 : 523;
  const unit = size / 1000;
  // Puts the baseline below `mid` by about half the height of a capital, so the line looks
  // centred.
  const y = pdfY(c, mid) - 0.35 * size;
  let pen = pdfX(c, x) + (centred ? Math.max(0, (room - width * scale) / 2) : 0);
  let run = '';
  let runX = pen;

  const glyphs = (matrix: number[], string: string) =>
    c.ops.push(`BT ${font} ${f(size)} Tf ${fs(...matrix)} Tm ${string} Tj ET`);
  // Plain letters are gathered and written as one string. Emptying `run` makes the next plain
  // letter note its own start in `runX`.
  const flush = () => {
    if (run) glyphs([scale, 0, 0, 1, runX, y], pdfStr(run));
    run = '';
  };

  c.ops.push(`${rgb(color)} rg`);
  for (const character of shown) {
    const advance = widthOrMark(character, bold) * unit * scale;
    const composed = COMPOSED[character];
    if (character === 'ə' || character === 'Ə') {
      // An "e" turned by half a circle; the capital is widened and stretched to the height of capitals.
      flush();
      const [wide, high] = character === 'ə' ? [1, xHeight] : [1.2, 718];
      // Turned about its origin, the letter extends left and down, so the origin is moved to its
      // top right corner. The capital's 1.2 * 556 = 667 agrees with its advance.
      glyphs([-wide * scale, 0, 0, -high / xHeight, pen + wide * 556 * unit * scale, y + high * unit], '(e)');
    } else if (composed) {
      // Without this, the letters after the accented one would join the earlier run and be drawn
      // too far left.
      flush();
      const middle = pen + (advance - ACCENT_WIDTH * unit * scale) / 2;
      glyphs([scale, 0, 0, 1, pen, y], pdfStr(composed.base));
      // Accents sit at the height for small letters; over a regular capital they rise by 718 - 523
      // = 195 thousandths of the size.
      glyphs([scale, 0, 0, 1, middle, y + (composed.raised ? (718 - xHeight) * unit : 0)], accentStr(composed.accent));
    } else {
      if (!run) runX = pen;
      run += character;
    }
    pen += advance;
  }
  flush();
}

/** The sign of the manat, which the fonts lack: an arch with a stroke through its middle. Gives its advance. */
function drawManat(c: Canvas, x: number, b: number, s: number, bold: boolean): number {
  const width = 0.62 * s;
  // With `k`, each of the two Bézier curves comes close to a quarter of an ellipse.
  const [cx, r, ah, k] = [x + width / 2, 0.4 * width, 0.5 * s, 0.5523];
  c.ops.push(
    `0 0 0 RG ${f((bold ? 0.11 : 0.08) * s)} w 0 J`,
    `${fs(cx - r, b)} m ${fs(cx - r, b + k * ah, cx - k * r, b + ah, cx, b + ah)} c ${fs(cx + k * r, b + ah, cx + r, b + k * ah, cx + r, b)} c S`,
    `${fs(cx, b)} m ${fs(cx, b + 0.72 * s)} l S`,
  );
  return width;
}

function drawBarcode(c: Canvas, { x, y, w, h }: LabelElement, fontSize: number, code: string) {
  // Digits are sized in screen pixels: font size 8 gives 12 pixels, which is 9 points, and a band
  // of 14 / 3.78 = 3.7 mm under the bars.
  const pixels = Math.floor(Math.max(7, Math.min(14, 1.5 * fontSize)) + 0.5);
  const digits = { size: 0.75 * pixels, centred: true };
  const band = (pixels + 2) / PX;
  const high = Math.max(3, h - band);
  // Leaves 3 mm blank on both sides, which readers need to find the ends of the code.
  const wide = Math.max(20 / PX, w - 6);
  const modules = modulesOf(code);
  // Bars too fine to print give way to the code as text. A box 16 mm wide leaves 10 mm, or 37.8
  // pixels, for 95 modules: 0.398 each, just too little.
  if (!modules || (wide * PX) / modules.length < 0.4) return drawText(c, code, x, y + h / 2, w, digits);

  const m = wide / modules.length;
  c.ops.push('0 0 0 rg');
  // Neighbouring bar modules become one rectangle, so no seam can appear inside a wide bar.
  for (const bar of modules.matchAll(/1+/g)) {
    const left = pdfX(c, x + 3 + bar.index * m);
    c.ops.push(`${fs(left, pdfY(c, y + high), bar[0].length * m * PT, high * PT)} re`);
  }
  // Fills all the rectangles at once; the colour was set before them because PDF allows no colour
  // change within a path.
  c.ops.push('f');
  drawText(c, code, x, y + high + band / 2, w, digits);
}

function drawElement(c: Canvas, e: LabelElement, item: LabelItem) {
  const size = Math.max(1, numeric(e.fontSize, 8));
  const mid = e.y + e.h / 2;
  const style = { size, bold: e.bold };
  switch (e.type) {
    case 'name':
      return drawText(c, item.name.length > 80 ? `${item.name.slice(0, 78)}…` : item.name, e.x, mid, e.w, style);
    case 'price': {
      const sign = drawManat(c, pdfX(c, e.x), pdfY(c, mid) - 0.35 * size, size, e.bold);
      // The sign's advance is in points, the box in millimetres: at size 10, 6.2 + 2.5 = 8.7
      // points is 3.07 mm.
      const offset = (sign + 0.25 * size) / PT;
      // Rounds halves away from zero. 1.005 * 100 comes out just under 100.5, and the small
      // addition lifts it to 1.01.
      const amount = (Math.sign(item.price) * Math.round(Math.abs(item.price) * 100 + 1e-6)) / 100;
      return drawText(c, amount.toFixed(2), e.x + offset, mid, e.w - offset, style);
    }
    case 'unit':
      return item.unit && drawText(c, item.unit, e.x, mid, e.w, { size, color: '#555555' });
    case 'plu': {
      if (!item.plu) return;
      const caption = Math.max(4, size - 2);
      drawText(c, 'PLU', e.x, e.y + 0.6 * (caption / PT) + 0.3, e.w, {
        size: caption,
        color: '#888888',
        centred: true,
      });
      return drawText(c, item.plu, e.x, e.y + 0.65 * e.h, e.w, { ...style, color: '#dc2626', centred: true });
    }
    case 'barcode':
      return item.barcode && drawBarcode(c, e, size, item.barcode);
  }
}

function drawLabel(c: Canvas, template: LabelTemplate, item: LabelItem) {
  for (const element of template.elements) {
    // An element whose flag is absent is not printed.
    if (element.visible !== true) continue;
    const [x, y, w, h] = [element.x, element.y, element.w, element.h].map((n) => numeric(n, 0));
    // The clip lasts until the matching "Q". Without the pair, each later box would be cut to the
    // overlap with those before it.
    c.ops.push('q', `${fs(pdfX(c, x), pdfY(c, y + h), w * PT, h * PT)} re W n`);
    drawElement(c, { ...element, x, y, w, h }, item);
    c.ops.push('Q');
  }
}

const A4 = { w: 210, h: 297, margin: 5 };

/** The content of each page, and how large the pages are. */
function drawPages(items: readonly LabelItem[], copies: number, template: LabelTemplate) {
  const [w, h] = [numeric(template.pageW, 58), numeric(template.pageH, 40)];
  // Even an empty list yields a page, so the page tree has an entry.
  if (items.length === 0) return { w, h, pages: [''] };
  if (template.id !== 'a4-grid') {
    // The copies of a label share its drawing.
    const pages = items.flatMap((item) => {
      const ops: string[] = [];
      drawLabel({ ops, ox: 0, oy: 0, pageH: h }, template, item);
      return Array<string>(copies).fill(ops.join('\n'));
    });
    return { w, h, pages };
  }
  // A 58 × 40 label gives 3 columns and, below, 7 rows: 21 to a page. The minimum of 1 keeps the
  // loop's step above zero for labels larger than the sheet.
  const columns = Math.max(1, Math.floor((A4.w - 2 * A4.margin) / w));
  const rows = Math.max(1, Math.floor((A4.h - 2 * A4.margin) / h));
  const labels = items.flatMap((item) => Array<LabelItem>(copies).fill(item));
  const pages: string[] = [];
  for (let first = 0; first < labels.length; first += columns * rows) {
    const ops: string[] = [];
    labels.slice(first, first + columns * rows).forEach((item, n) => {
      // In three columns of 58 × 40, label 4 stands in column 1, row 1: its corner is at 63, 45.
      const c = { ops, ox: A4.margin + (n % columns) * w, oy: A4.margin + Math.floor(n / columns) * h, pageH: A4.h };
      drawLabel(c, template, item);
      // A dashed outline to cut along, drawn after the label has restored its state, so no box
      // clips it.
      ops.push(`q 0.73 0.73 0.73 RG 0.3 w [1.5 1.5] 0 d ${fs(pdfX(c, 0), pdfY(c, h), w * PT, h * PT)} re S Q`);
    });
    pages.push(ops.join('\n'));
  }
  return { w: A4.w, h: A4.h, pages };
}

/** The labels as a complete PDF file, each item `copies` times. */
export function buildLabelsPdf(items: readonly LabelItem[], copies: number, template: LabelTemplate): Uint8Array {
  // 2.7 copies become 2, 500 become 100, and zero or no number becomes 1.
  const { w, h, pages } = drawPages(items, Math.min(100, Math.max(1, Math.floor(copies) || 1)), template);
  const font = (name: string) => `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding ${ENCODING} >>`;
  // An object's number is its place here plus one. Page p is 5 + 2p and its content 6 + 2p, so an
  // object put in before the pages would shift these references.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pages.map((_, p) => `${5 + 2 * p} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    font('Helvetica'),
    font('Helvetica-Bold'),
    ...pages.flatMap((content, p) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${fs(w * PT, h * PT)}] /Resources << /Font << /F1 3 0 R /F2 4 0 R >> >> /Contents ${6 + 2 * p} 0 R >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ]),
  ];

  const parts = ['%PDF-1.4\n'];
  const offsets: number[] = [];
  let at = parts[0].length;
  objects.forEach((object, i) => {
    const part = `${i + 1} 0 obj\n${object}\nendobj\n`;
    offsets.push(at);
    parts.push(part);
    at += part.length;
  });
  // Each entry must be exactly 20 bytes, the space before the line break included.
  const table = offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`).join('');
  // Object 0, the head of the free list, counts too.
  const size = objects.length + 1;
  parts.push(
    `xref\n0 ${size}\n0000000000 65535 f \n${table}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${at}\n%%EOF\n`,
  );

  const bytes = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0));
  let next = 0;
  // Keeps one byte per character; `pdfStr` has already turned everything outside ASCII into
  // escapes or "?".
  for (const part of parts) for (let i = 0; i < part.length; i++) bytes[next++] = part.charCodeAt(i);
  return bytes;
}
