/*
 * Registers the routes that list, export, sum up, import and roll back archived documents, along
 * with movement routes that can mix those documents in. The handlers share two arrays,
 * tables.archiveDocuments and tables.archiveBatches, which are changed in place and kept newest
 * first. An import adds documents it doesn't know and, for known ones, changes total and status,
 * leaving a version with the old values tagged by its batch. The rollback reads those versions to
 * put the values back, so both routes must agree on what a version holds. Reports start from the
 * same filtered rows as the list.
 */
import type { Company } from '../company';
import { depositMovements, productMovements, shownMovement } from '../inventory/movements';
import {
  type Ctx,
  choose,
  dec,
  find,
  groups,
  later,
  may,
  need,
  now,
  page,
  Refusal,
  type Row,
  refuse,
  sum,
} from '../kit';
import { readSheet, sheet } from '../sheet';
import { blank, makeOldBatches, makeOldPapers, WITH_SUPPLIER } from './oldPapers';

const READ = ['sales.read', 'reports.view', 'customers.read', 'catalog.read', 'stock.read', 'vendors.read'];
const SOLD = ['sale', 'consignment_settlement'];
const BACK = ['sale_return', 'consignment_return'];
const SCOPES = ['status', 'customer_id', 'supplier_id', 'batch_id'];
const SEARCH = ['doc_no', 'counterparty_name', 'external_ref', 'note'];
const LIST = 'id doc_type doc_no doc_date status counterparty_name location_name total'.split(' ');

/**
 * Narrows a document to the columns in LIST, so that lists leave out lines, costs and versions.
 * The export uses LIST too, which keeps its columns the same as those on screen.
 */
const listed = (row: Row) => Object.fromEntries(LIST.map((name) => [name, row[name]]));

