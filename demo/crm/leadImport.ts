/*
 * Takes leads from an uploaded sheet, with a preview before the import itself. Both routes run
 * read, which turns names into ids and gathers errors and warnings for each row without storing
 * anything, so the import needs the file again and not the result of the preview. Rows with errors
 * are left out, and rows with warnings only when the user asks to skip duplicates.
 */
import type { Company } from '../company';
import { type Ctx, fold, need, type Row } from '../kit';
import { readSheet, sheet } from '../sheet';
import { crmBook } from './book';

/**
 * Serves both as the heading of the template and as the keys of a row that was read. read takes
 * the cells apart in this order, so a column moved here has to move there too.
 */
const COLUMNS = ['Ad', 'Şirkət', 'Telefon', 'E-poçt', 'Mənbə', 'Status', 'Məsul', 'Qeyd'];
/** A sheet in which everything happens: a good row, one twice, a known phone, no name, an unknown source. */
export const EXAMPLE_SHEET = [
  COLUMNS.join(';'),
  'Samir Əliyev;Günəş Market;+994 55 611 20 30;;Instagram;Yeni;;',
  'Samir Əliyev;Günəş Market;0556112030;;Instagram;Yeni;;',
  'Kənan Abbasov;Mərcan Kafesi;+994 50 700 10 10;;Sayt;;;Axşam zəng edin',
  ';Adsız mağaza;+994 50 333 44 55;;;;;',
  'Nərgiz Quliyeva;Zirvə;+994 50 333 44 66;;Radio;;;',
].join('\r\n');

export function leadImport(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const byName = (rows: { id: string; name?: string | null }[], name: string) =>
    rows.find((row) => fold(row.name) === fold(name));
  // The last nine digits drop the country code or the leading zero: +994 55 611 20 30 and
  // 0556112030 both give 556112030.
  const digits = (phone: string) => phone.replace(/\D/g, '').slice(-9);

  async function read(c: Ctx) {
    const me = need(c, 'crm.leads.all');
    const sent = await readSheet(c);
    return sent.map((row, i) => {
      const [name, companyName, phone, email, source, status, owner, note] = COLUMNS.map((column) => row[column] ?? '');
      // An unknown source becomes an error below, while an unknown status falls back to the first
      // one and an unknown owner to the user who imports.
      const found = {
        source: byName(tables.leadSources, source),
        status: byName(tables.leadStatuses, status) ?? tables.leadStatuses[0],
        owner: (owner && byName(company.people, owner)) || me,
      };
      // Finds the first row with this phone, which may be the row itself, so only a place before i
      // counts as a repeat. In the example sheet the second row finds place 0 and names sheet row
      // 2, since the heading is row 1. A row with no phone finds nothing.
      const earlier = sent.findIndex((one) => phone && digits(one.Telefon ?? '') === digits(phone));
      const duplicates = book.duplicatesOf({ phone, email });
      const isKnown = duplicates.leads.length + duplicates.customers.length > 0;
      return {
        row: i + 2,
        data: { name, company: companyName, phone, email, note },
        errors: [...(name ? [] : ['name_required']), ...(source && !found.source ? ['unknown_source'] : [])],
        warnings: [...(earlier >= 0 && earlier < i ? ['duplicate_in_file'] : []), ...(isKnown ? ['duplicate'] : [])],
        duplicate_row: earlier >= 0 && earlier < i ? earlier + 2 : null,
        duplicates,
        ...{ source_name: found.source?.name ?? null, status_name: found.status.name, owner_name: found.owner.name },
        fields: { source_id: found.source?.id ?? null, status_id: found.status.id, owner_id: found.owner.id },
      };
    });
  }
  app.get('/crm/leads/import/template.xlsx', (c) => (need(c), sheet(c, [COLUMNS])));
  app.post('/crm/leads/import/preview', async (c) => {
    const rows = await read(c);
    return c.json({
      total: rows.length,
      errors: rows.filter((row) => row.errors.length > 0).length,
      duplicates: rows.filter((row) => row.warnings.length > 0).length,
      rows: rows.map(({ fields: _, ...row }) => row),
    });
  });
  app.post('/crm/leads/import', async (c) => {
    const { skip_duplicates, file } = await c.req.parseBody();
    const rows = await read(c);
    const good = rows.filter((row) => row.errors.length === 0);
    // The choice comes as text from a form, so only the word 'true' skips. Of rows that repeat a
    // phone within the file, the first carries no warning for that and can stay.
    const taken = good.filter((row) => skip_duplicates !== 'true' || row.warnings.length === 0);
    for (const { data, fields } of taken)
      book.newLead(
        { ...data, ...fields, company: data.company || null } as Partial<Row>,
        need(c).name,
        'import',
        (file as File).name,
      );
    // The three numbers add up to all rows: of 10 rows, 2 with errors and 3 others skipped, 5 are
    // created.
    return c.json({ created: taken.length, skipped: good.length - taken.length, errors: rows.length - good.length });
  });
}
