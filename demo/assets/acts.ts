/*
 * Carries out what can happen to a fixed asset's card and offers it over HTTP. actsOf returns
 * plain functions that take a card, the sent fields and a name; assetActs wraps them in routes and
 * adds the transfer to a related company and the repairs. An act checks first, then posts an entry
 * if money moves between accounts, then changes the card in place and finally tells the event.
 * That order matters, because a refusal must come before anything is posted or changed. Amounts in
 * an entry are signed and add up to zero.
 */
import { ACCOUNTS, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { body, type Ctx, dec, find, nextNo, type Row, refuse, round2, search, sum } from '../kit';
import { cardIn, manages, runs, sees, shown } from './show';

type Sent = Record<string, any>;
/**
 * The result is mostly nothing, since an act changes the card it is given. split returns the new
 * card, and the route then shows that one.
 */
type Act = (card: Row, sent: Sent, by?: string | null) => unknown;

/** What happens to a card between its purchase and its end. The company's story uses the same functions. */
export function actsOf({ tables, books: { assets } }: Company) {
  // Read afresh at each call, so that a changed setting counts from the next act on.
  const settings = () => tables.assetSettings[0];
  // The first day of the month in which depreciation starts. For 2024-03-15 that is 2024-04-01, or
  // 2024-03-01 under the rule "same_month".
  const startAfter = (date: string) => `${shift(monthOf(date), settings().start_rule === 'same_month' ? 0 : 1)}-01`;
  // The result of refuse is dropped here and in the checks below, so they depend on it throwing.
  const mustWork = (card: Row) => assets.isGone(card) && refuse(409, 'fa_disposed', 'Əsas vəsait artıq yoxdur.');
  // The latest month with depreciation, as "2024-04". Months written this way sort correctly as
  // text, and the '' of a card without any is lower than all of them, so comparisons need no
  // special case.
  const lastBooked = (card: Row): string =>
    (card.moves as Row[])
      .filter((one) => one.kind === 'dep')
      .map((one) => one.month)
      .sort()
      .at(-1) ?? '';
  // An account set on the card itself goes before that of its category.
  const expenseOf = (card: Row) => card.expense_account_id ?? assets.categoryOf(card)?.expense_account_id;

  const commission: Act = (card, sent, by) => {
    const { commissioning_date: date, salvage, note } = sent;
    if (!['draft', 'not_in_use'].includes(card.status)) refuse(409, 'fa_not_commissionable', 'Artıq istifadədədir.');
    if (date < card.acquisition_date) refuse(422, 'fa_commission_before_acquisition', 'Alışdan əvvəldir.');
    if (Number(salvage) > assets.cost(card)) refuse(422, 'fa_salvage_above_cost', 'Dəyərdən çoxdur.');
    if (!assets.categoryOf(card)) refuse(422, 'fa_category_invalid', 'Kateqoriyanı seçin.');
    assets.mustBeOpen(date);
    // Moves the whole cost from the account for assets that are still waiting to the one for
    // assets in use. The two lines cancel out.
    const entry = assets.post({
      date,
      by,
      memo: `${card.asset_no} istifadəyə verilib`,
      lines: [
        [ACCOUNTS.cost, assets.cost(card)],
        [ACCOUNTS.waiting, -assets.cost(card)],
      ],
    });
    // Fields that weren't sent spread nothing and so leave the card as it is. The salvage value is
    // stored only if it differs from the one already in force; a card without its own then goes on
    // following its category.
    Object.assign(card, {
      status: 'in_use',
      commissioning_date: date,
      depreciation_start: startAfter(date),
      commission_entry: { id: entry.id, doc_no: entry.doc_no },
      ...(sent.location_id && { location_id: sent.location_id }),
      ...(sent.responsible_employee_id && { responsible_employee_id: sent.responsible_employee_id }),
      ...(sent.useful_life_months && { useful_life_months: sent.useful_life_months }),
      ...(salvage != null && Number(salvage) !== assets.salvage(card) && { salvage: Number(salvage) }),
    });
    assets.tell(card, 'commissioned', date, {
      ...{ by, note, entry },
      after: { depreciation_start: card.depreciation_start },
    });
  };

  const transfer: Act = (card, sent, by) => {
    const { transfer_date: date, reason: note } = sent;
    mustWork(card);
    // Collects just the fields that really change. If it stays empty, the transfer is refused.
    const after: Sent = {};
    for (const name of ['location_id', 'responsible_employee_id'])
      if (sent[name] && sent[name] !== card[name]) after[name] = sent[name];
    // The cost centre needs its own flag because null is a valid new value here, meaning none.
    // Without the flag, a field left out would look like a wish to clear it.
    const isMoved = sent.change_cost_center && (sent.cost_center_id ?? null) !== (card.cost_center_id ?? null);
    if (isMoved) after.cost_center_id = sent.cost_center_id;
    if (Object.keys(after).length === 0) refuse(422, 'fa_transfer_nothing', 'Dəyişən heç nə yoxdur.');
    // Depreciation booked for the month of the transfer or later was charged under the old cost
    // centre. With a transfer in March and 50 booked for both March and April, the amount is 100.
    const posted = (card.moves as Row[]).filter((one) => one.kind === 'dep' && one.month >= monthOf(date));
    const amount = round2(sum(posted, (one) => one.worn));
    // The period has to be open only when there is something to post; a mere change of place or
    // person can be dated in a closed one.
    if (isMoved && amount) assets.mustBeOpen(date);
    const entry =
      isMoved && amount
        ? assets.post({
            date,
            by,
            memo: `${card.asset_no}: amortizasiya başqa şöbəyə`,
            lines: [
              [expenseOf(card), amount],
              [expenseOf(card), -amount],
            ],
          })
        : null;
    // Must be read before the new values are assigned to the card.
    const before = Object.fromEntries(Object.keys(after).map((name) => [name, card[name] ?? null]));
    Object.assign(card, after);
    assets.tell(card, 'transfer', date, { by, note, entry, before, after });
  };

  const pause: Act = (card, { date, reason: note }, by) => {
    if (card.status !== 'in_use') refuse(409, 'fa_not_in_use', 'İstifadədə deyil.');
    const last = lastBooked(card);
    // A month that has been depreciated can't be paused afterwards. With April 2024 booked, a
    // pause on 2024-04-20 is refused and 2024-05-01 is offered as the earliest day.
    if (last >= monthOf(date))
      refuse(409, 'fa_pause_before_booked', 'Amortizasiya keçirilib.', { expected: `${shift(last, 1)}-01` });
    // A null "to" marks the pause as still running, until resume fills it in.
    card.pauses.push({ date, from: monthOf(date), to: null });
    card.status = 'paused';
    assets.tell(card, 'paused', date, { by, note });
  };
  const resume: Act = (card, { date, reason: note }, by) => {
    // May be undefined for a card that was never paused, so it isn't used until the status has
    // been checked.
    const last = card.pauses.at(-1);
    if (card.status !== 'paused') refuse(409, 'fa_not_paused', 'Dayandırılmayıb.');
    if (date < last.date) refuse(422, 'fa_resume_before_pause', 'Dayandırmadan əvvəldir.');
    const start = startAfter(date);
    // The pause ends with the month before depreciation starts again. Resumed on 2024-06-10, it
    // lasts through June if the rule is the next month, and through May under "same_month".
    last.to = shift(monthOf(start), -1);
    card.status = 'in_use';
    const after = { depreciation_start: start, useful_life_months: card.useful_life_months };
    assets.tell(card, 'resumed', date, { by, note, after });
  };

  /** Gives the new card. */
  const split = (card: Row, sent: Sent, by?: string | null): Row => {
    const { split_date: date, quantity, name, note } = sent;
    mustWork(card);
    // Written as a negation so that a missing quantity is refused too. At least one piece has to
    // stay on the old card, which makes a card of quantity 1 impossible to split.
    if (!(quantity >= 1 && quantity < card.quantity)) refuse(422, 'fa_split_qty', 'Kartdakından az olmalıdır.');
    const share = quantity / card.quantity;
    // An undefined value stays undefined, so a move that has no cost or no wear doesn't gain a
    // zero.
    const part = (value?: number) => (value === undefined ? undefined : round2(value * share));
    // The shares must be worked out before the loop below reduces the original moves. The old card
    // then keeps the difference instead of a rounded share of its own: one of three pieces at
    // 100.01 takes 33.34 and leaves 66.67, so no cent is lost. Nothing is posted, as the sums only
    // pass from card to card.
    const own = (card.moves as Row[]).map((one) => ({ ...one, cost: part(one.cost), worn: part(one.worn) }));
    (card.moves as Row[]).forEach((one, i) => {
      if (one.cost !== undefined) one.cost = round2(one.cost - (own[i].cost ?? 0));
      if (one.worn !== undefined) one.worn = round2(one.worn - (own[i].worn ?? 0));
    });
    // The deep copy keeps the two cards from sharing nested lists such as pauses. Id, number,
    // token and events belong to the old card and are left behind.
    const { id: _, asset_no: __, token: ___, events: ____, ...fields } = structuredClone(card);
    const goes: Sent = {};
    for (const amount of ['opening_accumulated', 'salvage', 'revaluation_reserve', 'impairment_loss']) {
      if (card[amount] == null) continue; // a salvage value by the category divides itself
      goes[amount] = part(card[amount]);
      card[amount] = round2(card[amount] - goes[amount]);
    }
    // "goes" has to follow "fields", which was copied while the card still held the full amounts.
    // The serial number stays with the old card.
    const made = assets.make({
      ...fields,
      ...goes,
      ...{ name: name ?? card.name, quantity, moves: own, events: [], split_from_id: card.id },
      serial_no: null,
    });
    // Lowered last, since the share above was reckoned from the full quantity.
    card.quantity -= quantity;
    assets.tell(card, 'split', date, { by, note, after: { quantity, asset_no: made.asset_no } });
    assets.tell(made, 'split_in', date, { by, note, after: { asset_no: card.asset_no } });
    return made;
  };

  const modernise: Act = (card, sent, by) => {
    const { modernisation_date: date, extend_months = 0, note } = sent;
    const amount = Number(sent.amount);
    mustWork(card);
    if (!(amount > 0)) refuse(422, 'fa_amount_required', 'Məbləği yazın.');
    if (extend_months < 0) refuse(422, 'fa_bad_extension', 'Mənfi ola bilməz.');
    const waits = card.status === 'not_in_use';
    // The default for the other side of the entry is the waiting account. For a card not yet in
    // use the cost goes to that same account, so the two lines would cancel out; another account
    // must be named.
    if (waits && !sent.offset_account_id) refuse(422, 'fa_offset_required', 'Əks hesabı seçin.');
    // When every planned month is posted, no month is left to carry the added cost, so the life
    // has to be extended as well.
    if (!waits && !extend_months && !assets.plan(card).some((one) => !one.posted) && card.depreciation_start)
      refuse(409, 'fa_life_ended_extend', 'Müddət bitib.');
    assets.mustBeOpen(date);
    const entry = assets.post({
      date,
      by,
      memo: `${card.asset_no} modernləşdirilib`,
      lines: [
        [waits ? ACCOUNTS.waiting : ACCOUNTS.cost, amount],
        [sent.offset_account_id ?? ACCOUNTS.waiting, -amount],
      ],
    });
    if (!waits) card.salvage = assets.salvage(card); // it stays as it was, whatever is added
    // The event's figures for cost and monthly depreciation are read after this move and the
    // longer life, so they show the new state.
    assets.move(card, { date, kind: 'add', cost: amount });
    card.useful_life_months += extend_months;
    const after = { added: dec(amount), cost: dec(assets.cost(card)), monthly: dec(assets.monthly(card)) };
    assets.tell(card, 'modernisation', date, { by, note, entry, after });
  };

  /** What a new value would do. */
  const newValue = (card: Row, kind: string, value: number) => {
    // Writes nothing, which lets the preview route call it as well as revalue.
    const nbv = assets.worth(card);
    const delta = round2(value - nbv);
    const { revaluation_reserve: reserve = 0, impairment_loss: impaired = 0 } = card;
    // A rise first makes up for earlier losses, and the rest goes to the reserve. From 800 to 1000
    // with 50 impaired, 50 is income and 150 goes to the reserve.
    const to_income = delta > 0 ? Math.min(delta, impaired) : 0;
    // A fall first uses up the reserve, and what is left is a loss. From 800 to 650 with a reserve
    // of 100, 100 comes from the reserve and 50 is lost.
    const from_reserve = delta < 0 ? Math.min(-delta, reserve) : 0;
    if (settings().accounting_standard !== 'ifrs') refuse(409, 'fa_ifrs_only', 'Yalnız MHBS.');
    if (delta === 0) refuse(422, 'fa_revalue_nothing', 'Dəyər dəyişmir.');
    if (kind === 'impairment' && delta > 0) refuse(422, 'fa_impairment_not_lower', 'Qalıq dəyərindən az olmalıdır.');
    return {
      ...{ cost: assets.cost(card), accumulated: assets.worn(card), nbv, delta, to_income, from_reserve },
      to_reserve: round2(Math.max(0, delta) - to_income),
      to_loss: round2(Math.max(0, -delta) - from_reserve),
      new_cost: round2(assets.cost(card) + delta),
    };
  };
  const revalue: Act = (card, sent, by) => {
    const { kind, revaluation_date: date, remaining_months, note } = sent;
    const found = newValue(card, kind, Number(sent.new_value));
    // Depreciation for the month of the revaluation itself may already be booked, unlike with a
    // pause; a later month may not.
    if (lastBooked(card) > monthOf(date)) refuse(409, 'fa_revalue_before_booked', 'Sonrakı ay keçirilib.');
    assets.mustBeOpen(date);
    // For a rise of 200 with 50 recovered, the lines are 200, -150, -50 and 0. For a fall of 150
    // with 100 in reserve, they are -150, 100, 0 and 50.
    const entry = assets.post({
      date,
      by,
      memo: `${card.asset_no}: yeni dəyər`,
      lines: [
        [ACCOUNTS.cost, found.delta],
        [settings().revaluation_reserve_account_id ?? ACCOUNTS.reserve, found.from_reserve - found.to_reserve],
        [ACCOUNTS.gain, -found.to_income],
        [ACCOUNTS.loss, found.to_loss],
      ],
    });
    // Fixed on the card before its cost changes, so that a salvage value taken from the category
    // doesn't shift with the new cost.
    card.salvage = assets.salvage(card);
    assets.move(card, { date, kind: 'add', cost: found.delta });
    // These two running balances decide how the next revaluation is divided, so they must move by
    // the same amounts as the entry.
    card.revaluation_reserve = round2((card.revaluation_reserve ?? 0) + found.to_reserve - found.from_reserve);
    card.impairment_loss = round2((card.impairment_loss ?? 0) + found.to_loss - found.to_income);
    // The months sent are those still to come, while the card stores the whole life: 14 posted and
    // 24 remaining make 38.
    if (remaining_months)
      card.useful_life_months = assets.plan(card).filter((one) => one.posted).length + remaining_months;
    assets.tell(card, kind, date, { by, note, entry, after: { new_value: dec(sent.new_value) } });
  };
  return { commission, transfer, pause, resume, split, modernise, revalue, newValue, mustWork };
}

export function assetActs(company: Company) {
  const { app, tables, people, companyOf, books } = company;
  const { assets } = books;
  const acts = actsOf(company);
  const show = shown(company);

  // The permission check runs before the card is looked up or the body read. The answer shows the
  // card an act returned, or else the one it changed.
  const on = (path: string, act: Act, may: typeof manages) =>
    app.post(`/fixed-assets/assets/:id/${path}`, async (c) => {
      const me = may(c);
      const card = cardIn(company, c);
      const made = act(card, await body(c), me.name);
      return c.json(show.card((made as Row | undefined) ?? card));
    });
  for (const name of ['commission', 'transfer', 'pause', 'resume', 'split', 'modernise'] as const)
    on(name, acts[name], manages);
  // Guarded by runs instead of manages, as is its preview.
  on('revalue', acts.revalue, runs);
  const asAmounts = (found: object) =>
    Object.fromEntries(Object.entries(found).map(([name, value]) => [name, dec(value)]));
  app.get('/fixed-assets/assets/:id/revaluation/preview', (c) => {
    runs(c);
    const { kind = '', new_value } = c.req.query();
    return c.json(asAmounts(acts.newValue(cardIn(company, c), kind, Number(new_value))));
  });

  // ---------------------------------------------------------------- to a related company

  const handedOver = (card: Row, value: number) => {
    acts.mustWork(card);
    const nbv = assets.worth(card);
    // With a cost of 1000, wear of 400 and a value of 650, the book value is 600 and the gain 50.
    // A negative result is a loss.
    return { cost: assets.cost(card), accumulated: assets.worn(card), nbv, value, gain_loss: round2(value - nbv) };
  };
  app.get('/fixed-assets/assets/:id/ic-transfer/preview', (c) => {
    manages(c);
    return c.json(asAmounts(handedOver(cardIn(company, c), Number(c.req.query('value')))));
  });
  app.post('/fixed-assets/assets/:id/ic-transfer', async (c) => {
    const me = manages(c);
    const card = cardIn(company, c);
    const { target_tenant_id, transfer_date: date, value, settlement_account_id, note } = await body(c);
    // The other company is reached through one of its people, so one without anybody can't be a
    // target. The second condition rules out a transfer to oneself.
    const somebody = people.find((one) => one.company === target_tenant_id && one.company !== company.name);
    if (!somebody) return refuse(422, 'fa_ic_not_linked', 'Bu şirkət bağlı deyil.');
    const found = handedOver(card, Number(value));
    assets.mustBeOpen(date);
    // The next number is sought among the transfers on all cards of this company. Both sides of
    // the transfer then carry it.
    const doc_no = nextNo(
      assets.cards().flatMap((one) => one.ic_transfers ?? []),
      'ŞT',
    );
    // Takes cost and wear off the books against the value owed: 650 + 400 - 1000 - 50 is 0. With a
    // value of 550, the last line is a loss of 50 and the sum is 0 again.
    const entry = assets.post({
      date,
      by: me.name,
      memo: `${card.asset_no}: ${target_tenant_id}`,
      lines: [
        [settlement_account_id ?? '1030', found.value],
        [ACCOUNTS.worn, found.accumulated],
        [card.status === 'not_in_use' ? ACCOUNTS.waiting : ACCOUNTS.cost, -found.cost],
        [found.gain_loss < 0 ? ACCOUNTS.loss : ACCOUNTS.gain, -found.gain_loss],
      ],
    });
    const there = companyOf(somebody).books.assets;
    // The receiving company gets a new card that starts from the agreed value, without the old
    // cost or wear.
    const made = there.make({
      ...{ name: card.name, source: 'transfer', acquisition_date: date, serial_no: card.serial_no ?? null },
      category_id: card.category_id,
      useful_life_months: card.useful_life_months,
    });
    there.move(made, { date, kind: 'add', cost: found.value });
    const link = (direction: string, other: string, number: string) => ({
      ...{ id: crypto.randomUUID(), direction, doc_no, company: other, counterpart_asset_no: number },
    });
    made.ic_transfers = [link('in', company.name, card.asset_no)];
    card.ic_transfers = [...(card.ic_transfers ?? []), link('out', target_tenant_id, made.asset_no)];
    // Uses the figures found before the transfer, so that cost and wear leave the old card in
    // full.
    assets.move(card, { date, kind: 'disp', cost: found.cost, worn: found.accumulated });
    Object.assign(card, { status: 'sold', end: monthOf(date) });
    assets.tell(card, 'ic_transfer_out', date, { by: me.name, note, entry, after: { value: dec(value) } });
    return c.json(show.card(card));
  });

  // ---------------------------------------------------------------- repairs

  const orders = () => tables.serviceOrders;
  app.get('/fixed-assets/work-orders', (c) => {
    manages(c);
    const found = search(orders(), c.req.query('q'), ['wo_no', 'service_type', 'description', 'customer_name']);
    // The order's own description is searched but not shown; the answer builds one from service
    // and customer and skips whichever is empty.
    return c.json(
      found.slice(0, 20).map(({ id, wo_no, service_type, customer_name, total_cost }) => ({
        ...{ id, wo_no, total_cost, description: [service_type, customer_name].filter(Boolean).join(' · ') },
      })),
    );
  });
  // The year is cut from the repair's date. A year with no record counts as open.
  const locked = (repair: Row) => !!tables.assetTaxYears.find((one) => one.id === repair.date.slice(0, 4))?.locked;
  const repairsOf = (c: Ctx) => {
    const card = cardIn(company, c);
    return assets.repairs().filter((one) => one.asset_id === card.id);
  };
  app.get('/fixed-assets/assets/:id/repairs', (c) => {
    sees(c);
    const rows = repairsOf(c);
    // Only years that have repairs appear, the latest first.
    const years = [...new Set(rows.map((one) => one.date.slice(0, 4)))].sort().reverse();
    return c.json({
      years: years.map((year) => ({
        year: Number(year),
        limit_pct: 5,
        amount: dec(
          sum(
            rows.filter((one) => one.date.startsWith(year)),
            (one) => one.amount,
          ),
        ),
      })),
      total: dec(sum(rows, (one) => one.amount)),
      rows: rows.map((one) => ({ ...one, locked: locked(one) })),
    });
  });
  app.post('/fixed-assets/assets/:id/repairs', async (c) => {
    const me = manages(c);
    const card = cardIn(company, c);
    acts.mustWork(card);
    const { work_order_id = null, repair_date, amount, description } = await body(c);
    const order = orders().find((one) => one.id === work_order_id);
    // The check covers this card alone, so one work order can still be linked to repairs of
    // several cards.
    if (order && repairsOf(c).some((one) => one.work_order_id === order.id))
      refuse(409, 'fa_repair_linked', 'Artıq bağlanıb.');
    // Today by UTC, so around midnight it can differ from the local date.
    const date = repair_date ?? new Date().toISOString().slice(0, 10);
    // The sent amount goes before the order's total. A sent 0 isn't replaced by that total and is
    // refused on the next line.
    const cost = dec(amount ?? order?.total_cost ?? 0);
    if (!(Number(cost) > 0)) refuse(422, 'fa_amount_required', 'Məbləği yazın.');
    const id = crypto.randomUUID();
    const repair = {
      id,
      asset_id: card.id,
      date,
      amount: cost,
      work_order_id,
      wo_no: order?.wo_no ?? null,
      description,
    };
    assets.repairs().unshift(repair);
    assets.tell(card, 'repair', date, { by: me.name, note: description });
    return c.json(repair, 201);
  });
  app.delete('/fixed-assets/repairs/:id', (c) => {
    manages(c);
    const repairs = assets.repairs();
    const repair = find(repairs, c.req.param('id'));
    if (locked(repair)) refuse(409, 'fa_tax_year_locked', 'Vergi ili bağlıdır.');
    // Removes the repair alone. The event told when it was added stays on the card.
    repairs.splice(repairs.indexOf(repair), 1);
    return c.body(null, 204);
  });
}