/** The documents that were brought over from an earlier system, and the movements that they are a part of. */
export function archive({ app, tables, books }: Company) {
  // makeOldPapers is handed over as a function, not as a finished list. The handlers below read
  // tables.archiveDocuments when a request comes, which is why it is missing from the names taken
  // out of tables here.
  later(tables, 'archiveDocuments', () => makeOldPapers(tables as Parameters<typeof makeOldPapers>[0]));
  tables.archiveBatches = makeOldBatches();
  const { archiveBatches: batches, products, customers, suppliers } = tables;

  // The default for rows is worked out at each call, so it sees documents that an import has just
  // added. A caller can pass a narrower list, and the query then filters within it.
  const asked = (c: Ctx, rows: readonly Row[] = tables.archiveDocuments) => {
    // doc_type may be repeated in the query, and a document passes when it matches one of the
    // values. With none given, the type doesn't matter.
    const types = c.req.queries('doc_type') ?? [];
    const product = c.req.query('product_id');
    return choose(c, rows, { search: SEARCH, filters: SCOPES, date: 'doc_date' }).filter(
      (row) =>
        (types.length === 0 || types.includes(row.doc_type)) &&
        (!product || row.lines.some((line: Row) => line.product_id === product)),
    );
  };
  // The dates come from the two ends of a group, so they hold for rows that arrive newest first:
  // the last row gives first_date and the first row gives last_date.
  const totals = (rows: readonly Row[]) =>
    groups(rows, (row) => row.doc_type).map(([doc_type, of]) => ({
      doc_type,
      documents: of.length,
      total: dec(sum(of, (row) => row.total)),
      first_date: of.at(-1)?.doc_date,
      last_date: of[0].doc_date,
    }));

  app.get('/archive/documents', (c) => {
    need(c, ...READ);
    return page(c, asked(c), {}, listed);
  });
  // This path must be registered before the one with :id. Hono tries handlers in the order of
  // registration, and "export.xlsx" would otherwise be looked up as a document id.
  app.get('/archive/documents/export.xlsx', (c) => {
    need(c, ...READ);
    return sheet(c, [LIST, ...asked(c).map((row) => LIST.map((name) => row[name]))]);
  });
  app.get('/archive/documents/:id', (c) => {
    const seesCost = may(need(c, ...READ), 'inventory.cost.view');
    // linked_ids and batch_id are taken out here so that they don't reach the answer. The ids are
    // replaced by the listed form of the documents they point to.
    const { linked_ids, batch_id, ...doc } = find(tables.archiveDocuments, c.req.param('id'));
    const linked = tables.archiveDocuments.filter((one) => linked_ids.includes(one.id)).map(listed);
    if (seesCost) return c.json({ ...doc, linked });
    // The lines are copied before the cost is blanked, because the stored lines must keep it for
    // people who may see it. In the answer below, the nulls come after the spread so that they win
    // over the real figures.
    const lines = doc.lines.map((line: Row) => ({ ...line, cost_price: null }));
    return c.json({ ...doc, linked, lines, cost_total: null, profit: null });
  });
  // The comma runs the permission check first, then gives the totals as the value of by_type.
  app.get('/archive/summary', (c) => c.json({ by_type: (need(c, ...READ), totals(asked(c))) }));

  app.get('/archive/report', (c) => {
    need(c, 'reports.view', 'sales.read');
    const by = c.req.query('group_by');
    // This is how much of the date text becomes the key of a period: 7 characters give "2024-05",
    // 10 give "2024-05-17".
    const length = c.req.query('period') === 'month' ? 7 : 10;
    // Drafts are left out, and so are payments, purchases and stock papers. Each row that remains
    // is either in SOLD or in BACK, which is what lets sign tell them apart with a single test.
    const trade = asked(c).filter((row) => row.status === 'posted' && [...SOLD, ...BACK].includes(row.doc_type));
    const sign = (row: Row) => (SOLD.includes(row.doc_type) ? 1 : -1);
    const net = (rows: readonly Row[]) => dec(sum(rows, (row) => sign(row) * row.total));
    // Returns are shown as a positive sum and taken off in total: sales of 100 and returns of 30
    // give a total of 70.
    const figures = (rows: readonly Row[]) => ({
      sales: dec(sum(rows, (row) => (sign(row) > 0 ? row.total : 0))),
      returns: dec(sum(rows, (row) => (sign(row) < 0 ? row.total : 0))),
      total: net(rows),
    });
    const grouped = <R>(rows: readonly R[], keyOf: (row: R) => string, show: (rows: R[], key: string) => object) =>
      groups(rows, keyOf).map(([key, of]) => show(of, key));
    // By product, the lines are flattened out of their documents, so each carries the sign of its
    // document along: 5 sold and 2 returned give a quantity of 3. Lines without a product are
    // grouped by name. A discount on a whole document isn't in its lines, so these totals can add
    // up to more than the overall one. By customer, documents without one share the key '', which
    // is shown as a null id. Any other group_by, or none, gives periods.
    const items =
      by === 'product'
        ? grouped(
            trade.flatMap((row) => row.lines.map((line: Row) => ({ ...line, sign: sign(row) }))),
            (line: Row) => line.product_id ?? line.name,
            (lines: Row[]) => ({
              id: lines[0].product_id,
              label: lines[0].name,
              code: lines[0].barcode,
              quantity: dec(
                sum(lines, (line) => line.sign * line.quantity),
                3,
              ),
              total: dec(sum(lines, (line) => line.sign * line.line_total)),
            }),
          )
        : by === 'customer'
          ? grouped(
              trade,
              (row) => row.customer_id ?? '',
              (rows, id) => ({
                id: id || null,
                label: customers.find((one) => one.id === id)?.name ?? null,
                debt: dec(sum(rows, (row) => row.debt ?? 0)),
                ...figures(rows),
              }),
            )
          : grouped(
              trade,
              (row) => row.doc_date.slice(0, length),
              (rows, period) => ({ period, ...figures(rows) }),
            );
    return c.json({ total: net(trade), items });
  });

  // ---------------------------------------------------------------- of one customer, supplier or product

  app.get('/customers/:id/archive', (c) => {
    need(c, 'customers.read', 'sales.read');
    const { id } = find(customers, c.req.param('id'));
    return page(
      c,
      asked(
        c,
        tables.archiveDocuments.filter((row) => row.customer_id === id),
      ),
      {},
      listed,
    );
  });
  app.get('/suppliers/:id/archive', (c) => {
    need(c, 'vendors.read', 'ap.read');
    const { id } = find(suppliers, c.req.param('id'));
    // The type is checked as well as the id. The totals below are taken from this list before the
    // query filters it, so they stay the same while somebody searches.
    const own = tables.archiveDocuments.filter((row) => row.supplier_id === id && WITH_SUPPLIER.includes(row.doc_type));
    return page(c, asked(c, own), { totals: totals(own) }, listed);
  });
  app.get('/products/:id/archive', (c) => {
    need(c, ...READ);
    const { id } = find(products, c.req.param('id'));
    // Gives one row for each matching line, not for each document: a product that stands twice on
    // one invoice shows up twice, with the same document_id.
    const lines = tables.archiveDocuments.flatMap(({ id: document_id, lines, ...doc }) =>
      lines
        .filter((line: Row) => line.product_id === id)
        .map(({ quantity, price, line_total }: Row) => ({
          document_id,
          doc_type: doc.doc_type,
          doc_no: doc.doc_no,
          doc_date: doc.doc_date,
          status: doc.status,
          counterparty_name: doc.counterparty_name,
          quantity,
          price,
          line_total,
        })),
    );
    // Types aren't set off against each other here. A sale and its return stay in separate groups,
    // both with positive quantities, and "lines" counts lines rather than documents.
    const byType = groups(lines, (line: Row) => line.doc_type).map(([doc_type, of]) => ({
      doc_type,
      lines: of.length,
      quantity: dec(
        sum(of, (line) => line.quantity),
        3,
      ),
      total: dec(sum(of, (line) => line.line_total)),
    }));
    return page(c, lines, { totals: byType });
  });
  app.get('/inventory/products/:id/movements', (c) => {
    const me = need(c, 'catalog.read', 'stock.read', 'stock.adjust');
    const { include_archive, location_id, customer_id } = c.req.query();
    const product = find(products, c.req.param('id'));
    const rows = productMovements(tables, books, product, include_archive === 'true', { location_id, customer_id });
    return page(c, rows, {}, (row) => shownMovement(row, product, me));
  });
  app.get('/customers/:id/consignment/movements', (c) => {
    need(c, 'consignment.view', 'customers.read');
    const { id } = find(customers, c.req.param('id'));
    return c.json({ items: depositMovements(tables, books, id, c.req.query('include_archive') === 'true') });
  });

  // ---------------------------------------------------------------- import

  app.get('/archive/batches', (c) => {
    need(c, 'admin.settings');
    return c.json(
      batches.map(({ updated, ...batch }) => {
        // Counted afresh from the documents now held, so the number drops to 0 once the batch is
        // rolled back. The stored "updated" moves into counts, which is null for a failed batch.
        const documents = tables.archiveDocuments.filter((row) => row.batch_id === batch.id).length;
        return { ...batch, documents, counts: batch.status === 'failed' ? null : { inserted: documents, updated } };
      }),
    );
  });
  app.delete('/archive/documents', (c) => {
    const person = need(c, 'admin.settings');
    if (person.role !== 'owner') return refuse(403, 'owner_only', 'Bunu yalnız şirkətin sahibi edə bilər.');
    const { batch_id, confirm } = c.req.query();
    if (!batch_id || confirm !== 'true') return refuse(422, 'batch_required', 'Hansı yükləmə olduğu göstərilməyib.');
    const batch = find(batches, batch_id);
    const ofBatch = (version: Row) => version.batch_id === batch_id;
    const own = tables.archiveDocuments.filter((row) => row.batch_id === batch_id);
    // These documents came with another batch and were changed by this one. They are kept and get
    // their old values back, while those in "own" are removed.
    const changed = tables.archiveDocuments.filter((row) => row.batch_id !== batch_id && row.versions.some(ofBatch));
    // Batches have to be undone from the latest back. If batch A added a document and B then
    // changed it, A is refused until B is rolled back, because removing the document would lose
    // B's change. In the same way, a changed document must have this batch as its last version, or
    // the old values would overwrite newer ones.
    if (own.some((row) => !row.versions.every(ofBatch)) || changed.some((row) => !ofBatch(row.versions.at(-1)))) {
      return refuse(409, 'batch_has_later_versions', 'Sənədləri sonrakı yükləmə dəyişib.');
    }
    // "own" is a separate array, so taking rows out of the table while going through it skips
    // none.
    for (const row of own) tables.archiveDocuments.splice(tables.archiveDocuments.indexOf(row), 1);
    for (const row of changed) {
      // The old values must be read before the versions of this batch are filtered out on the line
      // after next. Total and status are the two fields that an import changes, so they are the
      // two put back.
      const before = row.versions.find(ofBatch);
      Object.assign(row, { total: before.old_total, status: before.old_status });
      row.versions = row.versions.filter((version: Row) => !ofBatch(version));
    }
    // The batch stays in the list, marked as rolled back.
    Object.assign(batch, { status: 'rolled_back', updated: 0 });
    return c.json({ deleted: own.length });
  });

  app.post('/archive/documents/import', async (c) => {
    const person = need(c, 'admin.settings');
    const dry_run = c.req.query('dry_run') === 'true';
    const source = c.req.query('source') ?? null;
    const sent = c.req.header('Content-Type')?.includes('json') ? await jsonRows(c) : await readSheet(c);
    // A file with errors makes this throw, before anything has been written.
    const read = readPapers(sent, products, [...customers, ...suppliers]);
    const batch: Row = { id: crypto.randomUUID(), source, created_at: now(), status: 'done', updated: 0 };
    // Holds the documents as they were before this import. Lines of the file that share a
    // reference are already joined by readPapers, so the map needs no update inside the loop.
    const known = new Map(tables.archiveDocuments.map((row) => [row.external_ref, row]));
    const changes = [];
    let inserted = 0;
    for (const doc of read.papers) {
      const old = known.get(doc.external_ref);
      if (!old) {
        inserted++;
        if (!dry_run) tables.archiveDocuments.unshift({ ...doc, source, batch_id: batch.id });
        continue;
      }
      // A known document is compared by total and status alone. From 100.00 posted to 90.00 posted
      // gives ["total"]; lines that differ but add up to the same total count as unchanged.
      const fields = ['total', 'status'].filter((name) => old[name] !== doc[name]);
      if (fields.length === 0) continue;
      // Must be taken before the Object.assign below, which overwrites the old values that a
      // rollback needs.
      const change = {
        old_total: old.total,
        new_total: doc.total,
        old_status: old.status,
        new_status: doc.status,
      };
      changes.push({ external_ref: doc.external_ref, doc_type: doc.doc_type, doc_no: doc.doc_no, ...change, fields });
      // A dry run goes this far so that its answer lists the same changes as a real run, but it
      // leaves the document alone.
      if (dry_run) continue;
      const by = { changed_at: now(), changed_by_name: person.name, changed_fields: fields };
      old.versions.push({ version_no: old.versions.length + 1, batch_id: batch.id, old_lines: [], ...by, ...change });
      Object.assign(old, { total: doc.total, status: doc.status });
    }
    batch.updated = changes.length;
    if (!dry_run) {
      batches.unshift(batch);
      // New documents were put at the front whatever their date, so the order has to be restored
      // for the totals that read dates from the ends.
      tables.archiveDocuments.sort((a, b) => b.doc_date.localeCompare(a.doc_date));
    }
    // The counts cover the whole file: of 10 documents with 6 inserted and 1 updated, 3 are
    // unchanged. Only the list of warnings is cut, at 100, while warning_count keeps the full
    // number.
    const byType = groups(read.papers, (row) => row.doc_type);
    return c.json({
      dry_run,
      documents: read.papers.length,
      lines: sum(read.papers, (row) => row.lines.length),
      inserted,
      updated: changes.length,
      unchanged: read.papers.length - inserted - changes.length,
      warning_count: read.warnings.length,
      warning_counts: Object.fromEntries(
        groups(read.warnings, (one) => one.code).map(([code, of]) => [code, of.length]),
      ),
      warnings: read.warnings.slice(0, 100),
      by_type: Object.fromEntries(
        byType.map(([type, rows]) => {
          const days = rows.map((row) => row.doc_date as string).sort();
          return [
            type,
            {
              documents: rows.length,
              draft: rows.filter((row) => row.status === 'draft').length,
              lines: sum(rows, (row) => row.lines.length),
              date_from: days[0],
              date_to: days.at(-1),
              total: dec(sum(rows, (row) => row.total)),
              paid: '0.00',
              debt: '0.00',
            },
          ];
        }),
      ),
      changes,
      batch_id: dry_run ? null : batch.id,
    });
  });
}

