import type { InvoiceFromPo } from '../supplierInvoices';
import { bodyOf, formOf, linesOf, newLine, totalsOf } from './form';

const rest = { action: 'draft', contract_id: null, po_id: null, supplier: 's', today: '2026-03-05' } as const;
const sent = (qty: string, unit_price: string) => {
  const [line] = bodyOf(formOf(null, null), [{ ...newLine(null), qty, unit_price }], rest).lines;
  return line && [line.qty, line.unit_price];
};

test.each([
  ['1000', '1.255', ['1000', '1.255'], 1255],
  ['3', '33.333', ['3', '33.333'], 100],
  ['1,5', '10', ['1.5', '10.00'], 15],
  ['', '7.5', ['1', '7.50'], 7.5],
  ['0', '7.5', undefined, 0],
  ['2', '', undefined, 0],
  ['2', '0', undefined, 0],
])('%s × %s is sent as it is reckoned', (qty, price, line, net) => {
  expect(sent(qty, price)).toEqual(line);
  expect(totalsOf([{ ...newLine(null), qty, unit_price: price }]).net).toBe(net);
});

test('an order brings what is left of it: goods by piece, a service by its amount', () => {
  const line = {
    product_id: 'p',
    description: null,
    vat_rate: '18.00',
    campaign_id: 'c',
    needs_confirmation: false,
  };
  const order: InvoiceFromPo = {
    po_id: 'o',
    po_doc_no: 'AS-1',
    supplier_id: 's',
    supplier_name: 'Araz',
    lines: [
      {
        ...line,
        po_line_id: '1',
        product_name: 'Un',
        kind: 'goods',
        left: '80.00',
        left_qty: '40.000',
        unit_price: '2.0000',
      },
      {
        ...line,
        po_line_id: '2',
        product_name: 'Yük',
        kind: 'service',
        left: '60.00',
        left_qty: null,
        unit_price: '100',
      },
      { ...line, po_line_id: '3', product_name: 'Duz', kind: 'goods', left: '0.00', left_qty: '0', unit_price: '5' },
    ],
  };
  const body = bodyOf(formOf(null, order), linesOf(null, order, null), { ...rest, po_id: order.po_id });
  expect(body.lines).toMatchObject([
    { po_line_id: '1', description: 'Un', qty: '40', unit_price: '2.00', vat_rate: '18', campaign_id: null },
    { po_line_id: '2', description: 'Yük', qty: '1', unit_price: '60.00', vat_rate: '18', campaign_id: 'c' },
  ]);
});
