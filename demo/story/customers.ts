/*
 * Makes the demo customers with their price lists, credit bills and payments, then enters advances
 * and further debts through the books. makeCustomers derives nearly all of a customer from its
 * number i and returns three lists of rows; owe takes those lists together with the books and
 * works on them afterwards. The price lists must be made first, because a customer picks one by
 * position.
 */
import type { Books } from '../books/books';
import { at, day, dec, dice, past, type Row, uuid } from '../kit';
import { PEOPLE } from '../people';
import { DISTRICTS, SHOPS, STREETS, someone, TRADES } from './names';

/**
 * Days until a bill falls due under each kind of terms. The order counts too: customers take their
 * terms by position in this object, and the due date is then looked up by the same key.
 */
const TERMS: Record<string, number> = { cash: 0, credit: 20, '7_days': 7, '15_days': 15, '30_days': 30 };

/**
 * The order matters to makeCustomers: it gives the first list to shops other than a plain Market,
 * the second to restaurants and cafés, and the third to nobody.
 */
export const makePriceLists = () =>
  [
    ['wholesale', 'Topdan satış', 8, true],
    ['restaurants', 'Restoran və kafelər', 5, true],
    ['old', 'Keçən ilin qiymətləri', 3, false],
  ].map(([key, name, discount_pct, active]): Row => ({ id: uuid(`price list ${key}`), name, discount_pct, active }));

/** The customers, most of them served by an agent, with what they had bought on credit and paid. */
export function makeCustomers(priceLists: Row[]) {
  const roll = dice(11);
  const agents = PEOPLE.filter((p) => p.car && p.role === 'expeditor');
  const receivables: Row[] = [];
  const payments: Row[] = [];
  const customers = Array.from({ length: SHOPS.length * TRADES.length }, (_, i): Row => {
    // 5 and 12 have no common factor, so steps of five visit all twelve districts before one
    // repeats: 0, 5, 10, 3 and so on.
    const [district, lat, lng] = DISTRICTS[(i * 5) % DISTRICTS.length];
    const trade = TRADES[Math.floor(i / SHOPS.length)];
    // Numbers ending in 9 have no agent. That takes in the blocked and inactive customers, whose i
    // % 30 is 9 or 19.
    const agent = i % 10 === 9 ? null : agents[i % agents.length];
    const prices = trade === 'Market' ? null : priceLists[trade === 'Restoranı' || trade === 'Kafesi' ? 1 : 0];
    const payment_terms = Object.keys(TERMS)[i % 5];
    const customer: Row = {
      id: uuid(`customer ${i}`),
      doc_no: `M-${1001 + i}`,
      name: `«${SHOPS[i % SHOPS.length]}» ${trade}`,
      phone: `+99450${2_000_000 + roll(7_999_999)}`,
      email: i % 3 ? null : `musteri${i + 1}@tarquen.example`,
      contact_person: someone(i),
      address: `${STREETS[i % STREETS.length]} ${1 + roll(120)}`,
      district,
      latitude: i % 13 === 12 ? null : dec(lat + (roll(240) - 120) / 10_000, 6),
      longitude: i % 13 === 12 ? null : dec(lng + (roll(240) - 120) / 10_000, 6),
      opens_at: trade === 'Restoranı' || trade === 'Kafesi' ? '11:00' : i % 4 ? '08:00' : '09:00',
      closes_at: i % 7 ? '21:00' : '18:00',
      notes: i % 8 === 3 ? 'Mal səhər saat 10-a qədər qəbul olunur.' : null,
      tier: ['bronze', 'silver', 'gold', 'platinum'][i % 4],
      status: i % 45 === 44 ? 'archived' : i % 30 === 19 ? 'inactive' : i % 30 === 9 ? 'blocked' : 'active',
      payment_terms,
      credit_limit: payment_terms === 'cash' ? null : 500 * (1 + (i % 6)),
      default_payment_method: 'cash',
      price_list_id: prices?.id ?? null,
      price_list_name: prices?.name ?? null,
      currency_code: null,
      vat_code: i % 3 === 1 ? String(1_400_000_000 + roll(99_999_999)) : null,
      consent_marketing: i % 2 === 0,
      birthday_date: i % 6 ? null : `19${70 + (i % 30)}${day(i % 90).slice(4)}`,
      expeditor_id: agent?.id ?? null,
      expeditor_name: agent?.name ?? null,
      works_with_deposit: i % 9 === 0,
      points_balance: (i * 37) % 400,
      last_sale_at: past(-(i % 40), '15:30'),
    };
    // A customer has zero to three bills: three for i = 0, none for 1, one for 2, two for 3. The
    // first stays open, the second is half paid, rounded down to a whole number, and the third is
    // paid in full. A second bill of 101.50 gets 50 and is partially paid.
    for (let n = 0; n < (i + 3) % 4; n++) {
      const age = 3 + ((i * 11 + n * 23) % 75);
      const amount = 40 + roll(60_000) / 100;
      const paid = n === 0 ? 0 : n === 1 ? Math.floor(amount / 2) : amount;
      receivables.push({
        id: uuid(`receivable ${i}.${n}`),
        customer_id: customer.id,
        doc_no: `QF-${1001 + receivables.length}`,
        date: day(-age),
        due_date: day(-age + TERMS[payment_terms]),
        amount: dec(amount),
        paid_amount: dec(paid),
        currency_code: 'AZN',
        status: paid === amount ? 'paid' : paid > 0 ? 'partially_paid' : 'open',
      });
      if (paid === 0) continue;
      // Read before the push, so the length numbers this payment from zero. The first of each
      // three is pending, and by the same remainder it is the one in cash; transfers and card
      // payments come out confirmed.
      const confirmed = payments.length % 3 > 0;
      // The share points at the bill pushed last, so this has to stay in the same turn of the loop
      // as that push. The payment is dated about halfway between the bill and today.
      payments.push({
        id: uuid(`payment ${i}.${n}`),
        customer_id: customer.id,
        customer_name: customer.name,
        doc_no: `OD-${1001 + payments.length}`,
        created_at: at(-Math.floor(age / 2), '14:10'),
        method: ['cash', 'transfer', 'card'][payments.length % 3],
        amount: dec(paid),
        available_balance: '0.00',
        shares: [{ debt_id: receivables[receivables.length - 1].id, amount: paid }],
        taken_by_name: agent?.name ?? 'Günay Əliyeva',
        confirm_status: confirmed ? 'confirmed' : 'pending',
        customer_confirmed_at: confirmed ? past(-Math.floor(age / 2) + 1, '09:00') : null,
      });
    }
    return customer;
  });
  return { customers, receivables, payments };
}