type Sent = Record<string, string>;

/** The lines of a JSON file: a list, each line with the fields of its document, as in a workbook. */
async function jsonRows(c: Ctx): Promise<Sent[]> {
  // A body that can't be parsed becomes null and so meets the same refusal as JSON that isn't a
  // list.
  const rows = await c.req.json().catch(() => null);
  if (!Array.isArray(rows)) throw new Refusal(400, 'Faylda sənədlərin siyahısı yoxdur.');
  return rows;
}

/** The documents of the file; one with wrong lines is refused whole. */
function readPapers(sent: Sent[], products: Row[], parties: Row[]) {
  // Errors are gathered instead of thrown one by one, so that a person can mend the file in one
  // go. Warnings don't stop the import.
  const errors: object[] = [];
  const warnings: { code: string; row: number; external_ref: string; field: string; message: string }[] = [];
  // Rows are numbered as in a sheet with a header: the first line has i = 0 and is row 2. Without
  // an external_ref, type and number stand in, as in "sale 15", and are stored as the reference,
  // so a second import finds the same document.
  const byRef = groups(
    sent.map((fields, i) => ({ fields, row: i + 2 })),
    ({ fields }) => fields.external_ref || `${fields.doc_type} ${fields.doc_no}`,
  );
  const papers = byRef.map(([external_ref, rows]) => {
    // What belongs to the document as a whole is read from its first line. The counterparty or
    // status on its later lines is ignored.
    const { doc_type, doc_no, doc_date, counterparty, status = 'posted' } = rows[0].fields;
    const party = parties.find((one) => one.name === counterparty);
    if (counterparty && !party) {
      const message = `«${counterparty}» bazada yoxdur`;
      warnings.push({ code: 'unlinked_party', row: rows[0].row, external_ref, field: 'counterparty', message });
    }
    const lines = rows.map(({ fields, row }, i) => {
      const wrong = (field: string, message: string) => errors.push({ row, line: i + 1, external_ref, field, message });
      if (!fields.doc_type) wrong('doc_type', 'Sənədin növü yoxdur');
      if (!/^\d{4}-\d\d-\d\d/.test(fields.doc_date ?? '')) wrong('doc_date', 'Tarix oxunmur');
      // Written as a negated test because missing or unreadable text becomes NaN, which would slip
      // through a check for <= 0.
      if (!(Number(fields.quantity) > 0)) wrong('quantity', 'Miqdar müsbət ədəd olmalıdır');
      // The first condition keeps a line without a barcode from matching a product that has none
      // either.
      const product = products.find((one) => one.barcode && one.barcode === fields.barcode);
      const name = product?.name_az ?? fields.name;
      if (!product) {
        const message = `«${name}» kataloqda yoxdur`;
        warnings.push({ code: 'unlinked_product', row, external_ref, field: 'barcode', message });
      }
      const { quantity, price, barcode = null } = fields;
      // 3 pieces at 2.50 give 7.50; a missing price counts as 0.
      const line_total = dec(Number(quantity) * Number(price ?? 0));
      return { id: crypto.randomUUID(), product_id: product?.id ?? null, name, barcode, quantity, price, line_total };
    });
    // The type decides which of the two id fields gets the party, and blank leaves the other null.
    // An unknown party is kept by name with a null id.
    return blank(doc_type, {
      doc_no,
      doc_date,
      status,
      external_ref,
      counterparty_name: counterparty || null,
      lines,
      [WITH_SUPPLIER.includes(doc_type) ? 'supplier_id' : 'customer_id']: party?.id ?? null,
      total: dec(sum(lines, (line) => line.line_total)),
    });
  });
  if (errors.length > 0) {
    const message = 'Fayl səhvlərə görə qəbul olunmadı.';
    throw new Refusal(422, { message, errors: errors.slice(0, 100), error_count: errors.length });
  }
  return { papers, warnings };
}
