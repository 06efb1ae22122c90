/*
 * Runs counts of fixed assets: a count opens with a list of the assets expected, labels are
 * scanned against it, and closing settles what was not seen. countsOf holds the rules and works on
 * plain rows of tables.assetCounts, so the rules can be used without a request; assetCounts puts
 * HTTP routes on top of the same functions. A count goes from open to closed, and scanning or
 * changing its lines is refused after that. Lines hold the asset's id, while names and places are
 * looked up from the cards when a count is read.
 */
import type { Company } from '../company';
import { body, type Ctx, find, nextNo, now, type Row, refuse, uuid } from '../kit';
import { asFiles } from './reports';
import { manages, sees, shown } from './show';

/** Counting by label: one line for each asset that should be there, and one for whatever else was scanned. */
export function countsOf(company: Company) {
  const { tables, books } = company;
  const { assets } = books;
  const show = shown(company);

  // The list is fixed at this moment from the cards that are not gone; without a location it takes
  // in the whole company. An asset that reaches the place later is not on it, so scanning that one
  // gives other_location.
  function open(sent: Record<string, any>): Row {
    const { count_date: date, location_id = null, responsible_employee_id = null, note = null } = sent;
    const here = assets
      .cards()
      .filter((card) => !assets.isGone(card) && (!location_id || card.location_id === location_id));
    const id = uuid(`asset count ${tables.assetCounts.length}`);
    const count: Row = {
      id,
      doc_no: nextNo(tables.assetCounts, 'SY'),
      ...{ status: 'open', date, location_id, responsible_employee_id, note },
      lines: here.map((card, i): Row => ({ id: `${id}.${i}`, result: 'pending', expected: true, asset_id: card.id })),
    };
    tables.assetCounts.unshift(count);
    return count;
  }
  /** What a label says: its link, its token, or the number of the card. */
  const cardFor = (code: string) => {
    // A link ending in /qr/ab-12?x=1 yields ab-12; other text is trimmed and tried whole. A token
    // must match exactly, a card number in upper or lower case.
    const text = /\/qr\/([\w-]+)/.exec(code)?.[1] ?? code.trim();
    return assets.cards().find((card) => card.token === text || card.asset_no.toLowerCase() === text.toLowerCase());
  };
  function scan(count: Row, code: string, by: string | null, scanned_at = now()) {
    if (count.status !== 'open') refuse(409, 'fa_count_closed', 'Sayım bağlanıb.');
    if (!code?.trim()) refuse(422, 'fa_code_required', 'Kodu yazın.');
    const card = cardFor(code);
    // With a card, the match is by asset id, so its link and its number lead to the same line.
    // Without one, the raw text is compared, so scanning a strange code twice updates one unknown
    // line.
    const known = (count.lines as Row[]).find((one) => (card ? one.asset_id === card.id : one.scanned_code === code));
    const line: Row = known ?? { id: `${count.id}.${count.lines.length}`, expected: false, asset_id: card?.id ?? null };
    if (!known) count.lines.push(line);
    const result = !card ? 'unknown' : line.expected ? 'found' : 'other_location';
    Object.assign(line, { result, scanned_code: code, scanned_at, scanned_by: by });
    return { result, asset_no: card?.asset_no ?? null, name: card?.name ?? null };
  }
  const of = (count: Row, result: string) => (count.lines as Row[]).filter((one) => one.result === result).length;
  // Assets from elsewhere count as found too, so found can exceed expected: 10 expected and seen,
  // plus 1 from another place, give 11.
  const stats = (count: Row) => ({
    expected: (count.lines as Row[]).filter((one) => one.expected).length,
    found: of(count, 'found') + of(count, 'other_location'),
    pending: of(count, 'pending'),
    missing: of(count, 'missing'),
    other_location: of(count, 'other_location'),
    unknown: of(count, 'unknown'),
  });
  // Reads the card as it is now, not as it was at opening, so registered_location shows the new
  // place once an asset has been moved. An unknown code has no card and gets nulls.
  const lineOf = (line: Row) => {
    const card = assets.cards().find((one) => one.id === line.asset_id);
    return {
      ...line,
      asset_no: card?.asset_no ?? null,
      name: card?.name ?? null,
      registered_location: card ? show.nameIn(tables.locations, card.location_id) : null,
      responsible: card ? show.nameIn(tables.employees, card.responsible_employee_id) : null,
    };
  };
  const headOf = ({ id, doc_no, status, date, location_id }: Row) => ({
    ...{ id, doc_no, status, date, location_id },
    location: show.nameIn(tables.locations, location_id),
  });
  const told = (count: Row) => ({
    ...headOf(count),
    responsible: show.nameIn(tables.employees, count.responsible_employee_id),
    note: count.note,
    stats: stats(count),
    lines: (count.lines as Row[]).map(lineOf),
  });
  // What is still pending becomes missing; until this step an unseen asset is merely not scanned
  // yet.
  function close(count: Row) {
    if (count.status !== 'open') refuse(409, 'fa_count_closed', 'Sayım bağlanıb.');
    for (const line of count.lines) if (line.result === 'pending') line.result = 'missing';
    count.status = 'closed';
  }
  return { open, scan, stats, headOf, told, close };
}

