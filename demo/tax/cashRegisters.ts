/*
 * Sets what the books say each cash register sold in a month beside the total of its own receipts.
 * Sales that have an invoice are left out, and the rest are matched to a register through its
 * location. Receipt totals arrive by hand for one register or from an uploaded sheet for many, and
 * both ways store them through tell, from where rowsOf reads them for the report.
 */
import type { Company } from '../company';
import { body, dec, done, find, need, type Row, refuse, resource, round2, sum, uuid } from '../kit';
import { readSheet, workbook } from '../sheet';
import { monthAt, mustBePeriod } from './periods';
import { EDIT, report, sees, VIEW } from './report';
import { isSale, papersOf } from './trade';
import { isInvoiced } from './vat';

/**
 * Used both for reading an uploaded sheet and for writing one in receiptsFile, so the headers of
 * the two agree.
 */
const COLUMNS = ['Seriya', 'Məbləğ'];

/** What each cash register has sold, by the books and by its own receipts. */
export function cashRegisters(company: Company) {
  const { app, tables } = company;
  const { locations } = tables;
  const register = (n: number, name: string, place: number | null, nka_serial: string | null, active = true): Row => ({
    id: uuid(`cash register ${n}`),
    name,
    nka_serial,
    location_id: place === null ? null : locations[place].id,
    active,
  });
  tables.nkaRegisters = [
    register(1, 'Nərimanov, 1-ci kassa', 1, 'KA-00418823'),
    register(2, 'Yasamal, 1-ci kassa', 2, 'KA-00418901'),
    register(3, 'Xırdalan, topdan satış', 3, 'KA-00420077'),
    register(4, 'Ehtiyat kassa', null, null),
  ];
  /** Totals that somebody has told; before that the first register's are the same as in the books. */
  tables.nkaReceipts = [{ id: `${uuid('cash register 2')} ${monthAt(-1)}`, amount: null, off: -12.4 }];

  function rowsOf(month: string) {
    const papers = papersOf(company).filter(
      (paper) => isSale(paper) && !isInvoiced(paper) && paper.date.startsWith(month),
    );
    // Also those that are off: they are switched on again from here.
    return tables.nkaRegisters.map(({ id, name, nka_serial, location_id }) => {
      // The check on location_id keeps a register without a place from being matched with papers
      // that have none either.
      const own = papers.filter((paper) => location_id && paper.location_id === location_id);
      const tarquen = round2(sum(own, (paper) => paper.gross));
      const told = tables.nkaReceipts.find((one) => one.id === `${id} ${month}`);
      // A past month with sales but no told amount is taken to equal the books, shifted by off:
      // sales of 1000.00 with an off of -12.4 give 987.60 and a difference of 12.40. The current
      // month, or one without sales, stays null until a total is told.
      const same = own.length > 0 && month < monthAt(0) ? tarquen + (told?.off ?? 0) : null;
      // A told "0.00" counts as an answer, since ?? gives way only to null and undefined.
      const nka = told?.amount ?? same;
      const difference = nka === null ? null : dec(tarquen - Number(nka));
      return {
        register_id: id,
        name,
        nka_serial,
        tarquen: dec(tarquen),
        nka: nka === null ? null : dec(nka),
        difference,
      };
    });
  }
  // Keeps one total per register and month: telling again replaces the earlier amount and does not
  // add to it, and an off goes with the old entry. The array itself is replaced, so it has to be
  // read through tables each time and not held in a variable.
  const tell = (register: string, month: string, amount: unknown) => {
    const id = `${register} ${month}`;
    tables.nkaReceipts = [...tables.nkaReceipts.filter((one) => one.id !== id), { id, amount: dec(Number(amount)) }];
  };

  app.get('/tax/nka', (c) => {
    sees(c);
    const month = mustBePeriod(c.req.query('period'), 'month');
    const rows = rowsOf(month);
    return report(c, { rows }, `Kassa aparatları ${month}`, () => [
      ['Kassa', 'Uçot', 'Çeklər', 'Fərq'],
      ...rows.map((row) => [row.name, row.tarquen, row.nka, row.difference]),
    ]);
  });
  app.put('/tax/nka/receipts', async (c) => {
    need(c, EDIT);
    const { register_id, period, amount } = await body(c);
    if (!(Number(amount) >= 0)) refuse(422, 'bad_amount', 'Rəqəm düzgün deyil.');
    tell(find(tables.nkaRegisters, register_id).id, mustBePeriod(period, 'month'), amount);
    return done(c);
  });
  app.post('/tax/nka/upload', async (c) => {
    need(c, EDIT);
    const month = mustBePeriod(c.req.query('period'), 'month');
    const lines = await readSheet(c);
    if (!lines.some((line) => line[COLUMNS[0]])) refuse(422, 'bad_file', 'Faylda kassa aparatlarının çekləri yoxdur.');
    // Each serial is taken once, because tell replaces: two lines of 100 and 50 for one register
    // have to be summed to 150 before they are stored.
    const serials = [...new Set(lines.map((line) => line[COLUMNS[0]]))];
    // The filter does two jobs: it stores the total of a register that is known and keeps the
    // serials that are not. Unknown ones do not stop the rest from being stored.
    const unknown_registers = serials.filter((serial) => {
      const known = tables.nkaRegisters.find((one) => one.nka_serial === serial);
      const own = lines.filter((line) => line[COLUMNS[0]] === serial);
      if (known)
        tell(
          known.id,
          month,
          sum(own, (line) => line[COLUMNS[1]]),
        );
      return !known;
    });
    return c.json({ rows: lines.length, unknown_registers });
  });
  resource(app, '/tax/nka/registers', tables.nkaRegisters, {
    read: [VIEW],
    write: [EDIT],
    bare: true,
    required: ['name'],
    // The row being edited is left out of the comparison, so it can be saved with its own serial.
    // An empty serial is not compared, so several registers may go without one.
    check: (fields, old) => {
      const serial = fields.nka_serial;
      if (serial && tables.nkaRegisters.some((one) => one !== old && one.nka_serial === serial))
        refuse(409, 'duplicate_serial', 'Bu seriya başqa kassa aparatındadır.');
      return fields;
    },
  });
}

/** A file of receipts: the register's serial and the amount of each. */
export const receiptsFile = (rows: readonly (readonly [serial: string, amount: string])[]) =>
  workbook([COLUMNS, ...rows]);
