/*
 * Takes fixed assets off the books by sale or otherwise, with approval for the larger ones.
 * preview works out the figures without posting, dispose turns them into a disposal row, and book
 * posts the entries and ends the card. A row is posted at once or waits as pending until the
 * decision route books or rejects it. Money is separate: the routes call settle after dispose or
 * book, and it acts on posted sales alone.
 */
import { ACCOUNTS, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { body, choose, day, dec, find, may, nextNo, type Row, refuse, round2, sum, uuid } from '../kit';
import { actsOf } from './acts';
import { cardIn, runs, sees, shown } from './show';

type Sent = Record<string, any>;

/** How an asset leaves: sold, written off, stolen or given away. */
export function disposalsOf(company: Company) {
  const { tables, books } = company;
  const { assets } = books;
  const acts = actsOf(company);

  function preview(card: Row, kind: string, date: string, amount: number) {
    acts.mustWork(card);
    if (card.status === 'draft') refuse(409, 'fa_draft', 'Qaralamadır.');
    if (date < card.acquisition_date) refuse(422, 'fa_disposal_before_acquisition', 'Alışdan əvvəldir.');
    const settings = tables.assetSettings[0];
    // The setting decides whether the month of leaving is still written down: for 2024-05-18 the
    // last month is 2024-05 when it is on and 2024-04 when it is off.
    const last_month = shift(monthOf(date), settings.disposal_month_depreciated ? 0 : -1);
    // Depreciation booked for a later month would stand for a time when the asset was already
    // gone, so such a date is refused.
    if ((card.moves as Row[]).some((one) => one.kind === 'dep' && one.month > monthOf(date)))
      refuse(409, 'fa_disposal_before_booked', 'Sonrakı ay keçirilib.');
    // Depreciation still due up to the last month is added to what is already worn, so the book
    // value is that of the day of leaving. Cards with a status other than in_use get no catch-up.
    const catch_up = card.status === 'in_use' ? assets.due(card, last_month) : [];
    const catch_up_total = round2(sum(catch_up, (one) => one.amount));
    const accumulated = round2(assets.worn(card) + catch_up_total);
    const cost = assets.cost(card);
    const nbv = round2(cost - accumulated);
    const sold = kind === 'sale' ? amount : 0;
    // The price includes VAT of 18 percent, hence 18/118: a sale at 5900 holds 900 of VAT and nets
    // 5000. With a book value of 4200 the gain is 800. For other kinds sold is 0, so the whole
    // book value is a loss.
    const vat = round2((sold * 18) / 118);
    const limit = settings.disposal_approval_amount;
    return {
      ...{ cost, accumulated, last_month, catch_up, catch_up_total, nbv, amount_incl_vat: sold, vat },
      net: round2(sold - vat),
      vat_payer: true,
      gain_loss: round2(sold - vat - nbv),
      needs_approval: limit != null && (sold > Number(limit) || nbv > Number(limit)),
      approval_amount: limit,
    };
  }

  /** Takes the asset off the books. */
  function book(one: Row, by?: string | null) {
    const card = find(assets.cards(), one.asset_id);
    const { date, kind } = one;
    const found = preview(card, kind, date, Number(one.amount_incl_vat));
    assets.mustBeOpen(date);
    const caught =
      found.catch_up_total > 0
        ? assets.post({
            date,
            by,
            memo: `${card.asset_no}: amortizasiya`,
            lines: [
              [card.expense_account_id ?? assets.categoryOf(card)?.expense_account_id, found.catch_up_total],
              [ACCOUNTS.worn, -found.catch_up_total],
            ],
          })
        : null;
    // The moves put the catch-up on the card month by month, while the ledger gets one entry for
    // the total; each story line points to that entry.
    for (const { period, amount } of found.catch_up) {
      assets.move(card, { date, kind: 'dep', worn: amount, month: period, run: monthOf(date) });
      const after = { period: `${period}-01`, amount: dec(amount) };
      assets.tell(card, 'depreciation', date, { by, entry: caught, after });
    }
    // The signed lines add up to zero, and gain and loss are not both filled. Price 4720, worn
    // 7000, cost 10000: VAT 720, book value 3000, gain 1000, so 4720 + 7000 - 10000 - 720 - 1000 =
    // 0. The cost account depends on card.status, so this must run before the status is
    // overwritten below.
    const entry = assets.post({
      date,
      by,
      memo: `${card.asset_no} ${kind === 'sale' ? 'satılıb' : 'silinib'}`,
      lines: [
        ['1030', found.amount_incl_vat],
        [ACCOUNTS.worn, found.accumulated],
        [ACCOUNTS.loss, Math.max(0, -found.gain_loss)],
        [card.status === 'not_in_use' ? ACCOUNTS.waiting : ACCOUNTS.cost, -found.cost],
        ['2060', -found.vat],
        [ACCOUNTS.gain, -Math.max(0, found.gain_loss)],
      ],
    });
    assets.move(card, { date, kind: 'disp', cost: found.cost, worn: found.accumulated });
    const status = kind === 'sale' ? 'sold' : 'written_off';
    Object.assign(card, { status, end: found.last_month });
    // Replaces the figures noted at the request with those really posted. The story line after it
    // reads gain_loss from the row and so needs this done first.
    Object.assign(one, {
      ...{ status: 'posted', cost: dec(found.cost), accumulated: dec(found.accumulated), nbv: dec(found.nbv) },
      gain_loss: dec(found.gain_loss),
      depreciation_entry_id: caught?.id ?? null,
      journal_entry_id: entry.id,
    });
    const after = { doc_no: one.doc_no, amount: one.amount_incl_vat, gain_loss: one.gain_loss };
    assets.tell(card, status, date, { by, note: one.note, entry, after });
  }

  /** Asks for a disposal; `posts` when nobody has to approve it. */
  function dispose(card: Row, sent: Sent, by: string | null, posts: boolean): Row {
    const { kind, disposal_date: date, customer_id, settlement, note } = sent;
    // One pending request per asset; after a rejection the asset can be asked for again.
    if (assets.disposals().some((one) => one.asset_id === card.id && one.status === 'pending'))
      refuse(409, 'fa_disposal_pending', 'Artıq təsdiq gözləyir.');
    if (kind === 'sale' && settlement === 'receivable' && !customer_id)
      refuse(422, 'fa_customer_required', 'Müştərini seçin.');
    const found = preview(card, kind, date, Number(sent.amount_incl_vat));
    const one: Row = {
      id: uuid(`asset disposal ${assets.disposals().length}`),
      asset_id: card.id,
      doc_no: nextNo(assets.disposals(), 'SL'),
      ...{ kind, date, customer_id, settlement, note, status: 'pending' },
      amount_incl_vat: dec(found.amount_incl_vat),
      vat: dec(found.vat),
      cost: dec(found.cost),
      accumulated: dec(found.accumulated),
      nbv: dec(found.nbv),
      gain_loss: dec(found.gain_loss),
      depreciation_entry_id: null,
      journal_entry_id: null,
    };
    // The row joins the list after booking, so a refusal thrown by book, such as a closed period,
    // leaves no disposal behind. Both limits in preview are strict: a price equal to the limit
    // needs no approval.
    if (posts || !found.needs_approval) book(one, by);
    else {
      const after = { doc_no: one.doc_no, amount: one.amount_incl_vat, gain_loss: one.gain_loss };
      assets.tell(card, 'disposal_pending', date, { by, note, after });
    }
    assets.disposals().push(one);
    return one;
  }
  return { preview, book, dispose };
}

export function assetDisposals(company: Company) {
  const { app, tables, books } = company;
  const { assets, customers, money } = books;
  const { preview, book, dispose } = disposalsOf(company);
  const show = shown(company);
  const answer = (one: Row, me: ReturnType<typeof sees>) => ({
    ...show.disposal(one),
    can_decide: one.status === 'pending' && may(me, '*'),
  });

  /** What the buyer owes, or the money that has come. */
  function settle(one: Row) {
    // Lets callers pass in whatever dispose returned: a pending request or a write-off moves no
    // money.
    if (one.status !== 'posted' || one.kind !== 'sale') return;
    const amount = Number(one.amount_incl_vat);
    const { doc_no, date } = one;
    if (one.settlement === 'receivable')
      customers.owe(find(tables.customers, one.customer_id), {
        id: one.id,
        date,
        due_date: day(30),
        amount: dec(amount),
      });
    else
      money.move({
        to: one.settlement === 'bank' ? money.bank() : money.general('cash'),
        ...{ amount, doc_no, kind: 'sale', title: 'Əsas vəsaitin satışı' },
      });
  }

  app.get('/fixed-assets/customers', (c) => {
    runs(c);
    const found = choose(c, tables.customers, { search: ['name', 'phone'] }).slice(0, 20);
    return c.json(found.map(({ id, name, phone }) => ({ id, name, phone })));
  });
  app.get('/fixed-assets/assets/:id/disposal/preview', (c) => {
    runs(c);
    const { kind = '', date = '', amount } = c.req.query();
    const found = preview(cardIn(company, c), kind, date, Number(amount));
    // Numbers go out through dec, other values as they are. catch_up is then replaced by the first
    // days of its months, which works because the later key wins.
    const amounts = Object.entries(found).map(([name, value]) => [
      name,
      typeof value === 'number' ? dec(value) : value,
    ]);
    return c.json({ ...Object.fromEntries(amounts), catch_up: found.catch_up.map((one) => `${one.period}-01`) });
  });
  app.post('/fixed-assets/assets/:id/disposal', async (c) => {
    const me = runs(c);
    const one = dispose(cardIn(company, c), await body(c), me.name, may(me, '*'));
    settle(one);
    return c.json(answer(one, me), 201);
  });
  app.get('/fixed-assets/disposals/:id', (c) => {
    const me = sees(c);
    return c.json(answer(find(assets.disposals(), c.req.param('id')), me));
  });
  app.post('/fixed-assets/disposals/:id/decision', async (c) => {
    const me = sees(c);
    const one = find(assets.disposals(), c.req.param('id'));
    if (!may(me, '*')) refuse(403, 'fa_owner_only', 'Yalnız sahibkar təsdiqləyir.');
    // Stops a second decision from booking the same disposal twice.
    if (one.status !== 'pending') refuse(409, 'fa_disposal_not_pending', 'Təsdiq gözləmir.');
    const { approve, note } = await body(c);
    if (approve) {
      // book sets the status to posted, without which settle would do nothing.
      book(one, me.name);
      settle(one);
    } else {
      one.status = 'rejected';
      const card = find(assets.cards(), one.asset_id);
      assets.tell(card, 'disposal_rejected', day(), { by: me.name, note });
    }
    return c.json(answer(one, me));
  });
}