export function assetCounts(company: Company) {
  const { app, tables, books } = company;
  const { assets } = books;
  const { open, scan, stats, headOf, told, close } = countsOf(company);
  const known = () => (assets.cards(), tables.assetCounts); // the story has counted, too
  const countIn = (c: Ctx) => find(known(), c.req.param('id'));

  app.get('/fixed-assets/counts', (c) =>
    c.json((sees(c), known().map((count) => ({ ...headOf(count), ...stats(count) })))),
  );
  app.post('/fixed-assets/counts', async (c) => {
    manages(c);
    known();
    return c.json(told(open(await body(c))), 201);
  });
  asFiles(app, '/fixed-assets/counts/:id/export', (c) =>
    told(countIn(c)).lines.map((line) => [
      line.asset_no ?? (line as Row).scanned_code,
      line.name,
      (line as Row).result,
    ]),
  );
  app.get('/fixed-assets/counts/:id', (c) => c.json((sees(c), told(countIn(c)))));
  app.post('/fixed-assets/counts/:id/scan', async (c) => {
    const me = manages(c);
    const { code, scanned_at } = await body(c);
    return c.json(scan(countIn(c), code, me.name, scanned_at));
  });
  const lineIn = (c: Ctx): [Row, Row] => {
    const count = countIn(c);
    if (count.status !== 'open') refuse(409, 'fa_count_closed', 'Sayım bağlanıb.');
    return [count, find(count.lines as Row[], c.req.param('line'))];
  };
  // Ticks an expected line by hand, or unticks it back to pending and clears who scanned it and
  // when. A line added by a scan keeps its result and takes just the note; an empty note is stored
  // as null.
  app.put('/fixed-assets/counts/:id/lines/:line', async (c) => {
    const me = manages(c);
    const [, line] = lineIn(c);
    const { found, note } = await body(c);
    if (line.expected) {
      const seen = found ? { scanned_at: now(), scanned_by: me.name } : { scanned_at: null, scanned_by: null };
      Object.assign(line, { result: found ? 'found' : 'pending', ...seen });
    }
    if (note !== undefined) line.note = note || null;
    return c.json(line);
  });
  app.post('/fixed-assets/counts/:id/lines/:line/move', (c) => {
    const me = manages(c);
    const [count, line] = lineIn(c);
    if (line.result !== 'other_location' || !count.location_id)
      refuse(409, 'fa_count_not_elsewhere', 'Başqa məkanda tapılmayıb.');
    if (line.action) refuse(409, 'fa_count_done', 'Artıq köçürülüb.');
    const card = find(assets.cards(), line.asset_id);
    const after = { location_id: count.location_id };
    // The story entry must be written before the card changes, because it reads the old location
    // from the card.
    assets.tell(card, 'transfer', count.date, { by: me.name, before: { location_id: card.location_id }, after });
    Object.assign(card, after);
    line.action = 'moved';
    return c.json(line);
  });
  app.post('/fixed-assets/counts/:id/close', (c) => {
    manages(c);
    const count = countIn(c);
    close(count);
    return c.json(told(count));
  });
}
