/*
 * Works out a month's depreciation, shows it and posts it. `sharesOf` splits each card's part into
 * posted and still due, `whyNot` decides whether the month may be posted, and `post` writes the
 * entry, the moves and the posting record. The routes rest on these three: `runOf` builds the
 * view, and the post route checks `whyNot` itself before calling `post`, which doesn't. A month
 * can be posted more than once, each time for what has become due since.
 */
import { ACCOUNTS, lastDay, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { type Ctx, day, dec, groups, may, now, type Row, refuse, round2, sum, timeOf, uuid } from '../kit';
import { sheet } from '../sheet';
import { runs as mayRun, sees, shown } from './show';

const FAR = 24; // months ahead that can be looked at

/** The depreciation of a month: what it comes to, and its postings. */
export function runsOf(company: Company) {
  const { books } = company;
  const { assets } = books;
  const { expenseOf } = shown(company);

  /** What of an asset falls into a month: posted already, and still to be posted. */
  const sharesOf = (month: string) =>
    assets.cards().flatMap((card) => {
      // Matches the run that booked the amount, not the month it was for, so an older month caught
      // up in this run counts here.
      const posted = (card.moves as Row[]).filter((one) => one.kind === 'dep' && one.run === month);
      const due = ['in_use', 'paused'].includes(card.status) ? assets.due(card, month) : [];
      if (posted.length + due.length === 0) return [];
      return [{ card, posted: round2(sum(posted, (one) => one.worn)), due }];
    });
  // Gives null when the month may be posted, otherwise the first reason that applies. Months are
  // "YYYY-MM" texts, so sorting and comparing them as text follows time.
  const whyNot = (month: string) => {
    const last = assets
      .runs()
      .map((one) => one.month)
      .sort()
      .at(-1);
    const next = assets.nextRun();
    // Cards without a start date add nothing here; if no card has one, there is nothing to
    // depreciate.
    const first = assets
      .cards()
      .flatMap((card) => card.depreciation_start ?? [])
      .sort()[0];
    const lock = assets.lockOf(month);
    if (!first) return { code: 'fa_nothing_to_depreciate' };
    if (month < monthOf(first)) return { code: 'fa_before_first_month', expected: first };
    if (month > next) return { code: 'fa_months_in_order', expected: `${next}-01` };
    // Only months before the last posted one are barred. The last month itself stays open, which
    // is what lets an adjustment be posted to it.
    if (last && month < last) return { code: 'fa_later_month_posted' };
    if (lock === 'hard') return { code: 'period_hard_closed' };
    return lock === 'soft' ? { code: 'period_soft_closed' } : null;
  };

  /** Posts what is due, as the month's own posting or as an adjustment. */
  function post(month: string, by?: string | null): Row | null {
    const shares = sharesOf(month).filter((one) => one.due.length > 0);
    if (shares.length === 0) return null;
    // The earlier of the month's end and today. March posted on 5 April is dated 31 March; posted
    // on 20 March it is dated that day, so no entry lies in the future.
    const date = [lastDay(month), day()].sort()[0];
    const rows = shares.map((one) => ({ ...one, amount: round2(sum(one.due, (due) => due.amount)) }));
    const total = round2(sum(rows, (one) => one.amount));
    // Cards with the same expense account share one entry line.
    const byAccount = groups(rows as unknown as Row[], (one) => expenseOf(one.card));
    // The expense lines together equal `total`, and the line on the worn account takes it back
    // out, so the entry comes to zero.
    const entry = assets.post({
      date,
      by,
      memo: `Amortizasiya ${month.slice(5)}.${month.slice(0, 4)}`,
      lines: [
        ...byAccount.map(([id, some]): [string, number] => [id, sum(some, (one) => one.amount)]),
        [ACCOUNTS.worn, -total],
      ],
    });
    for (const { card, due } of rows)
      for (const { period, amount } of due) {
        // `month` is the month the amount is for, `run` the one it was posted in; they differ when
        // earlier months are caught up. `sharesOf` finds the move again by `run`.
        assets.move(card, { date, kind: 'dep', worn: amount, month: period, run: month });
        assets.tell(card, 'depreciation', date, { by, entry, after: { period: `${period}-01`, amount: dec(amount) } });
      }
    // Counted before the new record is pushed: the first posting of a month gets 1, an adjustment
    // 2. The number goes into the id, which keeps the two apart.
    const seq = 1 + assets.runs().filter((one) => one.month === month).length;
    const posting = {
      id: uuid(`run ${month} ${seq}`),
      ...{ month, seq, total: dec(total), created_at: date === day() ? now() : timeOf(date) },
      ...{ journal_entry_id: entry.id, doc_no: entry.doc_no },
    };
    assets.runs().push(posting);
    return posting;
  }
  return { sharesOf, whyNot, post };
}

export function assetRuns(company: Company) {
  const { app, books, tables } = company;
  const { assets } = books;
  const { sharesOf, whyNot, post } = runsOf(company);
  const show = shown(company);

  // Asked only for cards with no share in the month, and the order of the checks decides the
  // answer. A card gone before the month gives null and isn't listed at all; one that passes every
  // other check must be fully depreciated.
  const reasonOf = (card: Row, month: string): string | null => {
    if (assets.isGone(card)) return card.end >= month ? 'disposed' : null;
    if (['draft', 'not_in_use'].includes(card.status)) return 'not_in_use';
    if (!card.depreciation_start) return 'no_schedule';
    if (monthOf(card.depreciation_start) > month) return 'starts_later';
    return card.status === 'paused' ? 'paused' : 'fully_depreciated';
  };
  function runOf(month: string, c: Ctx) {
    const me = sees(c);
    const shares = sharesOf(month);
    const postings = assets.runs().filter((one) => one.month === month);
    const posted = postings.length > 0;
    const blocked = whyNot(month);
    const rows = shares.map(({ card, posted: booked, due }) => {
      const open = round2(sum(due, (one) => one.amount));
      const account = tables.accounts.find((one) => one.id === show.expenseOf(card));
      // Adding back what this run and later ones wrote off leads from today's worth to that before
      // the month. With 700 now and 100 each in March and April, March opens at 900 and closes at
      // 800.
      const later = (card.moves as Row[]).filter((one) => one.kind === 'dep' && one.run >= month);
      const before = round2(assets.worth(card) + sum(later, (one) => one.worn));
      // Before the first posting the whole amount is simply open, so a difference is shown only
      // once the month has been posted.
      return {
        asset_id: card.id,
        ...{ asset_no: card.asset_no, name: card.name, amount: dec(booked + open) },
        expense_account_code: account?.code ?? null,
        expense_account: account ? `${account.code} ${account.name}` : null,
        cost_center: show.nameIn(tables.costCenters, card.cost_center_id),
        nbv_before: dec(before),
        nbv_after: dec(before - booked - open),
        difference: dec(posted ? open : 0),
      };
    });
    const taken = new Set(shares.map(({ card }) => card.id));
    const difference = sum(rows, (one) => one.difference);
    const lock = assets.lockOf(month);
    // Posting is offered only to those allowed and when nothing blocks it: the first time if there
    // are any rows, later only if a difference is left.
    return {
      asset_count: rows.length,
      total: dec(sum(rows, (one) => one.amount)),
      status: posted ? 'posted' : 'preview',
      difference: dec(difference),
      can_post: may(me, 'fixed_assets.run') && !blocked && (posted ? difference !== 0 : rows.length > 0),
      blocked: blocked?.code ?? null,
      expected_period: blocked?.expected ?? null,
      lock: ['soft', 'hard'].includes(lock) ? lock : 'open',
      rows,
      excluded: assets.cards().flatMap((card) => {
        const reason = taken.has(card.id) ? null : reasonOf(card, month);
        return reason ? [{ asset_id: card.id, asset_no: card.asset_no, name: card.name, reason }] : [];
      }),
      runs: postings,
    };
  }
  const monthIn = (c: Ctx) => {
    // A one-digit month is padded, so "3" becomes "03" and fits both the pattern and the text
    // comparison with the furthest month allowed.
    const month = `${c.req.param('year')}-${c.req.param('month')?.padStart(2, '0')}`;
    const isOne = /^\d{4}-(0[1-9]|1[0-2])$/.test(month) && month <= shift(monthOf(day()), FAR);
    return isOne ? month : refuse(422, 'bad_period', 'Dövr düzgün deyil.');
  };

  app.get('/fixed-assets/runs', (c) => c.json((sees(c), { next_period: `${assets.nextRun()}-01` })));
  app.get('/fixed-assets/runs/:year/:month/export.xlsx', (c) => {
    const { rows } = runOf(monthIn(c), c);
    const names = ['Nömrə', 'Adı', 'Hesab', 'Amortizasiya', 'Qalıq dəyəri'];
    return sheet(c, [
      names,
      ...rows.map((one) => [one.asset_no, one.name, one.expense_account, one.amount, one.nbv_after]),
    ]);
  });
  app.get('/fixed-assets/runs/:year/:month', (c) => c.json(runOf(monthIn(c), c)));
  app.post('/fixed-assets/runs/:year/:month/post', (c) => {
    const me = mayRun(c);
    const month = monthIn(c);
    const blocked = whyNot(month);
    if (blocked) refuse(409, blocked.code, 'Ay keçirilmir.', { expected: blocked.expected });
    const posting = post(month, me.name);
    // The preview is built after posting, so it shows the new state. When nothing was due, `post`
    // gives null and the answer says so with `posted` false and no document number.
    return c.json({ preview: runOf(month, c), result: { posted: posting !== null, doc_no: posting?.doc_no ?? null } });
  });
}
