import type { Company } from '../company';
import { openExpenses } from '../finance/expenses';
import { body, type Ctx, day, dayOf, dec, done, find, later, need, type Row, refuse, round2, uuid } from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';
import { readSheet, workbook } from '../sheet';
import { voenOf } from './counterparties';
import { mustBeUnlocked } from './lock';
import { monthAt, mustBePeriod } from './periods';
import { EDIT, report, sees } from './report';
import { papersOf } from './trade';
import { vatTypeOf } from './vat';

const WRITES = ['eqf.export', 'accounting.post', EDIT];
/** The columns of the portal's file. */
const COLUMNS = ['Seriya', 'Tarix', 'VÖEN', 'Ad', 'Məbləğ', 'ƏDV'] as const;
const numberOf = (key: string) => `EQ-${uuid(key).slice(0, 7).toUpperCase()}`;

/** The e-invoices of suppliers: their numbers on the purchases, and the portal's list of them beside the company's books. */
export function purchaseInvoices(company: Company) {
  const { app, tables } = company;
  const { products, suppliers, locations } = tables;
  for (const [i, order] of tables.purchaseOrders.entries()) {
    if (!order.received_at || (dayOf(order.received_at) >= `${monthAt(-1)}-01` && i % 9 === 2)) continue;
    Object.assign(order, { eqaime_no: numberOf(order.id), eqaime_date: dayOf(order.received_at) });
  }

  // ---------------------------------------------------------------- one purchase

  const orders = () => [...tables.purchaseOrders, ...tables.pastPurchases];
  app.get('/tax/purchases/:id', (c) => {
    sees(c);
    const order = find(orders(), c.req.param('id'));
    const paper = papersOf(company).find((one) => one.id === order.id);
    const supplier = suppliers.find((one) => one.id === order.supplier_id) ?? null;
    return c.json({
      id: order.id,
      doc_no: order.doc_no,
      supplier: { name: order.supplier_name, voen: voenOf(supplier) },
      received_at: order.received_at,
      total: dec(paper?.gross ?? order.total),
      vat_total: dec(paper?.vat ?? order.vat_total),
      eqaime_no: order.eqaime_no ?? null,
      eqaime_date: order.eqaime_date ?? null,
      lines: (paper?.lines ?? []).map((line) => ({
        id: line.id,
        product: line.product,
        line_total: dec(line.gross),
        vat_rate: line.rate,
        vat_amount: dec(line.vat),
        effective_vat_type: paper ? vatTypeOf(tables, paper, line) : null,
      })),
    });
  });
  app.put('/tax/purchases/:id/eqaime', async (c) => {
    need(c, EDIT);
    const order = find(orders(), c.req.param('id'));
    if (order.received_at) mustBeUnlocked(company, dayOf(order.received_at));
    const { eqaime_no, eqaime_date } = await body(c);
    if (eqaime_no && orders().some((one) => one !== order && one.eqaime_no === eqaime_no))
      refuse(409, 'duplicate_eqaime', 'Bu e-qaimə başqa alışda var.');
    Object.assign(order, { eqaime_no, eqaime_date });
    return done(c);
  });

  // ---------------------------------------------------------------- the portal's list

  const bought = (month: string) =>
    papersOf(company).filter((paper) => paper.kind === 'purchase' && paper.date.startsWith(month));
  /** Of the last months: the same as in the books, but for a few. */
  later(tables, 'portalInvoices', () =>
    [-3, -2, -1].flatMap((n) => {
      const month = monthAt(n);
      const of = (key: string, i: number, more: object): Row => ({
        id: uuid(`portal ${key}`),
        period: month,
        eqaime_no: numberOf(key),
        issue_date: `${month}-${String(6 + i).padStart(2, '0')}`,
        expense_id: null,
        po_id: null,
        ...more,
      });
      const papers = bought(month);
      const numbered = papers.filter((paper) => paper.doc.eqaime_no);
      const known = papers.flatMap((paper) => {
        const { party, net, vat, date, id, doc } = paper;
        if (n === -1 && paper === numbered[2]) return []; // the supplier has sent none
        const more = n === -1 && paper === numbered[1] ? 15 : 0;
        const amounts = { net_amount: dec(net + more), vat_amount: dec(vat) };
        return [
          of(id, 0, {
            ...amounts,
            eqaime_no: doc.eqaime_no ?? numberOf(id),
            issue_date: date,
            supplier_name: party?.name,
            voen: voenOf(party),
          }),
        ];
      });
      if (n !== -1) return known;
      const known1 = { supplier_name: suppliers[2].name, voen: suppliers[2].voen };
      const stranger = { supplier_name: 'Neftçi Servis MMC', voen: '1700654321' };
      return [
        ...known,
        of('extra 1', 1, { ...known1, net_amount: '420.00', vat_amount: '75.60' }),
        of('extra 2', 5, { ...stranger, net_amount: '96.50', vat_amount: '17.37' }),
      ];
    }),
  );

  /** The portal's e-invoices and the company's purchases side by side. */
  function matched(month: string) {
    const inFile = tables.portalInvoices.filter((row) => row.period === month);
    const papers = bought(month);
    const found = new Set<string>();
    const rows = inFile.map((row): Row => {
      const order = orders().find((one) => one.id === row.po_id || (one.eqaime_no && one.eqaime_no === row.eqaime_no));
      const paper = papers.find((one) => one.id === order?.id);
      if (order) found.add(order.id);
      const own = order ? (paper?.net ?? round2(Number(order.total) - Number(order.vat_total))) : null;
      const difference = own === null ? null : round2(Number(row.net_amount) - own);
      const result = difference === null ? 'only_etaxes' : Math.abs(difference) < 0.05 ? 'matched' : 'different';
      const { period: _, ...shown } = row;
      return {
        ...shown,
        id: row.id,
        po_id: order?.id ?? null,
        po_no: order?.doc_no ?? null,
        tarquen_net: own === null ? null : dec(own),
        difference: result === 'different' ? dec(difference as number) : null,
        result,
      };
    });
    const others = papers.filter((paper) => !found.has(paper.id));
    const missing = others.map((paper) => ({
      id: null,
      po_id: paper.id,
      po_no: paper.doc_no,
      eqaime_no: paper.doc.eqaime_no ?? null,
      issue_date: null,
      supplier_name: paper.party?.name ?? null,
      voen: voenOf(paper.party),
      net_amount: null,
      vat_amount: null,
      tarquen_net: dec(paper.net),
      difference: null,
      result: 'only_tarquen',
      expense_id: null,
    }));
    const all = inFile.length > 0 ? [...rows, ...missing] : [];
    const results = [...new Set(all.map((row) => row.result as string))];
    const counts = Object.fromEntries(
      results.map((result) => [result, all.filter((row) => row.result === result).length]),
    );
    return { uploaded: inFile.length, counts, rows: all };
  }
  const rowAt = (c: Ctx) => {
    const row = find(tables.portalInvoices, c.req.param('id'));
    const supplier =
      suppliers.find((one) => one.voen === row.voen) ?? suppliers.find((one) => one.name === row.supplier_name);
    return { row, supplier };
  };

  app.get('/tax/eqaime', (c) => {
    sees(c);
    const month = mustBePeriod(c.req.query('period'), 'month');
    const found = matched(month);
    return report(c, found, `E-qaimələr ${month}`, () => [
      ['Seriya', 'Tərəf', 'Portal', 'Uçot', 'Nəticə'],
      ...(found.rows as Row[]).map((row) => [
        row.eqaime_no,
        row.supplier_name,
        row.net_amount,
        row.tarquen_net,
        row.result,
      ]),
    ]);
  });
  app.post('/tax/eqaime/upload', async (c) => {
    need(c, EDIT);
    const period = mustBePeriod(c.req.query('period'), 'month');
    const lines = await readSheet(c);
    if (!lines.some((line) => line[COLUMNS[0]])) refuse(422, 'bad_file', 'Fayl portalın siyahısı deyil.');
    const rows = lines.map((line): Row => {
      const [eqaime_no, issue_date, voen, supplier_name, net_amount, vat_amount] = COLUMNS.map((name) => line[name]);
      const known = tables.portalInvoices.find((one) => one.eqaime_no === eqaime_no);
      const { id, expense_id, po_id } = known ?? { id: crypto.randomUUID(), expense_id: null, po_id: null };
      return { id, expense_id, po_id, period, eqaime_no, issue_date, voen, supplier_name, net_amount, vat_amount };
    });
    tables.portalInvoices = [...tables.portalInvoices.filter((one) => one.period !== period), ...rows];
    return c.json({ rows: rows.length });
  });
  app.post('/tax/eqaime/rows/:id/create-purchase', (c) => {
    const me = need(c, EDIT);
    const { row, supplier } = rowAt(c);
    if (row.po_id) refuse(409, 'already_made', 'Bu e-qaimə üzrə alış artıq var.');
    if (!supplier) refuse(422, 'supplier_not_found', 'Təchizatçı tapılmadı: əvvəlcə onu əlavə edin.');
    const unit_cost = round2(Number(row.net_amount) + Number(row.vat_amount));
    const asked = { supplier_id: (supplier as Row).id, location_id: locations[0].id };
    const order = newPurchaseOrder(tables, { ...asked, lines: [{ product_id: products[0].id, qty: 1, unit_cost }] });
    Object.assign(order, { eqaime_no: row.eqaime_no, eqaime_date: row.issue_date, created_by_name: me.name });
    row.po_id = order.id;
    return c.json({ po_id: order.id }, 201);
  });

  app.get('/finance/edocuments/inbox/:period', (c) => {
    sees(c, 'accounting.view', 'eqf.export');
    const found = matched(mustBePeriod(c.req.param('period'), 'month'));
    const rate = found.uploaded ? Math.round(((found.counts.matched ?? 0) / found.uploaded) * 100) : null;
    return c.json({ ...found, auto_match_rate: rate });
  });
  app.post('/finance/edocuments/inbox/rows/:id/expense', (c) => {
    need(c, ...WRITES);
    const { row, supplier } = rowAt(c);
    if (row.expense_id) refuse(409, 'already_made', 'Bu e-qaimə üzrə xərc artıq var.');
    const expense = openExpenses(company).create({
      doc_date: day(),
      category_id: tables.expenseCategories[0].id,
      payment_method: 'ap',
      supplier_id: supplier?.id ?? null,
      cash_location_id: null,
      vat_rate: Number(row.vat_amount) ? '18' : '0',
      employee_id: null,
      net_amount: row.net_amount,
      invoice_no: null,
      due_date: null,
      memo: row.supplier_name,
      contract_id: null,
      account_id: null,
      tender: null,
      eqaime_serial: row.eqaime_no,
      campaign_id: null,
      crm_ad_id: null,
    });
    row.expense_id = expense.id;
    return c.json({ expense_id: expense.id, supplier_found: Boolean(supplier) }, 201);
  });
}

/** A file as the portal gives it out: `rows` in the order of its columns. */
export const portalFile = (rows: readonly (readonly unknown[])[]) => workbook([COLUMNS, ...rows]);
