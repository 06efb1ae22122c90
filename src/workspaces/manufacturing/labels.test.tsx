import { screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { appOf, pressButton, startAs, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import LabelScreen from '@/app/(app)/manufacturing/labels/[receiptId]';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { barcodeOf, barsOf, code128, copiesOf, fileOf, labelPdf, pageContent, pdfStr, wrap } from './label/pdf';

beforeAll(() => initI18n());

const label = {
  ...{ receipt_id: 'r', receipt_no: 'HM-1', lot_no: 'L1', product_name: 'Paxlava', gtin: null as string | null },
  ...{ qty: '12.5', uom: 'kg', produced_at: '2026-12-01', expiry_date: null, po_no: 'IS-1' },
};
const texts = {
  lot: 'Partiya',
  qty: '5 kq',
  produced: 'İstehsal',
  produced_at: '01.12.2026',
  expiry: '',
  expiry_date: '',
};

test.each([
  ['L1', '12345678', '010000001234567810L1', true],
  ['L1', '4 760-0001', '010000004760000110L1', true],
  ['L1', '9912345678901234', '011234567890123410L1', true],
  ['ƏL-12', '-', 'L-12', false],
  ['', null, 'HM-1', false],
])('the bars of lot "%s" with the GTIN %s hold %s', (lot_no, gtin, value, gs1) =>
  expect(barcodeOf({ ...label, lot_no, gtin })).toMatchObject({ value, gs1 }),
);

test('the bars carry the check of their text and fill the label from margin to margin', () => {
  const ABC = code128('ABC', false);
  expect([ABC.length, barsOf(ABC).modules]).toEqual([37, 68]);
  expect(ABC.slice(24, 30).join('')).toBe('222122'); // the check value 1
  expect(barsOf(code128('010000001234567810L1', true)).modules).toBe(266);
  const bars = [...pageContent(label, texts).matchAll(/^([\d.]+) 13\.67 ([\d.]+) 31\.18 re f$/gm)];
  expect(Number(bars[0][1])).toBeCloseTo(5.669, 2);
  expect(Number(bars.at(-1)?.[1]) + Number(bars.at(-1)?.[2])).toBeCloseTo(158.74, 2);
  expect(pageContent({ ...label, lot_no: 'Ə' }, texts)).not.toContain(' re f');
});

test.each([
  ['Çay (1 kq)', '(\\307ay \\(1 kq\\))'],
  ['İş', '(\\202\\205)'],
  ['Молоко, Щука, Объём', '(Moloko, Schuka, Obem)'],
  ['Şəkər № 5 ₼ 🍰', '(\\204eker N 5 ? ?)'],
  ['2 €', '(2 \\206)'],
])('%s is written as %s', (text, written) => expect(pdfStr(text)).toBe(written));

test('a reader finds every object of the file, and a page for each copy', () => {
  const file = labelPdf(label, texts, 3);
  const offsets = [...file.matchAll(/^(\d{10}) 00000 n $/gm)].map(([, at]) => Number(at));
  expect(offsets).toHaveLength(10);
  for (const [i, at] of offsets.entries()) expect(file.slice(at)).toMatch(new RegExp(`^${i + 1} 0 obj\n`));
  expect(file.slice(Number(/startxref\n(\d+)/.exec(file)?.[1]))).toMatch(/^xref\n0 11\n/);
  expect(file).toContain('/Kids [6 0 R 7 0 R 8 0 R] /Count 3');
  const [, length, content] = /\/Length (\d+) >>\nstream\n([\s\S]*)\nendstream/.exec(file) ?? [];
  expect(content).toHaveLength(Number(length));
  expect(labelPdf(label, texts, 0)).toContain('/Count 1 ');
  expect(wrap('Paxlava «Xəzər» qozlu və ballı, hədiyyə qutusunda 1 kq')).toHaveLength(2);
});

test.each([
  ['', 1],
  ['0', 1],
  ['abc', 1],
  ['-3', 1],
  ['2.9', 2],
  ['250', 100],
])('"%s" copies are %d', (typed, copies) => expect(copiesOf(typed)).toBe(copies));

test('the label of a receipt shows its lot and goes to a label printer as often as asked', async () => {
  const { tables } = await startAs('production-head');
  const order = tables.productionOrders.find(({ receipts }) => receipts.length > 0) as Row;
  const [receipt] = order.receipts;
  expect(fileOf({ lot_no: 'L/26 01', receipt_no: '' })).toBe('L_26_01');
  appOf(
    { 'manufacturing/_layout': ManufacturingLayout, 'manufacturing/labels/[receiptId]': LabelScreen },
    '/manufacturing',
  )(`/labels/${receipt.id}`);
  expect(await screen.findByText(`Partiya: ${receipt.lot_no}`)).toBeTruthy();
  await type('Nüsxə sayı', '250');
  await pressButton('ZPL yüklə');
  const file = `file:///cache/${receipt.lot_no}.zpl`;
  await waitFor(() => expect(phone.shared).toContainEqual({ uri: file, mimeType: 'text/plain' }));
  expect(Buffer.from(phone.files[file] as Uint8Array).toString()).toContain('^PQ100');
  await pressButton('PDF: çap et və ya göndər');
  await waitFor(() => expect(phone.shared.at(-1)?.mimeType).toBe('application/pdf'));
  expect(phone.files[`file:///cache/${receipt.lot_no}.pdf`]).toContain('/Count 100');
});