const METHODS = ['cash', 'transfer', 'card', null];

/** Some customers have paid ahead, and one owes in every way there is. */
export function owe({ customers: ledger }: Books, { customers, receivables, payments }: Record<string, Row[]>) {
  receivables.forEach((debt, i) => {
    debt.expected_method = METHODS[i % 4];
  });
  for (const customer of customers) ledger.settled(customer);
  const roll = dice(17);
  for (let i = 5; i < customers.length; i += 17) {
    const advance = 50 + roll(200);
    // The parts add up to the advance: 120 becomes 90, 20 and 10. The base of 50 keeps the first
    // part from falling below 20.
    const parts = ledger.open(customers[i]).length > 0 ? [advance - 30, 20, 10] : [advance];
    for (const [n, part] of parts.entries()) {
      const made = at(n - 52, '16:05');
      // The id is built from the length of payments, so it relies on receive adding to that same
      // array before the next call.
      ledger.receive(customers[i], part, { id: uuid(`advance ${payments.length}`), created_at: made, method: 'cash' });
    }
  }
  // Days are counted from today: the second debt was first due 30 days ago and after its extension
  // 15 days ago, and the third falls due today.
  const debts: [made: number, due: number, amount: number, more?: object][] = [
    [-80, -50, 640.5],
    [-45, -15, 312, { original_due_date: day(-30), extended: true }],
    [-30, 0, 185.4, { expected_method: 'cash' }],
    [-26, 4, 850, { currency_code: 'USD', fx_rate: 1.7, expected_method: 'transfer' }],
    [-5, 25, 97.25, { count_no: 'KS-1014' }],
  ];
  for (const [n, [made, due, amount, more]] of debts.entries()) {
    const dates = { date: day(made), due_date: day(due) };
    // Customer 13 has no bills from makeCustomers, since (13 + 3) % 4 is 0. The extra fields are
    // spread last, so they could also replace a common one.
    ledger.owe(customers[13], { id: uuid(`debt ${n}`), ...dates, amount: dec(amount), ...more });
  }
}
