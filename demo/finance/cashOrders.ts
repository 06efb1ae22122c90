import { mustBeOpen } from '../accounting/closing';
import type { Company } from '../company';
import { body, day, find, mustDate, need, nextNo, type Row, refuse, timeOf } from '../kit';

/** What money is put into a place for and taken out of it, and what the book of money calls it. */
const OPERATIONS: Record<string, Record<string, string>> = {
  in: { owner_topup: 'owner', bank_to_cash: 'transfer', other_in: 'adjustment' },
  out: { expense: 'expense', owner_withdrawal: 'owner', cash_to_bank: 'transfer', other_out: 'adjustment' },
};

/** Orders of the office for any place; those of the tills are in their shifts. */
export function cashOrders({ app, tables, books }: Company) {
  const { moneyNodes, locations, expenseCategories } = tables;
  const { money } = books;
  tables.cashOrders = [];

  app.post('/cash/adjustments', async (c) => {
    const me = need(c, 'cash.write');
    const sent = await body(c);
    const { direction, reason, reason_note, entry_date = day(), expense_category_id } = sent;
    const [into, amount] = [direction === 'in', Number(sent.amount)];
    const kind = OPERATIONS[direction]?.[reason] ?? refuse(422, 'invalid_reason', 'Bu əməliyyat seçilə bilməz.');
    const place = find(moneyNodes, into ? sent.to_location_id : sent.from_location_id);
    if (!(amount > 0)) refuse(422, 'invalid_amount', 'Məbləğ sıfırdan böyük olmalıdır.');
    if (!place.active || place.kind === 'bank') refuse(422, 'invalid_cash_desk', 'Kassa uyğun deyil.');
    if (!locations.some((one) => one.id === sent.location_id)) refuse(422, 'no_location', 'Mağaza yoxdur.');
    mustDate(me, entry_date, 'backdate.cash_entry');
    mustBeOpen(tables, 'cash_bank', entry_date);

    const founder = moneyNodes.find((node) => node.kind === 'owner_drawings')?.id;
    const others = { bank_to_cash: money.bank(), cash_to_bank: money.bank(), owner_withdrawal: founder };
    const other = others[reason as keyof typeof others] ?? null;
    const [from, to] = into ? [other, place.id] : [place.id, other];
    if (from) money.mustHave(from, amount);
    const order: Row = { ...sent, id: crypto.randomUUID(), doc_no: nextNo(tables.cashOrders, into ? 'KM' : 'KX') };
    tables.cashOrders.push(order);
    const title = reason_note ?? expenseCategories.find((one) => one.id === expense_category_id)?.name ?? null;
    const { doc_no } = order;
    money.move({ from, to, amount, kind, title, doc_no, created_at: timeOf(entry_date), by: me.name });
    return c.json(order, 201);
  });
}
