/*
 * Builds the recent money history of the company inside one `money.tell` call. Payments, till
 * shifts and transfers become money moves; receipts, spending and contracts are then made through
 * their own books on the same tables. The order matters: contracts need the small suppliers that
 * `tellSpending` creates, and `tellPayments` runs again at the end for supplier payments made in
 * between. Customers with open debts are picked once beforehand and shared out by index among
 * receipts, contracts and limits.
 */
import { left } from '../books/ledger';
import type { Company } from '../company';
import { at, day, dec, past, type Row, round2, sum, uuid } from '../kit';
import type { Person } from '../people';
import { openBusinessPayments } from './businessPayments';
import { ibanOf } from './iban';
import { openReceipts } from './receipts';
import { smallSupplier, tellSpending } from './spending';

/** The last weeks of the company's money, so that every list has something to show. Today's balances stay as they are. */
export function financeStory(company: Company) {
  const { tables, books, people } = company;
  // The cast hides a missing person, so `people` must hold all three keys; their names and ids are
  // read further down.
  const person = (key: string) => people.find((one) => one.key === key) as Person;
  const [accountant, owner, agent] = ['accountant', 'owner', 'agent'].map(person);
  const { customers, suppliers } = tables;
  const { money } = books;
  const place = (key: string) => uuid(`money ${key}`);
  const safe = place('safe');

  /** Cash that came into the safe is taken to the bank the next morning. */
  const toBank = (amount: number, ago: number, doc_no: string | null = null) => {
    const how = { kind: 'transfer', title: 'Banka təhvil', doc_no, by: accountant.name };
    money.move({ from: safe, to: money.bank(), amount, created_at: past(ago, '10:15'), ...how });
  };
  // Whole days from today, negative for the past: an instant 2.2 days before `at(0)` gives -2.
  const agoOf = (instant: string) => Math.round((Date.parse(instant) - Date.parse(at(0))) / 86_400_000);

  /** What the other workspaces' documents have paid and been paid, as far as the book does not know it yet. */
  function tellPayments() {
    // Taken anew on each call, which is what lets `tellPayments` run twice without booking the
    // same document again. It isn't updated inside the loops, so two rows sharing a `doc_no` in
    // one pass would both be booked.
    const known = new Set(tables.moneyMoves.map((move) => move.doc_no));
    const lies: Record<string, string | null> = { cash: safe, card: place('cards') };
    for (const row of tables.payments) {
      const { method, doc_no, created_at, customer_name: title } = row;
      // Money that never arrived makes no move, nor does an opening entry.
      if (['pending', 'rejected', 'cancelled'].includes(row.status) || method === 'opening') continue;
      if (known.has(doc_no)) continue;
      // False for anything but cash and undefined when the collector has no kassa; both fall
      // through to the next choice.
      const kassa = method === 'cash' && money.kassaOf({ id: row.collector_id })?.id;
      // A place already on the row wins. Otherwise cash goes to the collector's kassa or else the
      // safe, card payments to 'cards', and any other method to the bank.
      row.cash_location_id ??= kassa || (lies[method] ?? money.bank());
      const amount = Number(row.amount);
      money.move({
        to: row.cash_location_id,
        amount,
        kind: 'payment',
        title,
        doc_no,
        created_at,
        by: row.taken_by_name,
      });
      // Capped at 0 because the morning after today hasn't come yet: money from 3 days ago goes to
      // the bank 2 days ago, today's goes today. Money in a collector's kassa isn't passed on.
      if (row.cash_location_id === safe) toBank(amount, Math.min(0, agoOf(created_at) + 1), doc_no);
    }
    for (const row of tables.supplierPayments) {
      const { doc_no, created_at, supplier_name: title } = row;
      if (known.has(doc_no)) continue;
      row.cash_location_id ??= money.bank();
      const what = { kind: 'supplier_payment', title, doc_no, created_at };
      // Without a `to` the money leaves the company; customer payments above have no `from` for
      // the opposite reason.
      money.move({ from: row.cash_location_id, amount: Number(row.amount), ...what });
    }
  }
  /** What the tills took, day by day, and where it went in the evening. */
  function tellShifts() {
    for (const [n, shift] of tables.shifts.filter((row) => row.status === 'closed').entries()) {
      // Numbers fall along the list: the first closed shift gets NV-1420, the next NV-1419.
      const doc_no = `NV-${1420 - n}`;
      const drawer = money.drawerOf(shift.location_id);
      const { closing_counted, closing_keep, ended_at: created_at, location_name: title } = shift;
      // With 500 counted, 100 kept in the till and 300 sent to the safe, `taken` is 400 and `kept`
      // 300. Despite its name, `kept` is the part that goes to the safe.
      const [taken, kept] = [round2(closing_counted - closing_keep), Number(shift.closing_to_safe)];
      money.move({ to: drawer, amount: taken, kind: 'sale', doc_no, title, created_at });
      money.move({ from: drawer, to: safe, amount: kept, kind: 'shift_close', doc_no, title, created_at });
      // The rest, 100 in that example, leaves the drawer with no destination. The three moves
      // cancel out for the drawer: 400 in, 300 and 100 out.
      money.move({ from: drawer, amount: round2(taken - kept), kind: 'shift_close', doc_no, title, created_at });
      toBank(kept, Math.min(0, agoOf(created_at) + 1));
    }
  }

  /** Money that only changes its place. */
  function tellTransfers() {
    const moves: [from: string, to: string, amount: number, ago: number, title: string, doc_no: string | null][] = [
      [place('cards'), place('bank'), 2500, -18, 'Kart ödənişləri', null],
      [safe, place('petty'), 200, -33, 'Xırda xərclər üçün', 'KX-0912'],
      [safe, place('petty'), 200, -12, 'Xırda xərclər üçün', 'KX-0931'],
      [safe, place('founder'), 300, -8, 'Təsisçiyə verilib', 'KX-0934'],
    ];
    for (const [from, to, amount, ago, title, doc_no] of moves) {
      const created_at = at(ago, '09:30');
      money.move({ from, to, amount, kind: 'transfer', title, doc_no, created_at, by: accountant.name });
    }
  }

  // ---------------------------------------------------------------- customers

  const debtors = customers.filter(
    (one, i) => i > 60 && one.status === 'active' && books.customers.open(one).length > 0,
  );
  const receipts = openReceipts(company);
  // `n` picks the debtor and wraps around on a short list, but an empty one would give no
  // customer. Receipts use 0 to 9, contracts 10, credit limits 11 to 13 and the bank accounts 14,
  // so with fewer than 15 debtors one customer plays several parts.
  function receive(n: number, ago: number, amount: number, method: string, more: object = {}): Row {
    const fields = {
      id: uuid(`receipt ${n}`),
      method,
      doc_date: day(ago),
      cash_location_id: null,
      note: null,
      ...more,
    };
    const received = { received_by: accountant.id, received_by_name: accountant.name };
    // `fields` comes last, so a receipt can replace the accountant as receiver, as `byAgent` does.
    const row = receipts.take(debtors[n % debtors.length], amount, { ...received, ...fields }, accountant);
    // Spreads the receipt over the customer's debts, which `take` has not been asked to do.
    books.customers.payOldest(row);
    return row;
  }
  function tellReceipts() {
    const byAgent = { received_by: agent.id, received_by_name: agent.name, taken_by_name: agent.name };
    receive(0, 0, 120, 'cash', { cash_location_id: safe });
    receive(1, 0, 64.5, 'cash');
    receive(2, 0, 310, 'transfer', { cash_location_id: place('bank'), reference_no: 'KB-88123' });
    receive(3, 0, 45.9, 'card');
    receive(4, 0, 88, 'cash', { ...byAgent, source: 'count', count_no: 'KS-1021', cash_location_id: safe });
    receive(5, 0, 52.4, 'cash', { received_by_name: 'Kamran Şirinov', source: 'delivery', cash_location_id: safe });
    receive(6, -1, 130, 'm10');
    receive(7, -1, 75, 'cash', { ...byAgent, source: 'count', count_no: 'KS-1019', cash_location_id: safe });
    // Entered twice by mistake, so it is taken and then cancelled; the next one is corrected from
    // 250 to 205 instead.
    receipts.cancel(receive(8, 0, 99, 'cash', { cash_location_id: safe }), 'İki dəfə yazılıb', accountant);
    const wrong = receive(9, 0, 250, 'cash', { cash_location_id: safe });
    const right = { amount: 205, method: 'cash', cash_location_id: safe, reference_no: null, note: null };
    receipts.correct(wrong, { ...right, reason: 'Məbləğ səhv yazılıb' }, accountant);

    const business = customers[2];
    const branches = customers.filter((one) => one.parent_customer_id === business.id && one.status === 'active');
    const payments = openBusinessPayments(company);
    // One amount per branch, in list order: [80, 40] makes a payment of 120 over the first two
    // branches. With fewer active branches than amounts, the splits would no longer add up to the
    // total.
    const split = (amounts: number[], method = 'transfer') => ({
      amount: dec(sum(amounts, (one) => one)),
      method,
      cash_location_id: place('bank'),
      reference_no: 'KB-90417',
      note: null,
      doc_date: day(),
      splits: branches
        .slice(0, amounts.length)
        .map(({ id }, i) => ({ branch_customer_id: id, amount: dec(amounts[i]) })),
    });
    const pay = (n: number, amounts: number[]) =>
      payments.make(business, split(amounts), accountant, uuid(`business payment ${n}`));
    pay(0, [80, 40]);
    const changed = pay(1, [60, 30]);
    // Both versions total 90; only the division between the branches changes, from 60 and 30 to 50
    // and 40.
    payments.edit(changed, { ...split([50, 40]), reason: 'Filiallar üzrə bölgü səhv idi' }, accountant);
    payments.undo(pay(2, [25, 25]), 'Pul başqa şirkətdən gəlib', owner);
  }

  // ---------------------------------------------------------------- contracts, limits, bank accounts

  function signContracts() {
    // `n` shifts the dates and sets the number, so contract 0 ends in /11. Signing and expiry lie
    // 365 days apart. `more` is spread last and can override any of it.
    const sign = (n: number, party_type: string, party: Row, more: object = {}): Row => {
      const contract = {
        id: uuid(`contract ${n}`),
        party_type,
        party_id: party.id,
        number: `M-${day(-200).slice(0, 4)}/${n + 11}`,
        contract_date: day(-200 + n),
        kind: party_type === 'customer' ? 'sale' : 'purchase',
        currency_code: 'AZN',
        payment_days: 30,
        valid_from: day(-200 + n),
        valid_to: day(165 + n),
        amount_limit: null,
        status: 'active',
        limit_action: 'warn',
        settlement_level: 'document',
        notes: null,
        ...more,
      };
      tables.contracts.push(contract);
      return contract;
    };
    const open = (party: Row) => books.customers.open(party);
    const [two, near] = [customers[13], debtors[10 % debtors.length]];
    const [first, second] = [sign(0, 'customer', two), sign(1, 'customer', two, { currency_code: 'USD' })];
    // A debt with an `fx_rate` goes to the USD contract, the others to the AZN one; the debt's own
    // currency code isn't compared.
    for (const debt of open(two)) debt.contract_id = (debt.fx_rate ? second : first).id;
    const owed = sum(open(near), left);
    // Dividing by 0.9 makes the open debts fill 90% of the limit: 450 owed gives a limit of 500.
    const limited = sign(2, 'customer', near, { amount_limit: dec(owed / 0.9), limit_action: 'block' });
    for (const debt of open(near)) debt.contract_id = limited.id;
    // A closed contract beside the limited one; no debt is attached to it here.
    sign(3, 'customer', near, { status: 'closed' });
    const over = sign(4, 'supplier', suppliers[2], { amount_limit: '500.00' });
    for (const debt of books.suppliers.open(suppliers[2])) debt.contract_id = over.id;
    // Throws the whole order off if moved: this supplier exists only after `tellSpending`.
    sign(5, 'supplier', smallSupplier(tables, 5));

    for (const [n, used] of [0.5, 0.9, 1.2].entries()) {
      const party = debtors[(11 + n) % debtors.length];
      // Works back from the share to be used. A debt of 300 gives limits of 600, 333.33 and 250,
      // so the third customer owes more than allowed.
      party.credit_limit = round2(Number(party.debt_amount) / used);
      books.customers.settled(party);
    }
    const both = debtors[14 % debtors.length];
    // Sharing a code with a supplier makes this customer the same firm on both sides of the books.
    Object.assign(both, { vat_code: suppliers[4].voen, legal_name: `${both.name} MMC`, legal_form: 'MMC' });
    Object.assign(both, { vat_payer: true, vat_registered_on: day(-900), legal_address: both.address });
    // One account in each status; only the first, active one is the default.
    for (const [n, status] of ['active', 'pending', 'rejected', 'inactive'].entries()) {
      tables.partyAccounts.push({
        id: uuid(`party account ${n}`),
        party_type: 'customer',
        party_id: both.id,
        iban: ibanOf('XZRB', 40 + n),
        bank_name: 'Xəzər Bank',
        swift: 'XZRBAZ22',
        currency_code: 'AZN',
        is_default: n === 0,
        status,
        created_at: past(-3 - n),
      });
    }
    // The amount is in manat: 736 at 1.84 is 400 euros. At 70 days old, the debt predates the
    // month end that `fxStory` revalues, and `fxStory` does nothing without a payable in EUR.
    const euro = { currency_code: 'EUR', fx_rate: 1.84, date: day(-70), due_date: day(-10), amount: '736.00' };
    books.suppliers.owe(smallSupplier(tables, 6), { id: uuid('debt in euros'), ...euro });
  }

  money.tell(() => {
    // Runs before the receipts and invoices are made, so this pass books only what the other
    // workspaces left.
    tellPayments();
    tellShifts();
    tellTransfers();
    tellReceipts();
    tellSpending(company, accountant);
    signContracts();
    tellPayments(); // of the invoices
  });
}
